/*
 * Serves a page of a table's rows with its total, and repairs the request when the store refuses a
 * part of it. `listPage` reads the page and, for a plain read of the whole table, counts the
 * readable rows beside it. Each refusal it can handle changes one part of `asked` and reads again,
 * keeping the changes made before. `totalsOf` then settles the total and the locked rows from the
 * count or, without one, from the page itself.
 */
import { namesUnknownField, saysViewIsGone } from '@quendal/data/results/refusals'
import { failure, success } from '@quendal/data/results/result'
import { numberOr, recordsOf, type Stored, textsOf } from '@quendal/data/stored-values'
import type { RecordFilter, RecordsResult } from '@quendal/data/types'
import { globalSlot } from '@quendal/kit/global-slot'
import { splitLocked } from '../../documents'
import { isFilterNode, pruneUnknownFields } from '../../query/filter-tree'
import { recordAggregate } from '../aggregates'
import type { ClientCore } from '../core'
import type { OfTable, Searched, Window } from '../inputs'
import { fields } from '../tables/fields'
import { type ListedRow, listedRowOf } from './lists'
import { hasMembers, preparedFilter, searchOrNull } from './prepare-filter'
import { scheduleComputedValuesRefresh } from './refresh-computed-values'

/** Switched off, every total is counted and none is estimated. */
const ESTIMATES_COUNTS = true

export interface PageInput extends OfTable, Searched, Window {
  readonly view_id?: string | null
  readonly count?: 'estimated'
}

export interface RecordsPage {
  readonly rows: readonly ListedRow[]
  /** Rows that exist and that the person may not read. */
  readonly locked?: number
  readonly total: number
  readonly total_estimated?: true
  readonly view_gone?: true
  readonly limit: number
  readonly offset: number
  readonly sort_ignored: readonly string[]
  readonly filter_ignored: readonly string[]
}

type Totals = Pick<RecordsPage, 'total' | 'locked' | 'total_estimated'>

/** The parts of a read that are changed, one by one, when the store refuses it. */
interface Asked {
  readonly filter: RecordFilter
  readonly viewId: string | null
  readonly estimated: boolean
}

/**
 * Shared through a global slot: once a read finds the count option missing, later reads do not ask
 * for an estimate.
 */
const countOption = () => globalSlot('quendal.records.count-option', () => ({ isMissing: false }))

async function readPage(core: ClientCore, input: PageInput, { filter, viewId, estimated }: Asked) {
  const args = {
    p_table_id: input.table_id,
    p_filter: filter,
    p_search: searchOrNull(input.search),
    p_sort: input.sort ?? [],
    p_view_id: viewId,
    p_limit: input.limit ?? 50,
    p_offset: input.offset ?? 0,
    ...(estimated && { p_count: 'estimated' }),
  }
  // While an estimate is asked for, an absent door is an expected answer, which `listPage` meets
  // with an exact count.
  const page = core.recordOf(await core.ask('read_records_page', args, 'listPage', { absentOk: estimated }), 'listPage')
  return !page.ok || Array.isArray(page.data.rows) ? page : core.unreadable('listPage')
}

async function readableCount(core: ClientCore, table_id: string): Promise<RecordsResult<number>> {
  const counted = await recordAggregate(core, { table_id, measures: [{ op: 'count' }] })
  if (!counted.ok) return counted
  // A missing or unreadable count becomes -1 and so an error, while 0 remains a valid count.
  const count = numberOr(counted.data[0]?.measures?.count, -1)
  if (count >= 0) return success(count)
  return failure({
    code: 'internal',
    message: "The store's readable-row count is not a valid page total.",
    hint: 'Refresh this table. If it continues, the store must return a non-negative count.',
  })
}

async function withoutUnknownFields(core: ClientCore, table_id: string, filter: RecordFilter) {
  if (!isFilterNode(filter)) return undefined
  // The fields of every record type, since a condition on a field that exists must not be dropped.
  const read = await fields(core, { table_id, recordType: '*', withReverse: true })
  // A condition may name a field by its id or its key, so both count as known. If the fields
  // cannot be read, nothing is pruned and the store's refusal stands.
  return read.ok ? pruneUnknownFields(filter, new Set(read.data.flatMap(({ id, key }) => [id, key]))) : undefined
}

/**
 * `by` is the exact number of readable rows or, where none was counted, the kind of read that was
 * made.
 */
function totalsOf(page: Stored, by: number | 'estimate' | 'whole table' | 'narrowed'): Totals {
  const { readable, locked } = splitLocked(recordsOf(page.rows))
  const total = numberOr(page.total, 0)
  const lessLocked = Math.max(readable.length, total - locked)
  // What the store counts beyond the readable rows is locked: a total of 10 with 7 readable leaves
  // 3. The locked rows seen on the page are the lower bound, so a stored total of 5 against 7
  // readable still reports 1 if the page holds one.
  if (typeof by === 'number') return { total: by, locked: Math.max(locked, total - by) }
  // The store may answer a wish for an estimate with a total not marked as one. Then the locked
  // rows of the page come off it.
  if (by === 'estimate') return page.total_estimated === true ? { total, total_estimated: true } : { total: lessLocked }
  // The store's own `locked` is used for the whole table only; a narrowed read goes by the locked
  // rows on its page.
  const lockedInStore = by === 'whole table' ? numberOr(page.locked, 0) : 0
  if (lockedInStore > 0) return { total, locked: Math.max(locked, lockedInStore) }
  return { total: locked > 0 ? lessLocked : total, locked }
}

/**
 * The page of rows that a table shows, with its total. A view or a filtered field that no longer exists is left out,
 * and the result says so.
 */
export async function listPage(core: ClientCore, input: PageInput): Promise<RecordsResult<RecordsPage>> {
  const { table_id, view_id, limit = 50, offset = 0 } = input
  const filter = await preparedFilter(core, table_id, input.filter)
  // A blank search narrows nothing. A sort leaves the read a whole-table one but not a plain one,
  // so no separate count is made for it.
  const isWholeTable = !hasMembers(filter) && !searchOrNull(input.search) && !view_id
  const isPlain = isWholeTable && !input.sort?.length
  const estimated =
    ESTIMATES_COUNTS && input.count === 'estimated' && isPlain && offset === 0 && !countOption().isMissing

  let asked: Asked = { filter, viewId: view_id || null, estimated }
  // Each retry builds on the last request, so a read with a pruned filter does not bring back a
  // view that was already left out.
  const readWith = (change: Partial<Asked>) => {
    asked = { ...asked, ...change }
    return readPage(core, input, asked)
  }
  // Not awaited yet, so that the count and the page are read at the same time.
  let counting = isPlain && !estimated ? readableCount(core, table_id) : undefined
  let page = await readWith({})
  if (estimated && !page.ok && page.error.code === 'door_absent' && page.error.sqlstate) {
    countOption().isMissing = true
    console.debug('records: count option not live yet; asking exact')
    counting = readableCount(core, table_id)
    page = await readWith({ estimated: false })
  }
  if (!page.ok && view_id && saysViewIsGone(page.error)) page = await readWith({ viewId: null })
  const pruned =
    !page.ok && namesUnknownField(page.error) ? await withoutUnknownFields(core, table_id, filter) : undefined
  if (pruned?.dropped.length) page = await readWith({ filter: pruned.filter ?? {} })
  if (!page.ok) return page

  scheduleComputedValuesRefresh(core, table_id)
  const count = await counting
  // A failed count fails the whole page, although its rows were read.
  if (count && !count.ok) return count
  const uncounted = asked.estimated ? 'estimate' : isWholeTable ? 'whole table' : 'narrowed'
  // A count of 0 is kept, because `??` passes over undefined and null only.
  const { locked, ...totals } = totalsOf(page.data, count?.data ?? uncounted)
  return success({
    rows: splitLocked(recordsOf(page.data.rows)).readable.map(listedRowOf),
    ...(locked ? { locked } : {}),
    ...totals,
    ...(view_id && !asked.viewId ? { view_gone: true as const } : {}),
    limit: numberOr(page.data.limit, limit),
    offset: numberOr(page.data.offset, offset),
    sort_ignored: textsOf(page.data.sort_ignored),
    filter_ignored: [...new Set([...textsOf(page.data.filter_ignored), ...(pruned?.dropped ?? [])])],
  })
}
