// A read that was sent before a write would bring the older row back. So the rows that the store has lately given are
// kept for a while, and put into every list that arrives.
import { ageOf } from '@quendal/kit/time-since'
import { matchQuery, type Query, type QueryClient } from '@tanstack/react-query'
import { getOrMake } from '../remember'
import { stateOf } from './cache'
import { isArchiveListKey, rowKeys } from './keys'
import { editList } from './lists'
import { mapRows } from './pages'
import { isNewer, type SourceOf } from './source'

const RECENT_LIFE_MS = 30_000

interface RecentRows<Row> {
  readonly source: SourceOf<Row>
  /** By id, the oldest first. The row is null when it is gone. */
  readonly rows: Map<string, { readonly row: Row | null; readonly at: number }>
}

const isRecent = (at: number) => ageOf(at) <= RECENT_LIFE_MS

function putInto<Row>(client: QueryClient, list: Query, { source, rows }: RecentRows<Row>): void {
  if (!matchQuery({ queryKey: rowKeys.rowsPrefix(source) }, list) || isArchiveListKey(source, list.queryKey)) return
  editList<Row>(client, list, (pages) =>
    mapRows(pages, (read) => {
      const recent = rows.get(source.id(read))
      if (!recent || !isRecent(recent.at)) return read
      return recent.row === null || isNewer(source, recent.row, read) ? recent.row : read
    }),
  )
}

function watched(client: QueryClient): Map<string, RecentRows<unknown>> {
  const bySource = new Map<string, RecentRows<unknown>>()
  let isWriting = false
  client.getQueryCache().subscribe((event) => {
    // The cache also reports what is written here.
    if (isWriting || event.type !== 'updated' || event.action.type !== 'success') return
    isWriting = true
    try {
      for (const recent of bySource.values()) putInto(client, event.query, recent)
    } finally {
      isWriting = false
    }
  })
  return bySource
}

const recentBySource = (client: QueryClient) => stateOf(client, 'recent-rows', () => watched(client))

const recentRowsOf = <Row>(client: QueryClient, source: SourceOf<Row>) =>
  getOrMake(recentBySource(client), JSON.stringify(source.key), () => ({ source, rows: new Map() })) as RecentRows<Row>

function dropOld(bySource: Map<string, RecentRows<unknown>>): void {
  for (const [key, { rows }] of bySource) {
    for (const [id, { at }] of rows) {
      if (isRecent(at)) break
      rows.delete(id)
    }
    if (rows.size === 0) bySource.delete(key)
  }
}

/** Notes a row as the store has just given it; null when the store says that it is gone. */
export function noteRecentRow<Row>(client: QueryClient, source: SourceOf<Row>, id: string, row: Row | null): void {
  dropOld(recentBySource(client))
  const { rows } = recentRowsOf(client, source)
  const before = rows.get(id)?.row
  // Responses can overtake each other.
  if (before && row && isNewer(source, before, row)) return
  rows.delete(id)
  rows.set(id, { row, at: Date.now() })
}

/** Forgets that this row is gone; without an id, that any row is. */
export function forgetGoneRows<Row>(client: QueryClient, source: SourceOf<Row>, id?: string): void {
  const { rows } = recentRowsOf(client, source)
  for (const [noted, { row }] of rows) if (row === null && noted === (id ?? noted)) rows.delete(noted)
}
