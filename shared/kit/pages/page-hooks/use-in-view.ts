import { useCallback, useEffect, useRef, useState } from 'react'
import { watchIntersection } from './watch-intersection'

interface InViewOptions {
  /** As for an `IntersectionObserver`. */
  readonly rootMargin?: string
  /** Once seen, it counts as in view for good. */
  readonly once?: boolean
  readonly enabled?: boolean
  /** Starts to watch as soon as the element exists, over one observer for all who do. */
  readonly observeOnAttach?: boolean
}

const canWatch = () => typeof IntersectionObserver !== 'undefined'

/** Whether the element that gets the answered `ref` is in view. */
export function useInView({
  rootMargin = '0px',
  once = true,
  enabled = true,
  observeOnAttach = false,
}: InViewOptions = {}) {
  const [element, setElement] = useState<Element | null>(null)
  const [inView, setInView] = useState(false)
  const latched = useRef(false)
  const stop = useRef<() => void>(undefined)
  const isShared = observeOnAttach && canWatch()

  const attach = useCallback(
    (next: Element | null) => {
      stop.current?.()
      stop.current = undefined
      if (!next || !enabled || (once && latched.current)) return
      const unwatch = watchIntersection(next, rootMargin, (isIntersecting) => {
        setInView(isIntersecting)
        if (!isIntersecting || !once) return
        latched.current = true
        unwatch()
      })
      stop.current = unwatch
    },
    [rootMargin, once, enabled],
  )

  useEffect(() => {
    if (isShared || (once && latched.current)) return
    if (!element || !enabled) {
      setInView(false)
      return
    }
    const see = (isIntersecting: boolean) => {
      if (isIntersecting && once) latched.current = true
      setInView(isIntersecting)
    }
    if (!canWatch()) {
      see(true)
      return
    }
    const observer = new IntersectionObserver(
      (entries) => {
        const isIntersecting = entries.some((entry) => entry.isIntersecting)
        if (isIntersecting && once) observer.disconnect()
        see(isIntersecting)
      },
      { rootMargin },
    )
    observer.observe(element)
    return () => observer.disconnect()
  }, [element, enabled, once, rootMargin, isShared])

  return { ref: isShared ? attach : setElement, inView: enabled && inView }
}
