import type { Point } from './placed-drawing'

const WHEEL_STEP = 1.1
/** Less is a press that trembles, and may open a link. */
const DRAG_PX = 3
const ARROW_PX = 40

interface PointerAnswers {
  /** Of the drawing now. */
  zoom(): number
  zoomTo(zoom: number, around: Point): void
  /** The person has scrolled it. */
  onPan(): void
  canScroll(): boolean
}

const middleOf = (a: Point, b: Point): Point => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 })
const distanceOf = (a: Point, b: Point): number => Math.hypot(a.x - b.x, a.y - b.y)

const KEYS: Readonly<Record<string, readonly [x: number, y: number]>> = {
  ArrowLeft: [-ARROW_PX, 0],
  ArrowRight: [ARROW_PX, 0],
  ArrowUp: [0, -ARROW_PX],
  ArrowDown: [0, ARROW_PX],
}

/** Zooms and moves what the frame holds by wheel, fingers, mouse and arrow keys. Answers what ends that. */
export function followPointers(frame: HTMLElement, answers: PointerAnswers): () => void {
  const down = new Map<number, Point>()
  let drag: { readonly from: Point; readonly left: number; readonly top: number; moved: boolean } | undefined
  let pinch: { readonly distance: number; readonly zoom: number } | undefined
  let endedDrag = false

  /** Answers whether anything was left to scroll. */
  function scrollTo(left: number, top: number): boolean {
    const before = [frame.scrollLeft, frame.scrollTop]
    frame.scrollTo({ left, top, behavior: 'instant' })
    const moved = frame.scrollLeft !== before[0] || frame.scrollTop !== before[1]
    if (moved) answers.onPan()
    return moved
  }

  function onWheel(event: WheelEvent): void {
    if (!event.ctrlKey && !event.metaKey) return
    event.preventDefault()
    const factor = event.deltaY < 0 ? WHEEL_STEP : 1 / WHEEL_STEP
    answers.zoomTo(answers.zoom() * factor, { x: event.clientX, y: event.clientY })
  }

  function onPointerDown(event: PointerEvent): void {
    const point = { x: event.clientX, y: event.clientY }
    down.set(event.pointerId, point)
    endedDrag = false
    const [first, second] = [...down.values()]
    if (first && second) {
      drag = undefined
      pinch = { distance: distanceOf(first, second), zoom: answers.zoom() }
    } else if (event.button === 0 && answers.canScroll()) {
      drag = { from: point, left: frame.scrollLeft, top: frame.scrollTop, moved: false }
    }
  }

  function onPointerMove(event: PointerEvent): void {
    if (!down.has(event.pointerId)) return
    if (event.buttons === 0) {
      // The button was let go outside of the frame.
      onPointerEnd(event)
      return
    }
    const point = { x: event.clientX, y: event.clientY }
    down.set(event.pointerId, point)
    const [first, second] = [...down.values()]
    if (pinch && first && second) {
      if (pinch.distance > 0) {
        answers.zoomTo((pinch.zoom * distanceOf(first, second)) / pinch.distance, middleOf(first, second))
      }
    } else if (drag && (drag.moved || distanceOf(drag.from, point) > DRAG_PX)) {
      // Captured from the beginning, no press would reach a link.
      if (!drag.moved) frame.setPointerCapture(event.pointerId)
      drag.moved = true
      scrollTo(drag.left - (point.x - drag.from.x), drag.top - (point.y - drag.from.y))
    }
  }

  function onPointerEnd(event: PointerEvent): void {
    down.delete(event.pointerId)
    if (down.size < 2) pinch = undefined
    endedDrag = drag?.moved === true
    drag = undefined
  }

  function onClick(event: MouseEvent): void {
    if (!endedDrag) return
    endedDrag = false
    event.preventDefault()
    event.stopPropagation()
  }

  function onKeyDown(event: KeyboardEvent): void {
    const [x, y] = KEYS[event.key] ?? []
    if (x === undefined || y === undefined || event.altKey || event.ctrlKey || event.metaKey) return
    if (scrollTo(frame.scrollLeft + x, frame.scrollTop + y)) event.preventDefault()
  }

  const listening = new AbortController()
  const { signal } = listening
  frame.addEventListener('wheel', onWheel, { signal, passive: false })
  frame.addEventListener('pointerdown', onPointerDown, { signal })
  frame.addEventListener('pointermove', onPointerMove, { signal })
  for (const end of ['pointerup', 'pointercancel'] as const) frame.addEventListener(end, onPointerEnd, { signal })
  frame.addEventListener('click', onClick, { signal, capture: true })
  frame.addEventListener('keydown', onKeyDown, { signal })
  // A link in the drawing is no thing to drag out of the page.
  frame.addEventListener('dragstart', (event) => event.preventDefault(), { signal })
  return () => listening.abort()
}
