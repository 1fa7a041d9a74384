import { swallowEvent } from '@quendal/kit/swallow-event'
import { type DragCursor, holdDragCursor } from './cursor'

/** The pointer's position less the one at which it went down. */
export interface DragDelta {
  readonly dx: number
  readonly dy: number
}

export interface PointerDragOptions {
  /** Pixels on either axis before the drag starts. */
  threshold?: number
  /** False hands on every move at once, not one for each animation frame. */
  frame?: boolean
  /** Eats the click that ends a real drag; by default when there is a threshold. */
  swallowClick?: boolean
  /** Null leaves the page's cursor as it is. */
  cursor?: DragCursor | null
  onStart?(): void
  onMove(delta: DragDelta, event: PointerEvent): void
  onEnd?(delta: DragDelta, how: { moved: boolean; started: boolean; cancelled: boolean }, event: PointerEvent): void
}

export interface PointerDrag {
  /** Stops following the pointer, without `onEnd`. */
  cancel(): void
}

/** Follows one pointer from its press to its release. Escape takes back what it has moved. */
export function startPointerDrag(
  press: Pick<PointerEvent, 'pointerId' | 'clientX' | 'clientY'>,
  options: PointerDragOptions,
): PointerDrag {
  const { threshold = 0, frame = true, swallowClick = threshold > 0, cursor = 'grabbing' } = options
  const { pointerId, clientX, clientY } = press
  const listening = new AbortController()
  let delta: DragDelta = { dx: 0, dy: 0 }
  let started = false
  let moved = false
  let latest: PointerEvent | undefined
  let waiting: { frame: number; event: PointerEvent } | undefined
  let releaseCursor: (() => void) | undefined

  function start() {
    started = true
    if (cursor !== null) releaseCursor = holdDragCursor(cursor)
    options.onStart?.()
  }

  function deliver() {
    if (!waiting) return
    const { event, frame } = waiting
    cancelAnimationFrame(frame)
    waiting = undefined
    options.onMove(delta, event)
  }

  function move(event: PointerEvent) {
    if (event.pointerId !== pointerId) return
    const next = { dx: event.clientX - clientX, dy: event.clientY - clientY }
    if (!started && Math.max(Math.abs(next.dx), Math.abs(next.dy)) < threshold) return
    if (!started) start()
    delta = next
    latest = event
    moved ||= next.dx !== 0 || next.dy !== 0
    if (frame) waiting = { frame: waiting?.frame ?? requestAnimationFrame(deliver), event }
    else options.onMove(delta, event)
  }

  function cancel() {
    listening.abort()
    if (waiting) cancelAnimationFrame(waiting.frame)
    waiting = undefined
    releaseCursor?.()
  }

  function finish(event: PointerEvent, cancelled: boolean) {
    deliver()
    cancel()
    if (moved && swallowClick) swallowNextClick()
    options.onEnd?.(delta, { moved, started, cancelled }, event)
  }

  function end(event: PointerEvent) {
    if (event.pointerId === pointerId) finish(event, event.type === 'pointercancel')
  }

  /** Nobody else hears of the key: it would close the window that is dragged, or the dialog around. */
  function callOff(event: KeyboardEvent) {
    if (event.key !== 'Escape' || !moved || !latest) return
    swallowEvent(event)
    delta = { dx: 0, dy: 0 }
    waiting ??= { frame: 0, event: latest }
    finish(latest, true)
    // The button is still down: it would select texts, and press what lies where it is let go.
    const held = new AbortController()
    const releaseHeld = holdDragCursor(cursor ?? 'grabbing')
    const letGo = () => {
      held.abort()
      releaseHeld()
      swallowNextClick()
    }
    for (const type of ['pointerup', 'pointercancel'] as const) {
      window.addEventListener(type, letGo, { capture: true, signal: held.signal })
    }
  }

  // Capturing: a control that keeps its own releases to itself must not leave the drag running.
  const listener = { capture: true, signal: listening.signal }
  window.addEventListener('pointermove', move, listener)
  window.addEventListener('pointerup', end, listener)
  window.addEventListener('pointercancel', end, listener)
  window.addEventListener('keydown', callOff, listener)
  if (threshold <= 0) start()
  return { cancel }
}

function swallowNextClick(): void {
  window.addEventListener('click', swallowEvent, { capture: true, once: true })
  setTimeout(() => window.removeEventListener('click', swallowEvent, true))
}
