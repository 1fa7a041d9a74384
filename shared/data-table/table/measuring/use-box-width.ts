import { type RefObject, useLayoutEffect, useState } from 'react'
import { flushSync } from 'react-dom'

/** The room that a scroll box gives what it holds, in pixels. It is known, and followed, before anything is painted. */
export function useBoxWidth(box: RefObject<HTMLElement | null>): number | undefined {
  const [width, setWidth] = useState<number>()
  useLayoutEffect(() => {
    const element = box.current
    if (!element) return
    setWidth(element.clientWidth)
    const sizes = new ResizeObserver(() => flushSync(() => setWidth(element.clientWidth)))
    sizes.observe(element)
    return () => sizes.disconnect()
  }, [box])
  return width
}
