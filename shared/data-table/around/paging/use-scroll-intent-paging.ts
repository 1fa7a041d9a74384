import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { messageOf } from '@quendal/kit/message-of'
import { type RefObject, useCallback, useEffect, useRef, useState } from 'react'
import { watchScrollIntent } from './scroll-intent'

export interface ScrollIntentPagingOptions {
  /** What holds the rows. */
  readonly container: RefObject<HTMLElement | null>
  /** What is asked for. Another question starts over. */
  readonly queryKey: string
  readonly hasNextPage: boolean
  readonly isFetchingNextPage?: boolean
  readonly loading?: boolean
  /** Of the caller's last read. */
  readonly error?: unknown
  loadNextPage(): unknown
  /** "manual" loads only what is requested. */
  readonly mode?: 'scroll' | 'manual'
  readonly thresholdPx?: number
  readonly intentTimeoutMs?: number
  readonly enabled?: boolean
  /** How many are shown now. */
  readonly rowCount: number
}

interface ScrollIntentPaging {
  requestNextPage(): void
  readonly canLoadMore: boolean
  readonly error: unknown
}

interface PageRequest {
  readonly queryKey: string
  readonly error?: Error
}

/** Loads the next page as a person scrolls towards the end. */
export function useScrollIntentPaging(options: ScrollIntentPagingOptions): ScrollIntentPaging {
  const { container, queryKey, hasNextPage, isFetchingNextPage = false, loading = false, rowCount } = options
  const { mode = 'scroll', thresholdPx = 600, intentTimeoutMs = 1500, enabled = true } = options
  const [failed, setFailed] = useState<PageRequest>()
  const underWay = useRef<PageRequest>(undefined)
  const error = options.error || (failed?.queryKey === queryKey ? failed.error : undefined)
  const canLoadMore = enabled && !loading && !isFetchingNextPage && Boolean(hasNextPage || error)
  const latest = useLatestRef({ ...options, canLoadMore, error })

  const requestNextPage = useCallback(async () => {
    const { canLoadMore: can, loadNextPage, queryKey: asked } = latest.current
    if (!can || underWay.current) return
    const request: PageRequest = { queryKey: asked }
    underWay.current = request
    setFailed(undefined)
    try {
      await loadNextPage()
    } catch (thrown) {
      const failure = thrown instanceof Error ? thrown : new Error(messageOf(thrown))
      if (underWay.current === request) setFailed({ ...request, error: failure })
    }
    if (underWay.current === request) underWay.current = undefined
  }, [latest])

  // biome-ignore lint/correctness/useExhaustiveDependencies: another question leaves the former request to itself.
  useEffect(
    () => () => {
      underWay.current = undefined
      setFailed(undefined)
    },
    [queryKey],
  )

  // An empty table can't be scrolled, so its first page comes by itself, once for each question.
  const begun = useRef<string>(undefined)
  const lacksFirstPage = rowCount === 0 && hasNextPage && canLoadMore && !error
  useEffect(() => {
    if (!lacksFirstPage || begun.current === queryKey) return
    begun.current = queryKey
    requestNextPage()
  }, [lacksFirstPage, queryKey, requestNextPage])

  const listens = enabled && mode === 'scroll' && hasNextPage
  // biome-ignore lint/correctness/useExhaustiveDependencies: what somebody meant for one question is nothing to the next.
  useEffect(() => {
    if (!listens) return
    return watchScrollIntent({
      container: () => container.current,
      thresholdPx,
      intentTimeoutMs,
      // After a failure only a request by hand tries again.
      mayLoad: () => latest.current.canLoadMore && !latest.current.error && !underWay.current,
      load: requestNextPage,
    })
  }, [listens, container, queryKey, thresholdPx, intentTimeoutMs, requestNextPage, latest])

  return { requestNextPage: useCallback(() => void requestNextPage(), [requestNextPage]), canLoadMore, error }
}
