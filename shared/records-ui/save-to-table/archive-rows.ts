import { isLostWrite } from '@quendal/data/wire/lost-write'
import { type RecordsClient, type RecordsError, type RecordsResult, success } from '@quendal/records'
import { noteReplacedRows } from '../import-runs'
import { changeManyAtVersions } from '../versioned-writes'

const ROWS_PER_PAGE = 500
const ROWS_PER_CHANGE = 200

export interface ArchivedRows {
  /** Nothing when not even the rows could be read. */
  readonly count?: number
  readonly error?: RecordsError
  /** The table holds rows that weren't meant. */
  readonly hasOthers?: true
}

/** The ids of all rows that the table holds now. */
export async function heldRows(client: RecordsClient, table_id: string): Promise<RecordsResult<readonly string[]>> {
  const ids: string[] = []
  for (let offset = 0, isLast = false; !isLast; offset += ROWS_PER_PAGE) {
    const page = await client.listPage({ table_id, limit: ROWS_PER_PAGE, offset })
    if (!page.ok) return page
    const { rows, locked = 0 } = page.data
    ids.push(...rows.map(({ id }) => id))
    isLast = rows.length + (locked ?? 0) < ROWS_PER_PAGE
  }
  return success(ids)
}

/**
 * Moves all rows of a table to the archive, but for those that colleagues have added since the person was asked, as far
 * as that can be told.
 */
export async function archiveRows(
  client: RecordsClient,
  table_id: string,
  asked?: ReturnType<typeof heldRows>,
): Promise<ArchivedRows> {
  const meant = await asked
  const held = await heldRows(client, table_id)
  if (!held.ok) return { error: held.error }
  const isMeant = meant?.ok && new Set(meant.data)
  const ids = isMeant ? held.data.filter((id) => isMeant.has(id)) : held.data
  for (let start = 0; start < ids.length; start += ROWS_PER_CHANGE) {
    const changes = ids
      .slice(start, start + ROWS_PER_CHANGE)
      .map((record_id) => ({ op: 'archive' as const, record_id }))
    const archived = await changeManyAtVersions(client, { table_id, changes })
    // Rows that were surely refused are still there, and an import that put them there can go on.
    if (start === 0 && (archived.ok || isLostWrite(archived.error))) noteReplacedRows(table_id)
    if (!archived.ok) return { count: start, error: archived.error }
  }
  if (ids.length === 0) noteReplacedRows(table_id)
  return { count: ids.length, ...(ids.length < held.data.length && { hasOthers: true }) }
}
