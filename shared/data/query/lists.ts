// The lists of one source in the query cache.
import type { Query, QueryClient } from '@tanstack/react-query'
import { isArchiveListKey, paramsOfKey, rowKeys } from './keys'
import { rowsOf } from './pages'
import type { Placement, RowPages, SourceOf } from './source'

export const pagesOf = <Row>(list: Query) => list.state.data as RowPages<Row> | undefined

export const isBeingRead = (query: Query) => query.state.fetchStatus !== 'idle'

const allListsOf = <Row>(client: QueryClient, source: SourceOf<Row>) =>
  client.getQueryCache().findAll({ queryKey: rowKeys.rowsPrefix(source) })

/** The lists that show live rows. Live changes are written into these, but not into lists of the archive. */
export const liveListsOf = <Row>(client: QueryClient, source: SourceOf<Row>) =>
  allListsOf(client, source).filter(({ queryKey }) => !isArchiveListKey(source, queryKey))

export function invalidateArchiveLists<Row>(client: QueryClient, source: SourceOf<Row>): void {
  const predicate = ({ queryKey }: Query) => isArchiveListKey(source, queryKey)
  void client.invalidateQueries({ queryKey: rowKeys.rowsPrefix(source), predicate })
}

/** Changes the pages of a list. That is not a read, so the list stays as old, and as stale, as it was. */
export function editList<Row>(client: QueryClient, list: Query, edit: (pages: RowPages<Row>) => RowPages<Row>): void {
  const { dataUpdatedAt: updatedAt, isInvalidated } = list.state
  const before = pagesOf<Row>(list)
  const after = before?.pages.length ? edit(before) : before
  if (after === before) return
  client.setQueryData(list.queryKey, after, { updatedAt })
  if (isInvalidated) list.invalidate()
}

export function placementOf<Row>(source: SourceOf<Row>, row: Row, list: Query): Placement {
  try {
    return source.placeDraft ? source.placeDraft(row, paramsOfKey(list.queryKey)) : 'top'
  } catch {
    // The list is read again instead.
    return 'unknown'
  }
}

export const rowEntryOf = <Row>(client: QueryClient, source: SourceOf<Row>, id: string) =>
  client.getQueryData<Row | null>(rowKeys.row(source, id))

/** Finds the copy that the cache holds of a row. It reads the lists once, however many rows are asked for. */
export function heldRows<Row>(client: QueryClient, source: SourceOf<Row>): (id: string) => Row | null {
  const listed = allListsOf(client, source).flatMap((list) => rowsOf(pagesOf<Row>(list)))
  const copies = Map.groupBy(listed, (row) => source.id(row))
  return (id) => rowEntryOf(client, source, id) ?? copies.get(id)?.[0] ?? null
}

/** The row's own entry, else its first copy in any list of the source. */
export const heldRow = <Row>(client: QueryClient, source: SourceOf<Row>, id: string) => heldRows(client, source)(id)
