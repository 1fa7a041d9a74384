import { type RefObject, useEffect } from 'react'
import type { OutboundHoleMessage } from '../render-blocks/messages'

const LINE_PX = 16
const SCROLLS = ['auto', 'scroll', 'overlay']

/** How far a wheel event scrolls, in pixels. */
export function wheelPixels(
  { deltaX, deltaY, deltaMode }: Pick<WheelEvent, 'deltaX' | 'deltaY' | 'deltaMode'>,
  pageHeight: number,
): { dx: number; dy: number } {
  const unit = deltaMode === 1 ? LINE_PX : deltaMode === 2 ? pageHeight : 1
  return { dx: deltaX * unit, dy: deltaY * unit }
}

/** How much is left of a scroll movement once a box has scrolled as far as it can. */
function leftOf(way: number, position: number, most: number): number {
  const room = way > 0 ? Math.max(0, most - position) : Math.min(0, -position)
  return way > 0 ? Math.max(0, way - room) : Math.min(0, way - room)
}

/**
 * How much is left of a scroll movement once each element from the target up to `stop`, which isn't counted, has
 * scrolled as far as it can.
 */
export function remainingScroll(
  target: Element | null,
  stop: Element | null,
  dx: number,
  dy: number,
): { dx: number; dy: number } {
  let [x, y] = [dx, dy]
  for (let box = target; box && box !== stop; box = box.parentElement) {
    const { overflowX, overflowY } = getComputedStyle(box)
    if (SCROLLS.includes(overflowX)) x = leftOf(x, box.scrollLeft, box.scrollWidth - box.clientWidth)
    if (SCROLLS.includes(overflowY)) y = leftOf(y, box.scrollTop, box.scrollHeight - box.clientHeight)
  }
  return { dx: x, dy: y }
}

/** Has the framed page scroll on where a block that is drawn over it has come to its end. */
export function useScrollChaining(
  wrapperRef: RefObject<HTMLElement | null>,
  enabled: boolean,
  send: (message: OutboundHoleMessage) => void,
): void {
  useEffect(() => {
    const wrapper = wrapperRef.current
    if (!wrapper || !enabled) return
    let finger: Touch | undefined

    function chain(event: Event, dx: number, dy: number): void {
      const target = event.target instanceof Element ? event.target : null
      const hole = target?.closest('[data-render-block-hole]')
      if (!hole || !wrapper?.contains(hole)) return
      const rest = remainingScroll(target, hole.parentElement ?? wrapper, dx, dy)
      if (rest.dx === 0 && rest.dy === 0) return
      event.preventDefault()
      send({ type: 'render-block-scroll', ...rest })
    }
    const onWheel = (event: WheelEvent) => {
      const { dx, dy } = wheelPixels(event, wrapper.clientHeight)
      chain(event, dx, dy)
    }
    const onTouchStart = ({ touches }: TouchEvent) => {
      finger = touches.length === 1 ? touches[0] : undefined
    }
    const onTouchMove = (event: TouchEvent) => {
      const last = finger
      onTouchStart(event)
      if (last && finger) chain(event, last.clientX - finger.clientX, last.clientY - finger.clientY)
    }
    wrapper.addEventListener('wheel', onWheel, { passive: false })
    wrapper.addEventListener('touchstart', onTouchStart, { passive: true })
    wrapper.addEventListener('touchmove', onTouchMove, { passive: false })
    return () => {
      wrapper.removeEventListener('wheel', onWheel)
      wrapper.removeEventListener('touchstart', onTouchStart)
      wrapper.removeEventListener('touchmove', onTouchMove)
    }
  }, [wrapperRef, enabled, send])
}
