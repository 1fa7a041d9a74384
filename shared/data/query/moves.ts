// Rows into and out of the cache. However many move, each list is written once.
import type { QueryClient } from '@tanstack/react-query'
import { rowKeys } from './keys'
import { noteLanded } from './landed'
import { editList, liveListsOf, rowEntryOf } from './lists'
import { mapRows, withoutRows } from './pages'
import { isNewer, type SourceOf } from './source'

interface Move {
  /** The store has said so, and no read that is still out may undo it. */
  readonly fromStore?: boolean
}

interface Put extends Move {
  /** Also over a newer copy. */
  readonly forced?: boolean
}

/** Answers the rows that no list holds. */
export function putRows<Row>(client: QueryClient, source: SourceOf<Row>, rows: readonly Row[], put: Put = {}): Row[] {
  if (rows.length === 0) return []
  const byId = new Map(rows.map((row) => [source.id(row), row]))
  const unseen = new Map(byId)
  const replaces = (held: Row | null | undefined, row: Row) => !held || put.forced || !isNewer(source, held, row)
  if (put.fromStore) for (const [id, row] of byId) noteLanded(client, source, id, row)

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
    if (move.fromStore) noteLanded(client, source, id, null)
    client.setQueryData(rowKeys.row(source, id), null)
  }
}
