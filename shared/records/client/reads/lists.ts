/*
 * Reads rows of a table, a view or a rule by limit and offset, and gives them a typed shape. The
 * first two reads part locked rows from readable ones before shaping; `listedRowOf` is the shape
 * shared with the other paged reads.
 */
import { mapData } from '@quendal/data/results'
import { numberOr, type Stored, textOr } from '@quendal/data/stored-values'
import type { RecordRow, RecordsResult } from '@quendal/data/types'
import { recordRowOf, splitLocked } from '../../documents'
import type { ClientCore } from '../core'
import type { Filtered, OfTable, Window } from '../inputs'
import { hasMembers, preparedFilter } from './prepare-filter'

export interface ListedRow extends RecordRow {
  /** An edit of this row sends it as `expectedVersion`. Null when the store gives none. */
  readonly version: number | null
  readonly organization_id: string | null
}

export const listedRowOf = (row: Stored): ListedRow => ({
  ...recordRowOf(row),
  version: numberOr(row.version, null),
  organization_id: textOr(row.organization_id, null),
})

export interface RecordList {
  readonly rows: readonly ListedRow[]
  /** Null when this page cannot tell it. */
  readonly total: number | null
  readonly locked?: number
}

export async function list(
  core: ClientCore,
  { table_id, filter, limit = 50, offset = 0 }: OfTable & Filtered & Window,
): Promise<RecordsResult<RecordList>> {
  const p_filter = await preparedFilter(core, table_id, filter)
  const args = { p_table_id: table_id, p_filter, p_limit: limit, p_offset: offset }
  return mapData(await core.askRows('read_records_matching', args, 'list'), (rows) => {
    // Locked rows take up places in the page too, so its fullness is measured on `rows`, before
    // they are taken out.
    const { readable, locked } = splitLocked(rows)
    // Earlier pages may have held locked rows too, and the offset counts those.
    const tellsTotal = rows.length < limit && (locked === 0 || offset === 0)
    // With a limit of 50, 10 readable rows at offset 100 make 110. If one of them were locked, the
    // total would be null there, but 9 at offset 0.
    return {
      rows: readable.map(listedRowOf),
      total: tellsTotal ? offset + readable.length : null,
      ...(locked > 0 && { locked }),
    }
  })
}

export async function readInViewOrder(
  core: ClientCore,
  { view_id, filter, limit = 200, offset = 0 }: { readonly view_id: string } & Filtered & Window,
): Promise<RecordsResult<(RecordRow & { readonly position: number | null })[]>> {
  // The filter is sent as given, since `preparedFilter` needs a table id and this read has only
  // the view's.
  const args = {
    p_view_id: view_id,
    p_by_id: false,
    p_limit: limit,
    p_offset: offset,
    ...(hasMembers(filter) && { p_filter: filter }),
  }
  // Locked rows are dropped without being counted, so fewer rows than `limit` do not prove that
  // the view has ended.
  return mapData(await core.askRows('read_records_in_view_order', args, 'readInViewOrder'), (rows) =>
    splitLocked(rows).readable.map((row) => ({ ...recordRowOf(row), position: numberOr(row.position, null) })),
  )
}

export async function ruleMembersVisible(
  core: ClientCore,
  { rule_id, limit = 200, offset = 0 }: { readonly rule_id: string } & Window,
): Promise<RecordsResult<ListedRow[]>> {
  const args = { p_rule_id: rule_id, p_limit: limit, p_offset: offset }
  return mapData(await core.askRows('rule_members_visible', args, 'ruleMembersVisible'), (rows) =>
    rows.map(listedRowOf),
  )
}
