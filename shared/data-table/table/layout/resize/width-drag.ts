import { columnWidthProperty } from '@quendal/data-table/table/layout/column-width-style'
import { isPositive, type WidthLimits, withinLimits } from '@quendal/data-table/table/layout/widths/column-widths'
import { cssScaleOf } from '@quendal/kit/layout-scale'
import type { PointerEvent, RefObject } from 'react'

interface WidthDragOptions {
  readonly columnId: string
  readonly tableRef: RefObject<HTMLTableElement | null>
  readonly limits: WidthLimits
  onStart?(): void
  onCancel?(): void
  onCommit(width: number): void
}

interface Drag {
  readonly pointerId: number
  readonly startX: number
  readonly startWidth: number
  /** How much larger the cell is drawn than it is laid out. Below zero where widening goes to the left. */
  readonly scale: number
  readonly styleBefore: string
  width: number
  frame: number | undefined
}

type Press = PointerEvent<HTMLElement>

export const isRightToLeft = (element: Element): boolean => getComputedStyle(element).direction === 'rtl'

/** Drags the width of one column. Until it is let go, one style property of the table changes, once for each frame. */
export function createWidthDrag(latest: RefObject<WidthDragOptions>) {
  let drag: Drag | undefined
  let known: number | undefined

  const style = () => latest.current.tableRef.current?.style
  const property = () => columnWidthProperty(latest.current.columnId)

  function write(width: number) {
    known = width
    style()?.setProperty(property(), `${width}px`)
  }
  /** In layout pixels. */
  function presentWidth(handle: Element): number {
    const { limits } = latest.current
    const cell = handle.closest('th')
    const widths = [cell?.offsetWidth, cell?.getBoundingClientRect().width, known]
    return withinLimits(widths.find(isPositive) ?? limits.min, limits)
  }
  function stop(): Drag | undefined {
    const ended = drag
    drag = undefined
    if (ended?.frame !== undefined) cancelAnimationFrame(ended.frame)
    return ended
  }
  function cancel() {
    const ended = stop()
    if (!ended) return
    style()?.setProperty(property(), ended.styleBefore)
    known = undefined
    latest.current.onCancel?.()
  }

  return {
    write,
    presentWidth,
    stop,
    /** The column has its own width again. */
    forget() {
      stop()
      known = undefined
      style()?.removeProperty(property())
    },
    handlers: {
      onPointerDown(event: Press) {
        if (event.button !== 0 || !event.isPrimary) return
        event.preventDefault()
        event.stopPropagation()
        const handle = event.currentTarget
        const width = presentWidth(handle)
        latest.current.onStart?.()
        drag = {
          pointerId: event.pointerId,
          startX: event.clientX,
          startWidth: width,
          scale: cssScaleOf(handle.closest('th')) * (isRightToLeft(handle) ? -1 : 1),
          styleBefore: style()?.getPropertyValue(property()) ?? '',
          width,
          frame: undefined,
        }
        handle.setPointerCapture(event.pointerId)
        // A press that is prevented gives no focus, and the arrows go on from here.
        handle.focus({ preventScroll: true })
      },
      onPointerMove(event: Press) {
        const now = drag
        if (now?.pointerId !== event.pointerId) return
        now.width = withinLimits(now.startWidth + (event.clientX - now.startX) / now.scale, latest.current.limits)
        now.frame ??= requestAnimationFrame(() => {
          now.frame = undefined
          write(now.width)
        })
      },
      onPointerUp(event: Press) {
        const ended = drag?.pointerId === event.pointerId ? stop() : undefined
        const width = Math.round(ended?.width ?? 0)
        if (!ended) return
        if (width === ended.startWidth) {
          // On the way there and back, another width was written.
          style()?.setProperty(property(), ended.styleBefore)
          return
        }
        write(width)
        latest.current.onCommit(width)
      },
      onPointerCancel: cancel,
      onLostPointerCapture: cancel,
    },
  }
}
