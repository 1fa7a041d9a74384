import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { KitOpener } from '@quendal/kit/opener'
import { useEffect, useLayoutEffect, useReducer, useState } from 'react'

export type DialogHostOpener<Request, Answer> = Pick<KitOpener<Request, Answer>, '_registerHost' | '_unregisterHost'>

interface DialogHostOptions<Request, Answer> {
  /** The request has reached this host, where it may wait behind others. */
  onQueued?(request: Request): void
  onActivate?(request: Request): void
  /** Answers a request that nobody can be asked any more, since the host has left the page. Else its caller waits on. */
  onAbandon?(request: Request): Answer
}

interface Entry<Request, Answer> {
  readonly request: Request
  resolve(answer: Answer): void
}

/** Takes an opener's requests and shows them one at a time, in the order in which they came. */
export function useDialogHostQueue<Request, Answer>(
  opener: DialogHostOpener<Request, Answer>,
  options: DialogHostOptions<Request, Answer> = {},
) {
  const latest = useLatestRef(options)
  const [queue] = useState(() => ({
    waiting: [] as Entry<Request, Answer>[],
    current: undefined as Entry<Request, Answer> | undefined,
    isHosted: false,
  }))
  const [current, setCurrent] = useState<Entry<Request, Answer>>()
  const [arrivals, countArrival] = useReducer((count: number) => count + 1, 0)
  const [shown, setShown] = useState<Request>()
  if (current && current.request !== shown) setShown(current.request)

  useEffect(() => {
    const host = {
      show(request: Request, resolve: (answer: Answer) => void) {
        queue.waiting.push({ request, resolve })
        latest.current.onQueued?.(request)
        countArrival()
      },
    }
    queue.isHosted = true
    opener._registerHost(host)

    function abandon() {
      if (queue.isHosted) return
      const { onAbandon } = latest.current
      const held = [...(queue.current ? [queue.current] : []), ...queue.waiting.splice(0)]
      queue.current = undefined
      if (onAbandon) for (const { request, resolve } of held) resolve(onAbandon(request))
    }
    return () => {
      opener._unregisterHost(host)
      queue.isHosted = false
      // Effects also end and begin again without the host leaving the page.
      setTimeout(abandon)
    }
  }, [opener, queue, latest])

  // biome-ignore lint/correctness/useExhaustiveDependencies: an arrival changes the list, which React does not see.
  useLayoutEffect(() => {
    if (queue.current || queue.waiting.length === 0) return
    queue.current = queue.waiting.shift()
    if (queue.current) latest.current.onActivate?.(queue.current.request)
    setCurrent(queue.current)
  }, [current, arrivals, queue, latest])

  function settle(answer: Answer): void {
    const settled = queue.current
    queue.current = undefined
    setCurrent(undefined)
    settled?.resolve(answer)
  }

  return { request: current?.request, open: current !== undefined, shown, settle }
}
