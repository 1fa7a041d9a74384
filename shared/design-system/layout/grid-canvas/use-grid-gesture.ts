/*
 * Turns a press on a tile into a drag that moves or resizes it, and hands out a trial layout while
 * the drag runs. A press is first sorted into a resize, a move or nothing. Each step then works
 * out a layout from the boxes as they were at the start, and the end commits the last one unless
 * the drag was cancelled. Options are read through a ref, so the handlers see the latest ones
 * without being made anew. One drag runs at a time.
 */
import { isFingerEvent } from '@quendal/design-system/finger-pointers'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { type PointerDrag, startPointerDrag } from '@quendal/design-system/window-drag/pointer-drag'
import { type PointerEvent, type RefObject, useCallback, useEffect, useRef, useState } from 'react'
import { type GridBox, placeBox, samePlacement } from './boxes'
import { GRID_CANVAS_COLUMNS, type GridBreakpoint, type GridFit } from './canvas'
import { type DrawnLines, drawnLines, insertLines, lineAt, packLines } from './lines'

interface GridGesture {
  readonly breakpoint: GridBreakpoint
  readonly boxes: readonly GridBox[]
  readonly id: string
  readonly mode: 'move' | 'resize'
}

interface GridGestureOptions {
  readonly canvas: RefObject<HTMLElement | null>
  readonly editable: boolean
  readonly breakpoint: GridBreakpoint
  readonly boxes: readonly GridBox[]
  readonly fit: GridFit
  readonly rowHeight: number
  commit(breakpoint: GridBreakpoint, id: string, boxes: readonly GridBox[]): void
}

const HANDLE = '[data-grid-drag-handle]'
/** A press on one of these is meant for it, and moves no tile. */
const CONTROLS =
  'button, a, input, select, textarea, [role="button"], [contenteditable]:not([contenteditable="false"]), [data-no-drag]'
const ROOT_MARK = 'data-orvek-grid-gesture'

function mayMove(tile: Element, event: PointerEvent): boolean {
  const pressed = event.target as Element
  const handle = pressed.closest(HANDLE)
  // A tile with a handle moves by that handle alone, with a finger too. One without a handle can
  // be pressed anywhere but on a control, though not by finger.
  if (handle && tile.contains(handle)) return true
  // A finger anywhere else scrolls the page.
  if (tile.querySelector(HANDLE) || isFingerEvent(event.nativeEvent)) return false
  const control = pressed.closest(CONTROLS)
  return !control || !tile.contains(control)
}

/** Where the lines are drawn, from the canvas's top. */
function readLines(canvas: Element, boxes: readonly GridBox[]): DrawnLines {
  // Heights are taken from the canvas's top, as is the tile's middle in the drag, so that the two
  // can be compared.
  const { top } = canvas.getBoundingClientRect()
  const lines = new Map(boxes.map(({ id, y }) => [id, y]))
  return drawnLines(
    [...canvas.querySelectorAll<HTMLElement>('[data-grid-item]')].map((tile) => {
      const box = tile.getBoundingClientRect()
      return { line: lines.get(tile.dataset.gridItem ?? '') ?? 0, top: box.top - top, bottom: box.bottom - top }
    }),
  )
}

/**
 * Compares by index, which works because the layouts keep the order of the boxes they were given.
 */
const sameLayout = (a: readonly GridBox[], b: readonly GridBox[]) =>
  a.length === b.length && a.every((box, index) => samePlacement(box, b[index]))

/** Moves and resizes tiles by the pointer. */
export function useGridGesture(options: GridGestureOptions) {
  const latest = useLatestRef(options)
  const [gesture, setGesture] = useState<GridGesture>()
  const running = useRef<PointerDrag>(undefined)

  const stop = useCallback(() => {
    running.current?.cancel()
    running.current = undefined
    document.documentElement.removeAttribute(ROOT_MARK)
  }, [])
  // Ends a running drag when the canvas goes away, so that neither the drag nor the mark on the
  // root outlives it.
  useEffect(() => stop, [stop])

  const start = useCallback(
    (event: PointerEvent<HTMLElement>, tile: HTMLElement, mode: GridGesture['mode']): void => {
      const { canvas, breakpoint, boxes: startBoxes, fit, rowHeight } = latest.current
      const id = tile.dataset.gridItem ?? ''
      const box = startBoxes.find((each) => each.id === id)
      if (!canvas.current || !box) return
      const cols = GRID_CANVAS_COLUMNS[breakpoint]
      const canvasBox = canvas.current.getBoundingClientRect()
      const tileBox = tile.getBoundingClientRect()
      const middle = (tileBox.top + tileBox.bottom) / 2 - canvasBox.top
      // Measured once, before any tile shifts. Lines read during the drag would move with the
      // trial layout and could make it jump back and forth.
      const lines = fit === 'content' ? readLines(canvas.current, startBoxes) : undefined
      // The layout last shown, which is also the one committed at the end.
      let boxes = startBoxes

      // Works from the start boxes and the whole distance, not from the step before, so tiles that
      // were pushed aside return when the pointer goes back.
      function layoutAt(dx: number, dy: number): readonly GridBox[] {
        // With 12 columns on 1200 px, a dx of 150 is 1.5 columns. In cells this is rounded.
        const columns = (dx / canvasBox.width) * cols
        const rows = Math.round(dy / rowHeight)
        if (!box) return startBoxes
        if (mode === 'resize') {
          const size = { w: box.w + Math.round(columns), ...(!lines && { h: box.h + rows }) }
          const resized = placeBox(startBoxes, id, size, cols)
          return lines ? packLines(resized, cols) : resized
        }
        if (!lines) return placeBox(startBoxes, id, { x: box.x + Math.round(columns), y: box.y + rows }, cols)
        // The fraction is kept here: the tile's middle is compared with the middles of the others,
        // and it changes places once it has passed one.
        return insertLines(startBoxes, id, lineAt(lines, middle + dy), box.x + box.w / 2 + columns, cols)
      }

      running.current = startPointerDrag(event, {
        threshold: mode === 'move' ? 4 : 0,
        cursor: mode === 'move' ? 'grabbing' : 'nwse-resize',
        onStart() {
          document.documentElement.setAttribute(ROOT_MARK, mode)
          setGesture({ breakpoint, boxes, id, mode })
        },
        onMove({ dx, dy }) {
          // Set on the element itself rather than through state, so a pointer move that leaves the
          // layout as it is renders nothing.
          if (mode === 'move') tile.style.translate = `${dx}px ${dy}px`
          const next = layoutAt(dx, dy)
          if (sameLayout(next, boxes)) return
          boxes = next
          setGesture({ breakpoint, boxes, id, mode })
        },
        onEnd(_delta, { started, cancelled }) {
          tile.style.translate = ''
          stop()
          setGesture(undefined)
          // Calls the commit of the latest render, as the items may have changed since the press,
          // but with the breakpoint of the start, to which the boxes belong.
          if (started && !cancelled) latest.current.commit(breakpoint, id, boxes)
        },
      })
    },
    [latest, stop],
  )

  const press = useCallback(
    (event: PointerEvent<HTMLElement>) => {
      if (!latest.current.editable || event.button !== 0 || running.current) return
      const tile = event.currentTarget
      const onResize = (event.target as Element).closest('[data-grid-resize]')
      // The corner has to be this tile's own. A press on one in a canvas nested inside the tile
      // would be found here too.
      if (onResize?.parentElement === tile) {
        event.stopPropagation()
        start(event, tile, 'resize')
      } else if (mayMove(tile, event)) start(event, tile, 'move')
    },
    [latest, start],
  )
  return { gesture, press }
}
