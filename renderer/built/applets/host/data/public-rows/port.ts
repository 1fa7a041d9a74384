// The rows that an applet shows to people outside its organization. They are never read from the table itself.
import { call } from '@quendal/data'
import type { Db } from '@quendal/data/connection/db'
import { DatabaseError } from '@quendal/data/connection/errors'
import type { DataPort, DataPortResult, ListOptions, RowsPage } from '@quendal/data/entity'
import { failure, success } from '@quendal/data/results'
import { numberOr, recordsOf, type Stored, textOr } from '@quendal/data/stored-values'
import { applet_public_row, applet_public_rows } from '@quendal/data/tables/app.generated'
import type { RecordsResult } from '@quendal/data/types'
import { isAbsentDoor } from '@quendal/data/wire/capture-filter'
import { ownValue } from '@quendal/kit/own-value'
import { isRecord } from '@quendal/kit/unknown-value'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import type { RecordsClient } from '@quendal/records/client'
import type { ColumnFrame } from '@quendal/records/data-port/columns'
import { sortSpecFor } from '@quendal/records/data-port/sort'
import { askOwnTableTotals } from '@quendal/records/data-port/totals/own-table'
import type { TotalsQuestion } from '@quendal/records/data-port/totals/question'
import { whereListFilter } from '@quendal/records/data-port/where'
import { type DataRefusal, noSuchSource, refused, unreachable } from '../refusals'
import { askPublicTotals } from '../tables'
import { type PublicTable, publicRowOf, publicTableOf } from './answers'

interface PublicAlias {
  readonly appletId: string
  readonly label?: string
}

interface PublicRowsOptions {
  readonly db: Db
  readonly aliases: Readonly<Record<string, PublicAlias>>
  /** Pages that were read already, by alias. Each serves one list. */
  readonly firstPages: ReadonlyMap<string, Stored>
  /**
   * A function and not a client, because only totals need one; listing and reading rows go through
   * db.
   */
  records(): Promise<RecordsClient>
}

const NOT_PUBLIC = refused('door', "This isn't shown to visitors.", { detail: { reason: 'not_public' } })
const READ_ONLY = refused('door', 'Visitors can read this, not change it.', { detail: { reason: 'read_only_public' } })
const NO_SEARCH = refused('not_supported', 'Search is not available on what visitors see; filter by a column instead.')
const EMPTY: RowsPage = { rows: [], total: 0, cursor: null }

/**
 * A door that the database doesn't have is told apart by the code of the error's cause. Anything
 * else thrown counts as unreachable.
 */
function refusalOf(thrown: unknown): DataRefusal {
  return thrown instanceof DatabaseError && isAbsentDoor(thrown.cause.code)
    ? refused('not_supported', 'Showing a table to visitors is not available yet.')
    : unreachable(thrown)
}

/** One page as the door answers it; nothing for a source that visitors don't see. */
export async function askPublicPage(
  db: Db,
  appletId: string,
  alias: string,
  query: Stored = {},
): Promise<DataPortResult<Stored | undefined>> {
  try {
    const answer = await call(db, applet_public_rows, { p_applet_id: appletId, p_alias: alias, p_query: query })
    // An answer that is no record is a success without data, not a failure; readPage turns it into
    // the NOT_PUBLIC refusal.
    return success(isRecord(answer) ? answer : undefined)
  } catch (thrown) {
    return refusalOf(thrown)
  }
}

/**
 * Tells whether a list asks for just what a page read without a query holds. Empty where and sort
 * arrays still count as plain, but any given pageSize does not, since the held page was cut
 * without one.
 */
const isPlain = ({ where, sort, pageSize, search }: ListOptions, cursor: string | null | undefined) =>
  !cursor && !where?.length && !sort?.length && pageSize === undefined && !search

export function createPublicRowsPort({ db, aliases, firstPages, records }: PublicRowsOptions): DataPort {
  // The columns and label from the latest answer for each alias. frameOf relies on an entry here
  // to avoid asking the door again.
  const tables = new Map<string, PublicTable>()
  // Unfiltered first pages waiting for a list. list removes an entry as soon as it looks at it, so
  // no page is served twice.
  const heldPages = new Map<string, RowsPage>()

  // Besides converting the answer, this stores its table, so after any page was taken the frame
  // for that alias is known.
  function takePage(alias: string, answer: Stored): RowsPage {
    const table = publicTableOf(answer)
    // A label set on the alias wins over the one in the answer.
    tables.set(alias, { ...table, label: ownValue(aliases, alias)?.label ?? table.label })
    const organizationId = textOr(answer.organization_id, '')
    return {
      rows: recordsOf(answer.rows).map((row) => publicRowOf(row, organizationId, table.frame)),
      total: numberOr(answer.total, null),
      cursor: textOr(answer.cursor, null),
    }
  }
  // This runs once, when the port is created, and passes over pages whose alias is not among the
  // configured ones.
  for (const [alias, answer] of firstPages) {
    if (ownValue(aliases, alias)) heldPages.set(alias, takePage(alias, answer))
  }

  async function readPage(alias: string, { appletId }: PublicAlias, query?: Stored): Promise<DataPortResult<RowsPage>> {
    const answer = await askPublicPage(db, appletId, alias, query)
    if (!answer.ok) return answer
    return answer.data ? success(takePage(alias, answer.data)) : NOT_PUBLIC
  }

  // Columns come only as part of a page, so an unknown frame costs one plain read. That page is
  // held, and asking for columns and then for a plain list reads the door once, not twice.
  async function frameOf(alias: string, source: PublicAlias): Promise<DataPortResult<ColumnFrame>> {
    if (!tables.has(alias)) {
      const page = await readPage(alias, source)
      if (!page.ok) return page
      heldPages.set(alias, page.data)
    }
    // Once readPage has succeeded, takePage has stored the table, so the refusal here only covers
    // the undefined in the type of get.
    const table = tables.get(alias)
    return table ? success(table.frame) : NOT_PUBLIC
  }

  type Work<Data> = (source: PublicAlias) => Promise<DataPortResult<Data>>
  async function onSource<Data>(alias: string, work: Work<Data>): Promise<DataPortResult<Data>> {
    const source = ownValue(aliases, alias)
    return source ? work(source) : noSuchSource(alias)
  }

  async function list(alias: string, source: PublicAlias, options: ListOptions, cursor?: string | null) {
    // Answered before the held page is touched, so asking for archived rows does not use it up.
    if (options.archived) return success(EMPTY)
    const held = heldPages.get(alias)
    // Removed even when this list cannot use it. After a list with pageSize 20, the next plain
    // list asks the door again instead of getting the older page.
    heldPages.delete(alias)
    if (held && isPlain(options, cursor)) return success(held)
    // A search of only spaces is not plain, yet it is not refused either: it trims to nothing and
    // the rows are read without it.
    if (options.search?.trim()) return NO_SEARCH
    const { where, sort, pageSize } = options
    // A null cursor becomes undefined here, so that withoutUndefined can drop it along with the
    // other parts that were not given.
    const query: Record<string, unknown> = { page_size: pageSize, after: cursor ?? undefined }
    // Only filters and sorting need the columns. If the frame is not known yet, frameOf reads an
    // unfiltered page first and leaves it held for the next plain list.
    if (where?.length || sort?.length) {
      const frame = await frameOf(alias, source)
      if (!frame.ok) return frame
      const filter = whereListFilter(where, frame.data)
      if (!filter.ok) return filter
      const order = sortSpecFor(sort, frame.data)
      if (!order.ok) return order
      query.filter = filter.data
      query.sort = order.data.length > 0 ? order.data : undefined
    }
    return readPage(alias, source, withoutUndefined(query))
  }

  // The answer for one row brings its own columns, so no page has to be read first.
  async function readRow(alias: string, { appletId }: PublicAlias, id: string) {
    try {
      const answer = await call(db, applet_public_row, { p_applet_id: appletId, p_alias: alias, p_id: id })
      if (!isRecord(answer)) return NOT_PUBLIC
      const table = publicTableOf(answer)
      tables.set(alias, { ...table, label: tables.get(alias)?.label ?? table.label })
      // Null without a refusal means that the source can be read but gave no such row, unlike
      // NOT_PUBLIC above.
      if (!isRecord(answer.row)) return success(null)
      return success(publicRowOf(answer.row, textOr(answer.organization_id, ''), table.frame))
    } catch (thrown) {
      return refusalOf(thrown)
    }
  }

  async function totals(
    alias: string,
    { appletId }: PublicAlias,
    question: unknown,
  ): Promise<RecordsResult<unknown> | DataRefusal> {
    // The frame comes first, so a source that is refused never asks for a records client.
    const frame = await frameOf(alias, { appletId })
    if (!frame.ok) return frame
    const client = await records()
    const door = { applet_id: appletId, alias }
    const noPast = failure({ code: 'not_supported', message: 'Visitors see how things stand now, not how they stood.' })
    // The shared totals code gets its two ways of asking from here: current totals go through the
    // public door, and totals as of an earlier time get a refusal.
    return askOwnTableTotals(
      {
        recordAggregate: (input) => askPublicTotals(client, door, input),
        recordAggregateAsOf: async () => noPast,
      },
      alias,
      frame.data,
      question as TotalsQuestion,
    )
  }

  // Writes resolve to a refusal instead of throwing, and do so for unknown aliases too, as they
  // don't pass through onSource.
  const refuseWrite = async () => READ_ONLY
  return {
    // Nothing is read for this, so a label can change once a page arrives. Alias "prices" without
    // a label is shown as "prices" at first, then as "Price list" if the answer calls it that. An
    // empty label also falls back to the alias.
    sources: async () =>
      success(
        Object.entries(aliases).map(([alias, { label }]) => ({
          alias,
          label: (tables.has(alias) ? tables.get(alias)?.label : label) || alias,
          kind: 'table' as const,
          canCreate: false,
          canUpdate: false,
        })),
      ),
    columns: (alias) =>
      onSource(alias, async (source) => {
        const frame = await frameOf(alias, source)
        // A new array, so a caller that sorts or cuts it leaves the stored frame as it was.
        return frame.ok ? success([...frame.data.columns]) : frame
      }),
    list: (alias, options = {}, cursor) => onSource(alias, (source) => list(alias, source, options, cursor)),
    get: (alias, id) => onSource(alias, (source) => readRow(alias, source, id)),
    create: refuseWrite,
    update: refuseWrite,
    archive: refuseWrite,
    restore: refuseWrite,
    aggregate: (alias, question) => onSource(alias, (source) => totals(alias, source, question)),
    // These rows are not live: no notice of them reaches visitors.
    subscribe: () => () => {},
  }
}
