// What is read again after a live change.
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { afterDrag } from '@quendal/kit/presses/after-press'
import type { Query, QueryClient } from '@tanstack/react-query'
import { paramsOfKey, rowKeys } from './keys'
import { editList, isBeingRead, liveListsOf, pagesOf, placementOf } from './lists'
import { putRows, removeRows } from './moves'
import { rowsOf, withRowsAt } from './pages'
import { forgetGoneRows } from './recent-rows'
import { resultOf } from './refusals'
import { rereadList } from './reread-list'
import type { SourceOf } from './source'

/** A longer list would take too many requests, and move under the person who has scrolled that far. */
const REREAD_PAGES_MAX = 2

const isLong = (list: Query) => (pagesOf(list)?.pages.length ?? 0) > REREAD_PAGES_MAX

function rereadOrMark(client: QueryClient, list: Query, missing: number): void {
  if (isLong(list)) editList(client, list, (pages) => ({ ...pages, newer: (pages.newer ?? 0) + missing }))
  else rereadList(client, list)
}

/** The rows in their order, when all of them simply stand first in this list. */
function asTopRows<Row>(source: SourceOf<Row>, list: Query, rows: readonly Row[]): readonly Row[] | null {
  if (!source.isPlainList?.(paramsOfKey(list.queryKey))) return null
  if (!source.belongsAtTop) return rows
  const isBefore = (row: Row, other: Row) => source.belongsAtTop?.(row, other) === true
  const [first] = rowsOf(pagesOf<Row>(list))
  if (first && !rows.every((row) => isBefore(row, first))) return null
  return rows.toSorted((one, other) => Number(isBefore(other, one)) - Number(isBefore(one, other)))
}

export function insertUnseenRows<Row>(
  client: QueryClient,
  source: SourceOf<Row>,
  rows: readonly Row[],
  trusted: boolean,
) {
  for (const list of liveListsOf(client, source)) {
    const pages = pagesOf<Row>(list)
    const held = new Set(rowsOf(pages).map((row) => source.id(row)))
    const missing = rows.filter((row) => !held.has(source.id(row)) && placementOf(source, row, list) !== null)
    if (missing.length === 0) continue

    const top = pages && trusted ? nullIfThrown(() => asTopRows(source, list, missing)) : null
    if (top) editList<Row>(client, list, (before) => withRowsAt(before, 'top', top))
    else if (pages) rereadOrMark(client, list, missing.length)
    // A read in flight may have been sent before the rows were there, and what it brings replaces the pages.
    if ((top || !pages) && isBeingRead(list) && !isLong(list)) rereadList(client, list)
  }
}

export async function trustsLiveRows<Row>(source: SourceOf<Row>): Promise<boolean> {
  try {
    return (await source.trustsLiveRows?.()) === true
  } catch {
    // The lists are read again instead.
    return false
  }
}

/** Shows rows as the store has them now. Returns those that are in no list. */
export function showStoredRows<Row>(
  client: QueryClient,
  source: SourceOf<Row>,
  found: readonly Row[],
  gone: readonly string[],
): Row[] {
  removeRows(client, source, gone, { fromStore: true })
  return putRows(client, source, found, { fromStore: true })
}

/** A refused read changes nothing. */
export async function rereadRows<Row>(client: QueryClient, source: SourceOf<Row>, ids: readonly string[]) {
  const read = await Promise.all(
    ids.map(async (id) => ({ id, ...(await resultOf(source.refusals, () => source.get(id))) })),
  )
  await new Promise<void>(afterDrag)
  const gone = read.filter((result) => result.ok && result.data === null).map(({ id }) => id)
  const found = read.flatMap((result) => (result.ok && result.data !== null ? [result.data] : []))
  const unseen = showStoredRows(client, source, found, gone)
  if (unseen.length > 0) insertUnseenRows(client, source, unseen, await trustsLiveRows(source))
}

export function rereadEverything<Row>(client: QueryClient, source: SourceOf<Row>): void {
  // A restore may be among the changes.
  forgetGoneRows(client, source)
  for (const list of liveListsOf(client, source)) {
    if (nullIfThrown(() => source.liveScope?.(paramsOfKey(list.queryKey))) !== false) rereadOrMark(client, list, 1)
  }
  void client.invalidateQueries({ queryKey: rowKeys.rowPrefix(source) })
}
