// Rows into and out of the cache. However many move, each list is written once.
import type { QueryClient } from '@tanstack/react-query'
import { rowKeys } from './keys'
import { editList, liveListsOf, rowEntryOf } from './lists'
import { mapRows, withoutRows } from './pages'
import { noteRecentRow } from './recent-rows'
import { isNewer, type SourceOf } from './source'

interface Move {
  /** The store itself has told of the change. A read that was sent earlier must not undo it. */
  readonly fromStore?: boolean
}

interface Put extends Move {
  /** Replace a newer copy too. */
  readonly forced?: boolean
}

/** Replaces the copies of these rows in the cache. Returns the rows that are in no list. */
export function putRows<Row>(client: QueryClient, source: SourceOf<Row>, rows: readonly Row[], put: Put = {}): Row[] {
  if (rows.length === 0) return []
  const byId = new Map(rows.map((row) => [source.id(row), row]))
  const unseen = new Map(byId)
  const replaces = (held: Row | null | undefined, row: Row) => !held || put.forced || !isNewer(source, held, row)
  if (put.fromStore) for (const [id, row] of byId) noteRecentRow(client, source, id, row)

  for (const list of liveListsOf(client, source)) {
    editList<Row>(client, list, (pages) =>
      mapRows(pages, (held) => {
        const row = byId.get(source.id(held))
        unseen.delete(source.id(held))
        return row && replaces(held, row) ? row : held
      }),
    )
  }
  for (const [id, row] of byId) {
    if (replaces(rowEntryOf(client, source, id), row)) client.setQueryData<unknown>(rowKeys.row(source, id), row)
  }
  return [...unseen.values()]
}

export function removeRows<Row>(client: QueryClient, source: SourceOf<Row>, ids: readonly string[], move: Move = {}) {
  if (ids.length === 0) return
  const leaving = new Set(ids)
  for (const list of liveListsOf(client, source)) {
    editList<Row>(client, list, (pages) => withoutRows(pages, (row) => leaving.has(source.id(row))))
  }
  for (const id of leaving) {
    if (move.fromStore) noteRecentRow(client, source, id, null)
    client.setQueryData(rowKeys.row(source, id), null)
  }
}
