/*
 * Lists a page of a table's archived records, each with the time and the person of its archiving.
 * The total is not asked from the store but worked out from the offset and the length of the page.
 */
import { mapData } from '@quendal/data/results'
import { textOr } from '@quendal/data/stored-values'
import type { RecordRow, RecordsResult } from '@quendal/data/types'
import { recordRowOf } from '../../documents'
import type { ClientCore } from '../core'
import type { OfTable, Window } from '../inputs'

export interface ArchivedRow extends RecordRow {
  readonly archivedAt: string | null
  readonly archivedBy: string | null
  readonly archivedByName: string | null
}

interface ArchivedInput extends OfTable, Window {
  /** Everything that the organization archived, or only what this person did. */
  readonly lane?: 'org' | 'mine'
}

/** `total` is known on the last page only. */
export async function listArchived(
  core: ClientCore,
  { table_id, lane = 'org', limit = 50, offset = 0 }: ArchivedInput,
): Promise<RecordsResult<{ rows: ArchivedRow[]; total: number | null }>> {
  const args = { p_table_id: table_id, p_lane: lane, p_limit: limit, p_offset: offset }
  // With a limit of 50, 20 rows at offset 100 give a total of 120. A full page gives null even if
  // nothing follows it; the empty page after it then tells the total.
  return mapData(await core.askRows('read_records_archived', args, 'listArchived'), (rows) => ({
    rows: rows.map((row) => ({
      ...recordRowOf(row),
      archivedAt: textOr(row.archived_at, null),
      archivedBy: textOr(row.archived_by, null),
      archivedByName: textOr(row.archived_by_name, null),
    })),
    total: rows.length < limit ? offset + rows.length : null,
  }))
}
