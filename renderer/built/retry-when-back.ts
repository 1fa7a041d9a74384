import { useEffect, useEffectEvent } from 'react'

/** How often a page that waits for the network tries again by itself. */
const RETRY_MS = 30_000

/** While the page waits for the network, nobody should have to press anything for it to come back. */
export function useRetryWhenBack(retry: () => void, isWaiting: boolean): void {
  const retryNow = useEffectEvent(retry)
  useEffect(() => {
    if (!isWaiting) return
    const watching = new AbortController()
    for (const event of ['online', 'focus']) window.addEventListener(event, () => retryNow(), watching)
    const timer = setInterval(() => retryNow(), RETRY_MS)
    return () => {
      watching.abort()
      clearInterval(timer)
    }
  }, [isWaiting])
}
