import { type PointerEvent, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { focusInPlace } from '../focus/focus-moves'
import { announceLayerFront } from '../focus/layer-front'
import { useLatestRef } from '../layers/latest-ref'
import { type DragCursor, RESIZE_EDGE_CURSOR } from './cursor'
import { type DragDelta, type PointerDrag, startPointerDrag } from './pointer-drag'
import { type Rect, type ResizeEdge, type ResizeLimits, resizeRect } from './rects'

/** Controls inside a handle, which keep their own presses. */
export const DRAG_IGNORE_SELECTOR =
  "button,a,input,select,textarea,[role='button'],[contenteditable='true'],[data-no-drag]"

const TAKES_FOCUS = "button,a,input,select,textarea,label,[role='button']"
const NO_OFFSET = { x: 0, y: 0 }

export type DragGesture = 'move' | ResizeEdge

interface Offset {
  readonly x: number
  readonly y: number
}

export interface DragMoveOptions {
  element: HTMLElement | null | undefined
  enabled?: boolean
  /** False ignores fingers. */
  touch?: boolean
  /** An empty selector ignores nothing. */
  ignore?: string | null
  onPress?(event: PointerEvent, gesture: DragGesture): void
  /** False does not bring the element to the front. */
  announce?: boolean
  getRect?(): Rect
  /** "delta": the owner draws the committed place, and the translate goes. "offset": the translate stays. */
  paint?: 'delta' | 'offset'
  offset?: Offset
  threshold?: number
  cursor?: DragCursor
  limits?: ResizeLimits
  constrain?(rect: Rect, gesture: DragGesture, origin: Rect): Rect
  onFrame?(rect: Rect, gesture: DragGesture): void
  onCommit?(rect: Rect, how: { origin: Rect; gesture: DragGesture; delta: DragDelta; offset: Offset }): void
}

export function layoutRectOf(element: Element): Rect {
  const { x, y, width, height } = element.getBoundingClientRect()
  return { x, y, width, height }
}

function isOnIgnoredControl({ target, currentTarget: handle }: PointerEvent, ignore: string | null): boolean {
  const control = ignore && target instanceof Element ? target.closest(ignore) : null
  return control !== null && control !== handle && handle.contains(control)
}

/** Moves or resizes an element by inline styles while the pointer is down, and commits the result once. */
export function useDragMove(options: DragMoveOptions) {
  const latest = useLatestRef(options)
  const [dragging, setDragging] = useState(false)
  const drag = useRef<PointerDrag>(undefined)
  const afterNextDraw = useRef<() => void>(undefined)

  // With the owner's draw at the new place, so that no frame shows both the place and the translate, or neither.
  useLayoutEffect(() => {
    afterNextDraw.current?.()
    afterNextDraw.current = undefined
  })
  useEffect(() => () => drag.current?.cancel(), [])

  const cancel = useCallback(() => {
    drag.current?.cancel()
    setDragging(false)
  }, [])

  const begin = useCallback(
    (event: PointerEvent, gesture: DragGesture) => {
      const { element, enabled, touch, ignore = DRAG_IGNORE_SELECTOR, paint, offset, ...atPress } = latest.current
      if (enabled === false || !element || event.button !== 0 || !event.isPrimary) return
      if (touch === false && event.pointerType === 'touch') return
      const moves = gesture === 'move'
      if (moves && isOnIgnoredControl(event, ignore)) return
      if (!(moves && event.target instanceof Element && event.target.closest(TAKES_FOCUS))) event.preventDefault()
      if (!moves) event.stopPropagation()

      cancel()
      atPress.onPress?.(event, gesture)
      if (atPress.announce !== false) {
        announceLayerFront(element)
        // The press is cancelled, and so leaves the keyboard with whatever had it.
        if (!element.contains(document.activeElement)) focusInPlace(element)
      }

      const origin = atPress.getRect?.() ?? layoutRectOf(element)
      const base = (paint === 'offset' && offset) || NO_OFFSET
      const translateBefore = element.style.translate
      const offsetOf = ({ x, y }: Rect) => ({ x: base.x + x - origin.x, y: base.y + y - origin.y })
      let shown = origin

      drag.current = startPointerDrag(event, {
        threshold: atPress.threshold,
        cursor: moves ? atPress.cursor : RESIZE_EDGE_CURSOR[gesture],
        onStart: () => setDragging(true),
        onMove({ dx, dy }) {
          const { limits, constrain, onFrame } = latest.current
          const proposed = moves
            ? { ...origin, x: origin.x + dx, y: origin.y + dy }
            : resizeRect(origin, gesture, dx, dy, limits)
          shown = constrain?.(proposed, gesture, origin) ?? proposed
          const { x, y } = offsetOf(shown)
          element.style.translate = `${x}px ${y}px`
          if (!moves) Object.assign(element.style, { width: `${shown.width}px`, height: `${shown.height}px` })
          onFrame?.(shown, gesture)
        },
        onEnd(_delta, { moved }) {
          setDragging(false)
          if (!moved) return
          if (paint !== 'offset') afterNextDraw.current = () => (element.style.translate = translateBefore)
          const delta = { dx: shown.x - origin.x, dy: shown.y - origin.y }
          latest.current.onCommit?.(shown, { origin, gesture, delta, offset: offsetOf(shown) })
        },
      })
    },
    [latest, cancel],
  )

  const onPointerDown = useCallback((event: PointerEvent) => begin(event, 'move'), [begin])
  const resizeHandle = useCallback((edge: ResizeEdge) => (event: PointerEvent) => begin(event, edge), [begin])
  return { onPointerDown, resizeHandle, dragging, cancel }
}
