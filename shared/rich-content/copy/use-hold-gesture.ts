import { type MouseEvent, type TouchEvent, useEffect, useMemo, useRef } from 'react'

const HOLD_MS = 480
const MOVE_PX = 10
const CLICK_WITHIN_MS = 800

/** What a click was the end of. */
type ClickKind = 'held' | 'tap' | 'click'

/** Tells a finger that rests on a control from one that taps it. */
export function useHoldGesture(onHold: () => void, isOn: boolean) {
  const latest = useRef(onHold)
  useEffect(() => {
    latest.current = onHold
  }, [onHold])
  const gesture = useMemo(() => new HoldGesture(() => latest.current()), [])
  useEffect(() => () => gesture.end(), [gesture])
  return { handlers: isOn ? gesture.handlers : {}, takeClick: () => (isOn ? gesture.takeClick() : 'click') }
}

class HoldGesture {
  #start?: { readonly x: number; readonly y: number }
  #isTouched = false
  #isHeld = false
  #heldAt = Number.NEGATIVE_INFINITY
  #tappedAt = Number.NEGATIVE_INFINITY
  #timer?: ReturnType<typeof setTimeout>

  constructor(private readonly onHold: () => void) {}

  readonly handlers = {
    onTouchStart: (event: TouchEvent) => {
      // The block around may be dragged or opened by a touch.
      event.stopPropagation()
      const touch = event.touches[0]
      this.#start = touch && { x: touch.clientX, y: touch.clientY }
      this.#isTouched = true
      this.#isHeld = false
      clearTimeout(this.#timer)
      this.#timer = setTimeout(() => {
        this.#isHeld = true
        this.onHold()
      }, HOLD_MS)
    },
    onTouchMove: ({ touches }: TouchEvent) => {
      const touch = touches[0]
      if (!this.#start || !touch) return
      const moved = Math.max(Math.abs(touch.clientX - this.#start.x), Math.abs(touch.clientY - this.#start.y))
      if (moved <= MOVE_PX) return
      clearTimeout(this.#timer)
      this.#start = undefined
    },
    onTouchEnd: (event: TouchEvent) => {
      clearTimeout(this.#timer)
      this.#isTouched = false
      if (this.#isHeld) {
        this.#isHeld = false
        this.#heldAt = performance.now()
        if (event.cancelable) event.preventDefault()
      } else if (this.#start) this.#tappedAt = performance.now()
    },
    onTouchCancel: () => this.end(),
    onContextMenu: (event: MouseEvent) => {
      if (!this.#isTouched && !this.#isHeld && performance.now() - this.#heldAt > CLICK_WITHIN_MS) return
      event.preventDefault()
      event.stopPropagation()
    },
  }

  takeClick(): ClickKind {
    const now = performance.now()
    const [wasHeld, wasTapped] = [this.#heldAt, this.#tappedAt].map((at) => now - at <= CLICK_WITHIN_MS)
    if (wasHeld) this.#heldAt = Number.NEGATIVE_INFINITY
    else if (wasTapped) this.#tappedAt = Number.NEGATIVE_INFINITY
    return wasHeld ? 'held' : wasTapped ? 'tap' : 'click'
  }

  end(): void {
    clearTimeout(this.#timer)
    this.#start = undefined
    this.#isTouched = false
    this.#isHeld = false
  }
}
