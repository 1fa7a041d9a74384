import type { GridController } from '@quendal/data-table/model/grid/grid-controller'
import type { CellAddress } from '@quendal/data-table/rules/cells/cell-patch'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { nearestScrollContainer } from '@quendal/design-system/nearest-scroll-container'
import { type RefObject, useEffect, useState } from 'react'
import { cellAround } from './event-place'

type DragKind = 'select' | 'fill'

const FINGER_EVENTS = ['pointermove', 'pointerup', 'pointercancel'] as const

/** So close to an edge, a drag scrolls on. */
const EDGE_PX = 16
const FASTEST_PX = 40

/** How far to scroll for a pointer near or beyond an edge: the further out, the faster. */
function edgeStep(at: number, start: number, end: number): number {
  const beyond = at < start + EDGE_PX ? at - start - EDGE_PX : at > end - EDGE_PX ? at - end + EDGE_PX : 0
  return Math.max(-FASTEST_PX, Math.min(FASTEST_PX, beyond))
}

/** The part of the box that can be seen, below its head. */
function viewOf(box: HTMLElement) {
  const { top, left, right, bottom } = box.getBoundingClientRect()
  const head = box.querySelector('thead')?.getBoundingClientRect().bottom ?? top
  return {
    top: Math.max(top, head, 0),
    left: Math.max(left, 0),
    right: Math.min(right, window.innerWidth),
    bottom: Math.min(bottom, window.innerHeight),
  }
}

/** Draws the selection, or what it fills, out over the cells that the pointer passes. */
export function useDragSelection(controller: GridController, scrollBox: RefObject<HTMLElement | null>) {
  const enterCell = (kind: DragKind, address: CellAddress | undefined) => {
    if (!address) return
    if (kind === 'fill') controller.previewFill(address)
    else controller.extendTo(address)
  }
  const latest = useLatestRef(enterCell)
  const [drag] = useState(() => {
    let kind: DragKind | undefined
    let frame: number | undefined
    let pointer = { x: 0, y: 0 }
    const scrollOn = () => {
      frame = undefined
      const box = scrollBox.current
      if (!kind || !box) return
      const view = viewOf(box)
      const [across, down] = [edgeStep(pointer.x, view.left, view.right), edgeStep(pointer.y, view.top, view.bottom)]
      if (across === 0 && down === 0) return
      const isTall = box.scrollHeight > box.clientHeight + 1
      box.scrollLeft += across
      const owner = isTall ? box : (nearestScrollContainer(box) ?? document.scrollingElement)
      if (owner) owner.scrollTop += down
      const x = Math.min(Math.max(pointer.x, view.left + 1), view.right - 1)
      const y = Math.min(Math.max(pointer.y, view.top + 1), view.bottom - 1)
      latest.current(kind, cellAround(document.elementFromPoint(x, y)))
      frame = requestAnimationFrame(scrollOn)
    }
    return {
      begin(next: DragKind) {
        kind = next
      },
      enter(address: CellAddress | undefined) {
        if (kind) latest.current(kind, address)
      },
      follow({ clientX: x, clientY: y, buttons }: MouseEvent) {
        if (!kind) return
        // The button was let go outside of the window.
        if (buttons === 0) return drag.end()
        pointer = { x, y }
        frame ??= requestAnimationFrame(scrollOn)
      },
      /** The engine sends no mouse's events while a finger is down. */
      followFinger(event: PointerEvent) {
        if (!kind || event.pointerType !== 'touch' || !event.isPrimary) return
        if (event.type !== 'pointermove') return drag.end()
        drag.enter(cellAround(document.elementFromPoint(event.clientX, event.clientY)))
        drag.follow(event)
      },
      end() {
        const ended = kind
        kind = undefined
        if (frame !== undefined) cancelAnimationFrame(frame)
        frame = undefined
        if (ended === 'fill') controller.endFill()
      },
    }
  })
  useEffect(() => {
    window.addEventListener('mousemove', drag.follow)
    window.addEventListener('mouseup', drag.end)
    for (const type of FINGER_EVENTS) window.addEventListener(type, drag.followFinger)
    return () => {
      window.removeEventListener('mousemove', drag.follow)
      window.removeEventListener('mouseup', drag.end)
      for (const type of FINGER_EVENTS) window.removeEventListener(type, drag.followFinger)
    }
  }, [drag])
  return drag
}
