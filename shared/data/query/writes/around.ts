// What the writes have in common.
import type { QueryClient, QueryKey } from '@tanstack/react-query'
import { rowKeys } from '../keys'
import { isBeingRead } from '../lists'
import { rereadList } from '../reread-list'
import type { SourceOf } from '../source'

/** What the owner of a source is told when it is asked for a write that it does not have. */
export const lacks = (write: string) => Promise.reject(new Error(`This source does not ${write}.`))

/**
 * Cancels the reads that would draw over a draft or a patch. Returns the function that starts them again after the
 * write: nobody else would, and a list that was being read for the first time would stay empty.
 */
export function pauseReads(client: QueryClient, queryKey: QueryKey): () => void {
  const out = client.getQueryCache().findAll({ queryKey }).filter(isBeingRead)
  // A reader that was cut off from its next page asks again by itself.
  const cutOff = out.filter(({ state }) => !state.fetchMeta?.fetchMore)
  // The cancelling takes hold at once; its promise only waits for the callers to hear of it.
  void client.cancelQueries({ queryKey })
  return () => {
    for (const query of cutOff) rereadList(client, query)
  }
}

/** Sets a row's own cache entry back to what it was before. Undefined means that it had not been read. */
export function setEntryBack<Row>(client: QueryClient, source: SourceOf<Row>, id: string, entry: unknown): void {
  const queryKey = rowKeys.row(source, id)
  if (entry === undefined) void client.resetQueries({ queryKey, exact: true })
  else client.setQueryData(queryKey, entry)
}
