// A finger for page tests: the driver has none, so this sends the touch events that the engine would.
import { onTestFinished } from 'vitest'
import type { Locator } from 'vitest/browser'

const elementOf = (target: Locator | Element) => (target instanceof Element ? target : target.element())

interface Finger {
  /** Answers whether the engine may scroll with it. */
  moveTo(clientX: number, clientY: number): boolean
  moveBy(dx: number, dy: number): boolean
  lift(): void
  cancel(): void
}

let identifier = 1
/** All that are on the screen. */
const touches = new Map<number, object>()

/** Puts a finger down, by default on the middle of the target. */
export function touchDown(target: Locator | Element, at?: { clientX: number; clientY: number }): Finger {
  const element = elementOf(target)
  const { left, top, width, height } = element.getBoundingClientRect()
  let { clientX, clientY } = at ?? { clientX: left + width / 2, clientY: top + height / 2 }
  const id = identifier++

  const send = (type: string) => {
    const touch = { identifier: id, target: element, clientX, clientY, screenX: clientX, screenY: clientY }
    const event = new UIEvent(type, { bubbles: true, cancelable: true, composed: true, view: window })
    if (type === 'touchstart' || type === 'touchmove') touches.set(id, touch)
    else touches.delete(id)
    // The engine lets no page make a touch of its own.
    return element.dispatchEvent(Object.assign(event, { touches: [...touches.values()], changedTouches: [touch] }))
  }
  const end = (type: string) => {
    if (touches.has(id)) send(type)
  }
  const moveTo = (x: number, y: number) => {
    clientX = x
    clientY = y
    return send('touchmove')
  }

  send('touchstart')
  onTestFinished(() => end('touchcancel'))
  return {
    moveTo,
    moveBy: (dx, dy) => moveTo(clientX + dx, clientY + dy),
    lift: () => end('touchend'),
    cancel: () => end('touchcancel'),
  }
}
