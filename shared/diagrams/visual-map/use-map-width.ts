import { type RefObject, useLayoutEffect, useState } from 'react'

const RESIZE_SETTLE_MS = 200
/** A map isn't drawn anew for the width of a scroll bar's edge. */
const WIDTH_STEP_PX = 4

/** The element's width in pixels, once it rests; 0 until it has one. */
export function useMapWidth(element: RefObject<HTMLElement | null>): number {
  const [width, setWidth] = useState(0)
  useLayoutEffect(() => {
    const { current } = element
    if (!current) return
    const take = () => {
      const measured = Math.round(current.getBoundingClientRect().width)
      setWidth((last) => (measured > 0 && Math.abs(measured - last) >= WIDTH_STEP_PX ? measured : last))
    }
    take()
    let timer: ReturnType<typeof setTimeout> | undefined
    const sizes = new ResizeObserver(() => {
      clearTimeout(timer)
      timer = setTimeout(take, RESIZE_SETTLE_MS)
    })
    sizes.observe(current)
    return () => {
      clearTimeout(timer)
      sizes.disconnect()
    }
  }, [element])
  return width
}
