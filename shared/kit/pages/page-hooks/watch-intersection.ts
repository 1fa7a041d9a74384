type Listener = (isIntersecting: boolean) => void

interface Watch {
  readonly observer: IntersectionObserver
  readonly listeners: Map<Element, Listener>
}

const watches = new Map<string, Watch>()

function startWatch(rootMargin: string): Watch {
  const listeners = new Map<Element, Listener>()
  const observer = new IntersectionObserver(
    (entries) => {
      for (const { target, isIntersecting } of entries) listeners.get(target)?.(isIntersecting)
    },
    { rootMargin },
  )
  const watch = { observer, listeners }
  watches.set(rootMargin, watch)
  return watch
}

/** Tells whether the element comes into view and leaves it. All elements with the same margin share one observer. */
export function watchIntersection(element: Element, rootMargin: string, listener: Listener): () => void {
  const watch = watches.get(rootMargin) ?? startWatch(rootMargin)
  const { observer, listeners } = watch
  // Observed afresh, so that a listener that takes another's place is told how things stand.
  observer.unobserve(element)
  listeners.set(element, listener)
  observer.observe(element)
  return () => {
    if (listeners.get(element) !== listener) return
    listeners.delete(element)
    observer.unobserve(element)
    if (listeners.size > 0 || watches.get(rootMargin) !== watch) return
    observer.disconnect()
    watches.delete(rootMargin)
  }
}
