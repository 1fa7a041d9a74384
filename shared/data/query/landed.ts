// A read that left before a write landed would bring the older row back. So what came from the store is kept for a
// while, and laid over every list that arrives.
import { matchQuery, type Query, type QueryClient } from '@tanstack/react-query'
import { heldOrMade } from '../remember'
import { stateOf } from './cache'
import { isArchiveListKey, rowKeys } from './keys'
import { editList } from './lists'
import { mapRows } from './pages'
import { isNewer, type SourceOf } from './source'

export const LANDED_LIFE_MS = 30_000

interface Landed<Row> {
  readonly source: SourceOf<Row>
  /** Oldest first. Null is a row that is gone. */
  readonly rows: Map<string, { readonly row: Row | null; readonly at: number }>
}

const isYoung = (at: number) => Date.now() - at <= LANDED_LIFE_MS

function layOver<Row>(client: QueryClient, list: Query, { source, rows }: Landed<Row>): void {
  if (!matchQuery({ queryKey: rowKeys.rowsPrefix(source) }, list) || isArchiveListKey(source, list.queryKey)) return
  editList<Row>(client, list, (pages) =>
    mapRows(pages, (read) => {
      const landed = rows.get(source.id(read))
      if (!landed || !isYoung(landed.at)) return read
      return landed.row === null || isNewer(source, landed.row, read) ? landed.row : read
    }),
  )
}

function watched(client: QueryClient): Map<string, Landed<unknown>> {
  const bySource = new Map<string, Landed<unknown>>()
  let isLayingOver = false
  client.getQueryCache().subscribe((event) => {
    // Its own writing is reported like any other.
    if (isLayingOver || event.type !== 'updated' || event.action.type !== 'success') return
    isLayingOver = true
    try {
      for (const landed of bySource.values()) layOver(client, event.query, landed)
    } finally {
      isLayingOver = false
    }
  })
  return bySource
}

const landedBySource = (client: QueryClient) => stateOf(client, 'landed', () => watched(client))

const landedOf = <Row>(client: QueryClient, source: SourceOf<Row>) =>
  heldOrMade(landedBySource(client), JSON.stringify(source.key), () => ({ source, rows: new Map() })) as Landed<Row>

function dropOld(bySource: Map<string, Landed<unknown>>): void {
  for (const [key, { rows }] of bySource) {
    for (const [id, { at }] of rows) {
      if (isYoung(at)) break
      rows.delete(id)
    }
    if (rows.size === 0) bySource.delete(key)
  }
}

export function noteLanded<Row>(client: QueryClient, source: SourceOf<Row>, id: string, row: Row | null): void {
  dropOld(landedBySource(client))
  const { rows } = landedOf(client, source)
  const before = rows.get(id)?.row
  // Answers can overtake each other.
  if (before && row && isNewer(source, before, row)) return
  rows.delete(id)
  rows.set(id, { row, at: Date.now() })
}

/** Forgets that this row is gone; without an id, that any is. */
export function dropGoneNotes<Row>(client: QueryClient, source: SourceOf<Row>, id?: string): void {
  const { rows } = landedOf(client, source)
  for (const [noted, { row }] of rows) if (row === null && noted === (id ?? noted)) rows.delete(noted)
}
