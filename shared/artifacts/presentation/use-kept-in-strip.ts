import { type RefObject, useEffect, useRef } from 'react'

/** Scrolls the strip around to the current one of its elements, and never the page around it. */
export function useKeptInStrip<Kind extends HTMLElement>(isCurrent: boolean): RefObject<Kind | null> {
  const element = useRef<Kind>(null)
  useEffect(() => {
    const strip = element.current?.parentElement
    if (!isCurrent || !element.current || !strip) return
    const [own, around] = [element.current.getBoundingClientRect(), strip.getBoundingClientRect()]
    const left = Math.min(0, own.left - around.left) + Math.max(0, own.right - around.right)
    const top = Math.min(0, own.top - around.top) + Math.max(0, own.bottom - around.bottom)
    strip.scrollBy({ left, top })
  }, [isCurrent])
  return element
}
