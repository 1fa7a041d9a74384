/*
 * Keeps host content at the bottom of a canvas clear of what stands in its bottom corners. After
 * each render a layout effect reads the canvas, the corner boxes and the width of the content, a
 * pure function turns them into insets, and these go into state as the wrapper's style. A
 * ResizeObserver repeats the reading when one of these elements changes size between renders.
 */
import type { Box } from '@quendal/diagrams/layouts/graph'
import { largest } from '@quendal/diagrams/layouts/measures'
import { useReactFlowStoreApi } from '@xyflow/react'
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { BOTTOM_CORNERS, screenBox } from '../fit/chrome-reading'

interface BarInsets {
  readonly left: number
  readonly right: number
  readonly bottom: number
}

const MARGIN = 12
/** Deeper elements don't make the bar wider. */
const MOST_MEASURED = 40

/** Where the bar stands: between the corners on the bottom line, or above them where it is too wide for that. */
export function bottomBarInsets(canvas: Box, corners: readonly Box[], contentWidth: number): BarInsets {
  let left = MARGIN
  let right = MARGIN
  let bottom = MARGIN
  for (const corner of corners) {
    // A corner with no size takes no room, so it must not push the bar aside or up.
    if (corner.width <= 0 || corner.height <= 0) continue
    const isLeft = corner.x + corner.width / 2 < canvas.x + canvas.width / 2
    if (isLeft) left = Math.max(left, corner.x + corner.width - canvas.x + MARGIN)
    else right = Math.max(right, canvas.x + canvas.width - corner.x + MARGIN)
    bottom = Math.max(bottom, canvas.y + canvas.height - corner.y + MARGIN)
  }
  // Both sides get the larger inset, which keeps the bar centred. With 100 on the left and 60 on
  // the right, a 500 px canvas leaves 500 - 200 = 300 for the content.
  const side = Math.max(left, right)
  if (canvas.width - 2 * side >= contentWidth) return { left: side, right: side, bottom: MARGIN }
  return { left: MARGIN, right: MARGIN, bottom }
}

/** What the host puts at the bottom of the canvas. */
export function BottomBar({ children }: { readonly children: ReactNode }) {
  const { optionsStore } = useReactFlowStoreApi()
  const content = useRef<HTMLDivElement>(null)
  const [insets, setInsets] = useState<BarInsets>({ left: MARGIN, right: MARGIN, bottom: MARGIN })
  // The corners can change whenever the canvas is drawn.
  useLayoutEffect(() => {
    // The store may not hold the canvas element yet, so the nearest ancestor with the class stands
    // in for it.
    const canvas = optionsStore.getState().domNode ?? content.current?.closest('.react-flow')
    const { current: bar } = content
    if (!canvas || !bar) return
    const corners = [...canvas.querySelectorAll(BOTTOM_CORNERS)]
    const measure = () => {
      // The bar is held to the width of its wrapper, so its own box can be narrower than what it
      // holds. `scrollWidth` also counts what overflows.
      const measured = [bar, ...[...bar.querySelectorAll('*')].slice(0, MOST_MEASURED)]
      const width = largest(measured.map(({ scrollWidth }) => scrollWidth))
      const next = bottomBarInsets(screenBox(canvas), corners.map(screenBox), width)
      // The effect runs after each render, so equal insets must keep the old object. A new one
      // would render again without end.
      setInsets((last) =>
        last.left === next.left && last.right === next.right && last.bottom === next.bottom ? last : next,
      )
    }
    measure()
    const sizes = new ResizeObserver(measure)
    for (const element of [canvas, bar, ...corners]) sizes.observe(element)
    return () => sizes.disconnect()
  })
  return (
    <div className="pointer-events-none absolute z-5 flex justify-center" style={insets}>
      <div ref={content} className="nopan pointer-events-auto max-w-full" data-graph-bottom-bar data-no-pan>
        {children}
      </div>
    </div>
  )
}
