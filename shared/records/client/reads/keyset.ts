/*
 * Reads a page of records that starts after the place a cursor names. The filter is prepared and
 * the cursor decoded before the store is asked; locked rows are then taken out of the answer, and
 * the store's next position is encoded as text for the caller to pass back as `after`. A damaged
 * cursor, or an answer without a `rows` array, ends in an error and not in an empty page.
 */
import { success } from '@quendal/data/results'
import { numberOr, recordsOf, textsOf } from '@quendal/data/stored-values'
import type { RecordsError, RecordsResult } from '@quendal/data/types'
import { isRecord } from '@quendal/kit/unknown-value'
import { splitLocked } from '../../documents'
import type { ClientCore } from '../core'
import type { OfTable, Searched } from '../inputs'
import { decodeCursor, encodeCursor } from './cursor'
import { listedRowOf, type RecordList } from './lists'
import { preparedFilter, searchOrNull } from './prepare-filter'

export interface KeysetInput extends OfTable, Searched {
  /** The `cursor` of the page before. */
  readonly after?: string | null
  /** Read only these records. `after` is then ignored. */
  readonly ids?: readonly string[] | null
  readonly limit?: number
}

export interface KeysetPage extends RecordList {
  readonly limit: number
  /** Where the next page begins; null on the last page. */
  readonly cursor: string | null
  readonly sort_ignored: readonly string[]
  readonly filter_ignored: readonly string[]
}

const DAMAGED_CURSOR: RecordsError = {
  code: 'invalid_argument',
  message: 'This page cursor is damaged, so it cannot say where the next page starts. Nothing was read.',
  hint: 'Pass back the cursor exactly as the last page answered it, or start from the first page, without a cursor.',
}

/** A page that begins after a row, not at a count, so that pages hold while rows come and go. */
export async function listKeyset(core: ClientCore, input: KeysetInput): Promise<RecordsResult<KeysetPage>> {
  const { table_id, after, ids, limit = 50 } = input
  const where = 'listKeyset'
  const p_filter = await preparedFilter(core, table_id, input.filter)
  // Null asks for the first page, and undefined comes only from `decodeCursor`, for damage, so the
  // two must stay distinct. With `ids` the cursor is not even decoded.
  const p_after = after && !ids ? decodeCursor(after) : null
  if (p_after === undefined) return core.refuse(DAMAGED_CURSOR, where)

  const args = {
    p_table_id: table_id,
    p_filter,
    p_search: searchOrNull(input.search),
    p_sort: input.sort ?? [],
    p_after,
    p_limit: limit,
    p_ids: ids ? [...ids] : null,
  }
  const result = core.recordOf(await core.askLoose('read_records_keyset', args, where), where)
  if (!result.ok) return result
  const page = result.data
  if (!Array.isArray(page.rows)) return core.unreadable(where)
  const { readable, locked } = splitLocked(recordsOf(page.rows))
  // Locked rows of this page come off the store's total, but never below the rows handed out: 10
  // with 1 locked becomes 9. A total that the store did not give stays null.
  const total = numberOr(page.total, null)
  return success({
    rows: readable.map(listedRowOf),
    ...(locked > 0 && { locked }),
    total: total !== null && locked > 0 ? Math.max(readable.length, total - locked) : total,
    limit: numberOr(page.limit, limit),
    cursor: isRecord(page.cursor) ? encodeCursor(page.cursor) : null,
    sort_ignored: textsOf(page.sort_ignored),
    filter_ignored: textsOf(page.filter_ignored),
  })
}
