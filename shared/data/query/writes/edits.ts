// The edits of rows that the store has not answered yet, and how the cache shows them meanwhile.
import { stableJson } from '@quendal/kit/stable-json'
import { matchQuery, type Query, type QueryClient } from '@tanstack/react-query'
import { stateOf } from '../cache'
import { isArchiveListKey, rowKeys } from '../keys'
import { editList } from '../lists'
import { putRows } from '../moves'
import { mapRows } from '../pages'
import { isNewer, type SourceOf, type Values } from '../source'

/** The edits of one row that are still on their way. */
export interface Edits<Row> {
  readonly source: SourceOf<Row>
  readonly id: string
  /** The row, and its own cache entry, without these edits. */
  row: Row | null
  entry: Row | null | undefined
  version: number | undefined
  readonly patches: Set<{ readonly patch: Values }>
  earlierEdits: Promise<unknown> | undefined
}

export const patched = <Row>(source: SourceOf<Row>, row: Row, patch: Values): Row =>
  source.drawPatch ? source.drawPatch(row, patch) : { ...row, ...patch }

const withPatches = <Row>({ source, patches }: Edits<Row>, row: Row): Row =>
  [...patches].reduce<Row>((before, { patch }) => patched(source, before, patch), row)

/** Shows the row with every patch that is still on its way, so that one response does not take back the next edit. */
export function drawEdits<Row>(client: QueryClient, edits: Edits<Row>): void {
  if (edits.row) putRows(client, edits.source, [withPatches(edits, edits.row)], { forced: true })
}

/** Puts the patches over the row that a read has brought. From now on, that row is the one without the edits. */
function drawOver<Row>(client: QueryClient, query: Query, edits: Edits<Row>): void {
  const { source, id } = edits
  function shown(read: Row): Row {
    const row = withPatches(edits, read)
    // The cache reports what is drawn here like a read. It has the patches already, so it is not the row without them.
    if (stableJson(row) === stableJson(read)) return read
    if (!edits.row || !isNewer(source, edits.row, read)) edits.row = read
    return row
  }
  if (matchQuery({ queryKey: rowKeys.row(source, id), exact: true }, query)) {
    const read = query.state.data as Row | null | undefined
    const row = read && shown(read)
    if (row === read) return
    edits.entry = read
    client.setQueryData<unknown>(query.queryKey, row, { updatedAt: query.state.dataUpdatedAt })
  } else if (matchQuery({ queryKey: rowKeys.rowsPrefix(source) }, query) && !isArchiveListKey(source, query.queryKey)) {
    editList<Row>(client, query, (pages) => mapRows(pages, (read) => (source.id(read) === id ? shown(read) : read)))
  }
}

function watched(client: QueryClient): Map<string, Edits<unknown>> {
  const underWay = new Map<string, Edits<unknown>>()
  client.getQueryCache().subscribe((event) => {
    if (event.type !== 'updated' || event.action.type !== 'success') return
    for (const edits of underWay.values()) drawOver(client, event.query, edits)
  })
  return underWay
}

/**
 * By source and id. When the network has fallen silent, reads return cached responses long before a write gets its own.
 */
export const editsUnderWay = <Row>(client: QueryClient) =>
  stateOf(client, 'edits', () => watched(client)) as Map<string, Edits<Row>>
