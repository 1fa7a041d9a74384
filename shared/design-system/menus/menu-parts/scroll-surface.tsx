/*
 * Adds scroll buttons to a menu panel at each edge that has more rows beyond it.
 * `useMenuScrollSurface` holds the ref to the scrolling element, learns from `useScrollFade` which
 * edges to show, and passes that ref to each `MenuScrollEdge`. An edge scrolls the element
 * directly, steadily while a pointer rests on it and by a page on a press. When an edge is no
 * longer reported it is unmounted, which also ends its scrolling.
 */
import { keepTypedRowInView } from '@quendal/design-system/focus/keep-typed-row'
import { ChevronDownIcon15, ChevronUpIcon15 } from '@quendal/icons/icons-15'
import { useComposedRefs } from 'radix-ui/internal'
import { type PointerEvent, type ReactNode, type Ref, type RefObject, useEffect, useRef, useState } from 'react'
import { useScrollFade } from './use-scroll-fade'

const EDGE_SCROLL_PX_PER_MS = 0.6
/** So much of what was in view stays in view when a press pages. */
const EDGE_PAGE_KEEP_PX = 48

interface MenuScrollEdgeProps {
  side: 'top' | 'bottom'
  scroller: RefObject<HTMLElement | null>
}

/** Shows that more rows lie beyond an edge. Resting on it scrolls, a press pages. */
export function MenuScrollEdge({ side, scroller }: MenuScrollEdgeProps) {
  const direction = side === 'top' ? -1 : 1
  // Touch does not set this: a finger pages with its press and does not start the steady scroll.
  const [resting, setResting] = useState(false)

  useEffect(() => {
    if (!resting) return
    // Time of the previous frame. It is unset on the first one, which therefore scrolls by 0
    // instead of jumping.
    let last: number | undefined
    let frame = requestAnimationFrame(function scroll(now) {
      // Distance follows the elapsed time, so the speed is the same at any frame rate: 10 ms gives
      // 6 px, 20 ms gives 12 px.
      scroller.current?.scrollBy(0, direction * EDGE_SCROLL_PX_PER_MS * (now - (last ?? now)))
      last = now
      frame = requestAnimationFrame(scroll)
    })
    // `frame` is reassigned on each step, so this cancels the pending request and not the first
    // one.
    return () => cancelAnimationFrame(frame)
  }, [resting, direction, scroller])

  function page(event: PointerEvent) {
    event.preventDefault()
    const height = scroller.current?.clientHeight ?? 0
    // A panel 300 px high pages by 252 px. One of 80 px would move just 32 px, so the larger
    // value, 48 px, is used; that also keeps the distance from going negative in a very low panel.
    scroller.current?.scrollBy(0, direction * Math.max(height - EDGE_PAGE_KEEP_PX, EDGE_PAGE_KEEP_PX))
  }

  return (
    <div aria-hidden data-menu-scroll-edge={side} className="orvek-menu-scroll-edge">
      <div className="orvek-menu-scroll-fade">
        <div
          data-menu-scroll-button=""
          className="orvek-menu-scroll-button"
          onPointerEnter={({ pointerType }) => setResting(pointerType !== 'touch')}
          onPointerLeave={() => setResting(false)}
          onPointerDown={page}
        >
          {side === 'top' ? <ChevronUpIcon15 /> : <ChevronDownIcon15 />}
        </div>
      </div>
    </div>
  )
}

/** Gives a scrolling panel its edges: put `ref` and `surfaceClassName` on it, and `wrap` its children. */
export function useMenuScrollSurface<Scroller extends HTMLElement>(...refs: (Ref<Scroller> | undefined)[]) {
  // Shared by both edges, and filled through the composed ref below. If that ref is not put on the
  // scrolling element, the buttons have nothing to scroll.
  const scroller = useRef<Scroller>(null)
  const { ref: fadeRef, edges } = useScrollFade()
  return {
    ref: useComposedRefs<Scroller>(scroller, fadeRef, keepTypedRowInView, ...refs),
    surfaceClassName: 'orvek-menu-surface',
    // The edges stand inside the scroller, before and after the rows, so `wrap` belongs around the
    // panel's children and not around the panel.
    wrap: (children: ReactNode) => (
      <>
        {edges.top && <MenuScrollEdge side="top" scroller={scroller} />}
        {children}
        {edges.bottom && <MenuScrollEdge side="bottom" scroller={scroller} />}
      </>
    ),
  }
}
