// Reading a list again must neither cut off a read in flight, nor lose a further page that the person has asked for.
import type { Query, QueryClient } from '@tanstack/react-query'
import { stateOf } from './cache'
import { isBeingRead, pagesOf } from './lists'
import { isComplete } from './pages'

export interface OwedPages {
  /** How many pages the list is to have. */
  readonly pages: number
  fetchNext(): unknown
}

function owes(list: Query | undefined, { pages }: OwedPages): boolean {
  const held = list && pagesOf(list)
  return held !== undefined && list?.state.status !== 'error' && held.pages.length < pages && !isComplete(held)
}

/** By a list's query hash: further pages that a person has asked for and that are still to be read. */
export function owedPages(client: QueryClient): Map<string, OwedPages> {
  const owed = stateOf(client, 'owed-pages', () => new Map<string, OwedPages>())
  for (const [hash, entry] of owed) if (!owes(client.getQueryCache().get(hash), entry)) owed.delete(hash)
  return owed
}

export function rereadList(client: QueryClient, list: Query): void {
  const { queryHash, queryKey } = list
  const waiting = stateOf(client, 'deferred-rereads', () => new Set<string>())
  if (waiting.has(queryHash)) return

  waiting.add(queryHash)
  const stopWatching = client.getQueryCache().subscribe(({ type, query }) => {
    if (query === list && type === 'removed') stopWaiting()
    else if (query === list && type === 'updated') step()
  })
  function stopWaiting() {
    stopWatching()
    waiting.delete(queryHash)
  }
  function step() {
    if (isBeingRead(list)) return
    const owed = owedPages(client).get(queryHash)
    if (owed) return void owed.fetchNext()
    stopWaiting()
    void client.invalidateQueries({ queryKey, exact: true })
  }
  step()
}
