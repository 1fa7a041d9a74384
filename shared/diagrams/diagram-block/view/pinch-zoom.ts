import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { Viewport } from '@xyflow/react'
import { type RefObject, useEffect } from 'react'
import type { Point } from '../../layouts/graph'

interface PinchedView {
  getViewport(): Viewport
  setViewport(viewport: Viewport): void
  readonly minZoom: number
  readonly maxZoom: number
}

interface Pinch {
  readonly distance: number
  /** Between the two fingers, counted from the container's corner. */
  readonly middle: Point
}

/** The view that keeps what lay between the fingers between them. */
export function pinchedViewport(
  start: Pinch & { readonly viewport: Viewport },
  now: Pinch,
  { minZoom, maxZoom }: Pick<PinchedView, 'minZoom' | 'maxZoom'>,
): Viewport {
  const { viewport, middle } = start
  const zoom = Math.min(maxZoom, Math.max(minZoom, (viewport.zoom * now.distance) / start.distance))
  const factor = zoom / viewport.zoom
  return {
    zoom,
    x: now.middle.x - (middle.x - viewport.x) * factor,
    y: now.middle.y - (middle.y - viewport.y) * factor,
  }
}

function pinchOf({ touches }: TouchEvent, container: Element): Pinch | undefined {
  const [first, second] = touches
  if (!first || !second) return undefined
  const { left, top } = container.getBoundingClientRect()
  return {
    distance: Math.hypot(second.clientX - first.clientX, second.clientY - first.clientY) || 1,
    middle: { x: (first.clientX + second.clientX) / 2 - left, y: (first.clientY + second.clientY) / 2 - top },
  }
}

/** Two fingers zoom and move the diagram, and one scrolls the page: a diagram in an answer would else catch it. */
export function usePinchZoom(container: RefObject<HTMLElement | null>, isEnabled: boolean, view: PinchedView): void {
  const latest = useLatestRef(view)
  useEffect(() => {
    const element = container.current
    if (!element || !isEnabled) return
    let start: (Pinch & { readonly viewport: Viewport }) | undefined
    const begin = (pinch: Pinch) => {
      start = { ...pinch, viewport: latest.current.getViewport() }
    }
    const answer = (event: TouchEvent) => {
      event.stopPropagation()
      const pinch = pinchOf(event, element)
      if (!pinch) {
        start = undefined
        return
      }
      if (event.cancelable) event.preventDefault()
      if (event.type === 'touchmove' && start) {
        latest.current.setViewport(pinchedViewport(start, pinch, latest.current))
      } else {
        // Also when one of three fingers has left: the other two begin anew from here.
        begin(pinch)
      }
    }
    const listening = new AbortController()
    for (const type of ['touchstart', 'touchmove', 'touchend', 'touchcancel'] as const) {
      element.addEventListener(type, answer, { signal: listening.signal, capture: true, passive: false })
    }
    return () => listening.abort()
  }, [container, isEnabled, latest])
}
