// Turns presses, holds and drags on a surface into answers by direction. It knows no cards and no answers.
import { type Direction, directionOf } from '@quendal/design-system/deck-rules/directions'
import { isFingerEvent } from '@quendal/design-system/finger-pointers'
import { type PointerDrag, startPointerDrag } from '@quendal/design-system/window-drag'
import { answeredDirection, commitDistance, PointerTrail, speedTowards } from './drag-decision'

export const DECK_IGNORE_SELECTOR =
  "button, input, textarea, select, video[controls], audio[controls], [contenteditable='true'], [data-sd-noswipe]"

const DRAG_START_PX = 8
const HOLD_MS = 450
const HOLD_BUZZ_MS = 10

export interface Offset {
  readonly dx: number
  readonly dy: number
}

export interface DeckDragOptions {
  /** Asked at every press. */
  enabled(): boolean
  /** The directions that may be answered now. */
  directions(): Readonly<Partial<Record<Direction, unknown>>>
  /** A press begins. The answer is where the card was caught, when it was on its way. */
  start?(): Offset | undefined
  /** At a progress of 1 the drag has gone far enough to answer. */
  move(dx: number, dy: number, direction: Direction | undefined, progress: number): void
  /** The drag has ended without an answer. */
  release(): void
  /** The speed is that in the answer's direction, in px/ms. */
  commit(direction: Direction, speed: number): void
  /** True allows the drag's own direction, false none; nothing leaves it to `directions`. */
  accepts?(dx: number, dy: number): boolean | undefined
  tap?(pressed: Element): void
  hold?(held: Element): void
  holdSelector?: string
  ignoreSelector?: string
}

/** A short vibration, where there is any. */
export const buzz = (ms: number): void => void globalThis.navigator?.vibrate?.(ms)

function isIgnored(target: Element, surface: Element, selector: string): boolean {
  const ignored = target.closest(selector)
  return ignored !== null && surface.contains(ignored)
}

/** Whether the press lies in a strip that can be scrolled sideways. */
function startsInStrip(target: Element, surface: Element): boolean {
  const strip = target.closest('[data-sd-pan-x]')
  return strip !== null && surface.contains(strip) && strip.scrollWidth > strip.clientWidth + 1
}

/** Follows one pointer at a time. The answered function ends all of it. */
export function attachDeckDrag(surface: HTMLElement, options: DeckDragOptions): () => void {
  const { holdSelector, ignoreSelector = DECK_IGNORE_SELECTOR } = options
  const listening = new AbortController()
  let endGesture: (() => void) | undefined
  let swallowsClick = false

  function press(event: PointerEvent): void {
    const { target } = event
    if (endGesture || event.button > 0 || !event.isPrimary || !options.enabled() || !(target instanceof Element)) return
    if (isIgnored(target, surface, ignoreSelector)) return

    const inStrip = startsInStrip(target, surface)
    const trail = new PointerTrail()
    trail.add(event)
    const caught = options.start?.() ?? { dx: 0, dy: 0 }
    let { dx, dy } = caught
    let phase: 'press' | 'held' | 'drag' = 'press'
    let width = 0

    const held = options.hold && holdSelector ? target.closest(holdSelector) : null
    const holdTimer = held && setTimeout(hold, HOLD_MS)
    held?.setAttribute('data-sd-press', '')

    function endHoldWait(): void {
      if (holdTimer !== null) clearTimeout(holdTimer)
      for (const pressed of surface.querySelectorAll('[data-sd-press]')) pressed.removeAttribute('data-sd-press')
    }

    function hold(): void {
      phase = 'held'
      endHoldWait()
      buzz(HOLD_BUZZ_MS)
      if (held) options.hold?.(held)
    }

    const isLive = (direction: Direction) => Boolean(options.directions()[direction])
    const scrollsStrip = () => inStrip && Math.abs(dx) >= Math.abs(dy)

    const drag: PointerDrag = startPointerDrag(event, {
      frame: false,
      swallowClick: false,
      cursor: null,
      onMove(delta, moved) {
        // The button was let go where the page could not hear it.
        if (moved.buttons === 0) {
          interrupt()
          return
        }
        trail.add(moved)
        dx = caught.dx + delta.dx
        dy = caught.dy + delta.dy
        if (phase === 'press' && Math.hypot(delta.dx, delta.dy) > DRAG_START_PX) {
          endHoldWait()
          phase = 'drag'
          surface.setAttribute('data-sd-dragging', '')
          // The only time that a drag reads the layout.
          width = surface.clientWidth || window.innerWidth
        }
        if (phase !== 'drag') return
        if (scrollsStrip()) {
          options.move(0, 0, undefined, 0)
          return
        }
        const direction = directionOf(dx, dy)
        const progress = Math.max(Math.abs(dx), Math.abs(dy)) / commitDistance(width)
        options.move(dx, dy, isLive(direction) ? direction : undefined, progress)
      },
      onEnd(_, { cancelled }, { timeStamp }) {
        if (cancelled) interrupt()
        else letGo(timeStamp)
      },
    })

    function end(): void {
      drag.cancel()
      endHoldWait()
      surface.removeAttribute('data-sd-dragging')
      window.removeEventListener('blur', interrupt)
      endGesture = undefined
    }

    /** The card that was caught, or dragged, goes back. */
    function interrupt(): void {
      end()
      if (phase === 'drag' || caught.dx || caught.dy) options.release()
    }

    function letGo(at: number): void {
      end()
      if (phase !== 'drag') {
        if (caught.dx || caught.dy) options.release()
        if (phase === 'press') options.tap?.(target as Element)
        return
      }
      swallowsClick = true
      setTimeout(() => {
        swallowsClick = false
      })
      const velocity = trail.velocityAt(at)
      const accepted = options.accepts?.(dx, dy)
      const direction = scrollsStrip()
        ? undefined
        : answeredDirection(dx, dy, velocity, width, (towards) => accepted ?? isLive(towards))
      if (direction) options.commit(direction, Math.max(0, speedTowards(direction, velocity)))
      else options.release()
    }

    endGesture = end
    // Another window comes to the front.
    window.addEventListener('blur', interrupt)
  }

  function swallowClick(event: Event): void {
    if (!swallowsClick) return
    swallowsClick = false
    event.preventDefault()
    event.stopPropagation()
  }

  const { signal } = listening
  surface.addEventListener('pointerdown', press, { signal })
  surface.addEventListener('click', swallowClick, { capture: true, signal })
  surface.addEventListener('dragstart', (event) => endGesture && event.preventDefault(), { signal })
  surface.addEventListener(
    'selectstart',
    (event) => surface.hasAttribute('data-sd-dragging') && event.preventDefault(),
    { signal },
  )
  // A finger's long press marks a word. A mouse keeps its menu: fields have "Paste" there.
  surface.addEventListener('contextmenu', (event) => options.hold && isFingerEvent(event) && event.preventDefault(), {
    signal,
  })

  return () => {
    endGesture?.()
    listening.abort()
  }
}
