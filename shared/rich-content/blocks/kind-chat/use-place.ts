import { useEffect, useState } from 'react'

/** What the controls need beside the frame. */
const GUTTER_PX = 32

function rightEdgeAround(frame: Element): number {
  for (let around = frame.parentElement; around; around = around.parentElement) {
    if (getComputedStyle(around).overflowX !== 'visible') return around.getBoundingClientRect().right
  }
  return document.documentElement.clientWidth
}

/** Whether the floating controls have room beside the frame, or lie above its corner. */
export function usePlace(frame: HTMLElement | null): 'gutter' | 'above' {
  const [place, setPlace] = useState<'gutter' | 'above'>('above')
  useEffect(() => {
    if (!frame) return
    let waiting: number | undefined
    function measure() {
      waiting = undefined
      if (frame)
        setPlace(rightEdgeAround(frame) - frame.getBoundingClientRect().right >= GUTTER_PX ? 'gutter' : 'above')
    }
    const measureSoon = () => {
      waiting ??= requestAnimationFrame(measure)
    }
    measure()
    const sizes = new ResizeObserver(measureSoon)
    sizes.observe(frame)
    window.addEventListener('resize', measureSoon)
    return () => {
      if (waiting !== undefined) cancelAnimationFrame(waiting)
      sizes.disconnect()
      window.removeEventListener('resize', measureSoon)
    }
  }, [frame])
  return place
}
