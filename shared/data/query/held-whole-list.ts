// A feed may need all rows, for example to know which of them it watches. It gets them from the cache.
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { fieldOf } from '@quendal/kit/unknown-value'
import type { Query, QueryClient } from '@tanstack/react-query'
import { paramsOfKey } from './keys'
import { isBeingRead, liveListsOf, pagesOf } from './lists'
import { isComplete, rowsOf } from './pages'
import type { SourceOf } from './source'

const HELD_WAIT_MS = 10_000

/** Whether the read in flight succeeds in time. */
function readEndsWell(client: QueryClient, list: Query, stopped: AbortSignal): Promise<boolean> {
  return new Promise((resolve) => {
    const giveUp = () => end(false)
    const timer = setTimeout(giveUp, HELD_WAIT_MS)
    const stopWatching = client.getQueryCache().subscribe((event) => {
      if (event.query === list && event.type === 'updated' && !isBeingRead(list)) end(event.action.type === 'success')
    })
    stopped.addEventListener('abort', giveUp)
    function end(isWell: boolean) {
      clearTimeout(timer)
      stopWatching()
      stopped.removeEventListener('abort', giveUp)
      resolve(isWell)
    }
  })
}

function wholeRowsOf<Row>(list: Query): Row[] | null {
  const pages = pagesOf<Row>(list)
  return isComplete(pages) ? rowsOf(pages).filter((row) => fieldOf(row, '_pending') !== true) : null
}

export async function heldWholeList<Row>(
  client: QueryClient,
  source: SourceOf<Row>,
  stopped: AbortSignal,
): Promise<Row[] | null> {
  if (stopped.aborted) return null
  const lists = liveListsOf(client, source).filter(({ queryKey }) =>
    nullIfThrown(() => source.holdsWholeLive?.(paramsOfKey(queryKey))),
  )
  const ready = lists.find((list) => !isBeingRead(list) && isComplete(pagesOf(list)))
  if (ready) return wholeRowsOf(ready)
  const coming = lists.find(isBeingRead)
  return coming && (await readEndsWell(client, coming, stopped)) ? wholeRowsOf(coming) : null
}
