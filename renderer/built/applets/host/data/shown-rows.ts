import type { DataPort, DataPortResult, DataPortRow } from '@quendal/data/entity'
import { getOrMake } from '@quendal/data/remember'
import { success } from '@quendal/data/results'
import { refused } from './refusals'

const NOT_HERE = refused('not_found', 'This record is not here any more.')
/** As many archived rows as one page holds. */
const LARGEST_PAGE = 500

/**
 * A port that gives and changes only rows of its own sources. The platform finds a record by its id alone, whichever table
 * or organization it lies in, and a whole table by the id of its own record; and an applet's page may name any id.
 * `homes` says to which organizations sources are bound whose single rows the platform gives of any.
 */
export function withinSources(port: DataPort, homes?: ReadonlyMap<string, string | undefined>): DataPort {
  const shown = new Map<string, Set<string>>()
  const isShown = (alias: string, id: string) => shown.get(alias)?.has(id.toLowerCase()) === true

  function note(alias: string, rows: readonly DataPortRow[]): void {
    const ids = getOrMake(shown, alias, () => new Set<string>())
    for (const { _id } of rows) ids.add(_id.toLowerCase())
  }

  const list: DataPort['list'] = async (alias, ...asked) => {
    const page = await port.list(alias, ...asked)
    if (page.ok) note(alias, page.data.rows)
    return page
  }
  const get: DataPort['get'] = async (alias, id) => {
    const read = await port.get(alias, id)
    if (!read.ok || !read.data) return read
    const home = homes?.get(alias)
    if (home !== undefined && read.data._organization_id !== home && !isShown(alias, id)) return success(null)
    note(alias, [read.data])
    return read
  }
  /** Whoever changes a row has mostly read it here before, so that nothing has to be asked. */
  async function changing<Data>(
    alias: string,
    id: string,
    find: () => Promise<DataPortResult<unknown>>,
    change: () => Promise<DataPortResult<Data>>,
  ): Promise<DataPortResult<Data>> {
    if (!isShown(alias, id)) {
      const found = await find()
      if (!found.ok) return found
      if (!isShown(alias, id)) return NOT_HERE
    }
    return change()
  }

  return {
    ...port,
    list,
    get,
    async create(alias, values) {
      const made = await port.create(alias, values)
      if (made.ok) note(alias, [made.data])
      return made
    },
    update: (alias, id, ...change) =>
      changing(
        alias,
        id,
        () => get(alias, id),
        () => port.update(alias, id, ...change),
      ),
    archive: (alias, id) =>
      changing(
        alias,
        id,
        () => get(alias, id),
        () => port.archive(alias, id),
      ),
    restore: (alias, id) =>
      changing(
        alias,
        id,
        () => list(alias, { archived: true, pageSize: LARGEST_PAGE }),
        () => port.restore(alias, id),
      ),
  }
}
