import { isLostWrite } from '@quendal/data/wire/lost-write'
import type { RecordsClient, RecordsError } from '@quendal/records'
import { noteReplacedRows } from '../import-runs'
import { changeManyAtVersions } from '../versioned-writes'

const ROWS_PER_PAGE = 500
const ROWS_PER_CHANGE = 200

export interface ArchivedRows {
  /** Nothing when not even the rows could be read. */
  readonly count?: number
  readonly error?: RecordsError
}

/** Moves all rows of a table to the archive. */
export async function archiveRows(client: RecordsClient, table_id: string): Promise<ArchivedRows> {
  const ids: string[] = []
  for (let offset = 0, isLast = false; !isLast; offset += ROWS_PER_PAGE) {
    const page = await client.listPage({ table_id, limit: ROWS_PER_PAGE, offset })
    if (!page.ok) return { error: page.error }
    const { rows, locked = 0 } = page.data
    ids.push(...rows.map(({ id }) => id))
    isLast = rows.length + (locked ?? 0) < ROWS_PER_PAGE
  }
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
  return { count: ids.length }
}
