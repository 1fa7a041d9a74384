// WebKitGTK makes no pointer events of a finger: pages get touch events, a drag scrolls whatever `touch-action` says,
// and a tap sends a mouse's events once the finger is up. All that is dragged here listens to pointer events, so this
// module sends the missing ones, and keeps the page still where `touch-action` asks for it. In an engine that sends
// its own it does nothing.
import { globalSlot } from '@quendal/kit/global-slot'

interface Finger {
  readonly pointerId: number
  readonly isPrimary: boolean
  readonly pressed: Element
  /** What gets the pointer's events: the pressed element, until another one captures the pointer. */
  captor: Element
  readonly startX: number
  readonly startY: number
  /** Whether the page keeps the drag for itself. Unknown until the finger has moved a little. */
  holds?: boolean
  /** The last move that was left to the page and the engine. */
  offered?: TouchEvent
  /** Where everything stood that the engine may scroll before it hears that the page holds the drag. */
  readonly scrolled: readonly { readonly element: Element; readonly left: number; readonly top: number }[]
  readonly listening: AbortController
}

/** Higher than any id that an engine gives. */
const FIRST_POINTER_ID = 1_000_000
/** Below the engine's own 8 px, since it must hear "no" before it scrolls. */
const DIRECTION_KNOWN_PX = 3
const SCROLL_LEAK_MS = 200
/** How long after its finger a tap's mouse events may come. */
const REPLAY_MS = 700
const REPLAYED = ['over', 'enter', 'move', 'down', 'up', 'out', 'leave'].map((kind) => `pointer${kind}`)

const page = globalSlot('quendal.design-system.finger-pointers', () => ({
  started: false,
  nextPointerId: FIRST_POINTER_ID,
  fingers: new Map<number, Finger>(),
  sent: new WeakSet<Event>(),
  /** The last finger that was lifted, and whether the page had refused its press. */
  lifted: undefined as undefined | { readonly x: number; readonly y: number; readonly at: number },
  pressRefused: false,
}))

const fingerOf = (pointerId: number) => [...page.fingers.values()].find((finger) => finger.pointerId === pointerId)

/** Whether an event comes from a finger, also where the engine passes it off as a mouse's. */
export function isFingerEvent(event: MouseEvent): boolean {
  if ((event as Partial<PointerEvent>).pointerType === 'touch') return true
  if (!page.started || page.sent.has(event)) return false
  if (page.fingers.size > 0) return true
  const { lifted } = page
  return (
    lifted !== undefined &&
    Math.abs(event.timeStamp - lifted.at) < REPLAY_MS &&
    Math.hypot(event.clientX - lifted.x, event.clientY - lifted.y) < 2
  )
}

function send(type: string, finger: Finger, touch: Touch, modifiers: TouchEvent): boolean {
  const down = type === 'pointerdown' || type === 'pointermove'
  const target = finger.captor.isConnected ? finger.captor : document.documentElement
  const event = new PointerEvent(type, {
    bubbles: true,
    cancelable: type !== 'pointercancel',
    composed: true,
    view: window,
    pointerId: finger.pointerId,
    pointerType: 'touch',
    isPrimary: finger.isPrimary,
    clientX: touch.clientX,
    clientY: touch.clientY,
    screenX: touch.screenX,
    screenY: touch.screenY,
    button: type === 'pointerdown' || type === 'pointerup' ? 0 : -1,
    buttons: down ? 1 : 0,
    pressure: down ? 0.5 : 0,
    ctrlKey: modifiers.ctrlKey,
    shiftKey: modifiers.shiftKey,
    altKey: modifiers.altKey,
    metaKey: modifiers.metaKey,
  })
  // When the finger was there, which is earlier than now on a busy page: the speed of a drag is read from it.
  Object.defineProperty(event, 'timeStamp', { value: modifiers.timeStamp })
  page.sent.add(event)
  return target.dispatchEvent(event)
}

/** Whether `touch-action` lets two fingers zoom the page, for one of them on this place. */
function mayZoom(pressed: EventTarget): boolean {
  for (let element = pressed instanceof Element ? pressed : null; element; element = element.parentElement) {
    const { touchAction } = getComputedStyle(element)
    if (touchAction && !/auto|manipulation|pinch-zoom/.test(touchAction)) return false
  }
  return true
}

/** Whether `touch-action` lets the engine scroll along the axis, for a finger on this element. */
function mayScroll(pressed: Element, axis: 'x' | 'y'): boolean {
  // Whoever has zoomed in to read a card moves on by one finger, and means no answer.
  if ((window.visualViewport?.scale ?? 1) > 1 && mayZoom(pressed)) return true
  for (let element: Element | null = pressed; element; element = element.parentElement) {
    const { touchAction, overflowX, overflowY } = getComputedStyle(element)
    const allowed = axis === 'x' ? /auto|manipulation|pan-(x|left|right)/ : /auto|manipulation|pan-(y|up|down)/
    if (touchAction && !allowed.test(touchAction)) return false
    const [overflow, room] =
      axis === 'x'
        ? [overflowX, element.scrollWidth - element.clientWidth]
        : [overflowY, element.scrollHeight - element.clientHeight]
    // What lies outside the element that scrolls has no say.
    if (room > 0 && /auto|scroll/.test(overflow)) return true
  }
  return true
}

function scrollPositions(pressed: Element): Finger['scrolled'] {
  const positions = []
  for (let element: Element | null = pressed; element; element = element.parentElement) {
    positions.push({ element, left: element.scrollLeft, top: element.scrollTop })
  }
  return positions
}

function keepStill({ scrolled, listening }: Finger): void {
  const putBack = () => {
    for (const { element, left, top } of scrolled) {
      if (element.scrollLeft !== left) element.scrollLeft = left
      if (element.scrollTop !== top) element.scrollTop = top
    }
  }
  window.addEventListener('scroll', putBack, { capture: true, signal: listening.signal })
  setTimeout(() => window.removeEventListener('scroll', putBack, true), SCROLL_LEAK_MS)
}

function move(finger: Finger, touch: Touch, event: TouchEvent): void {
  const [dx, dy] = [touch.clientX - finger.startX, touch.clientY - finger.startY]
  if (finger.holds === undefined && Math.hypot(dx, dy) >= DIRECTION_KNOWN_PX) {
    finger.holds = !mayScroll(finger.pressed, Math.abs(dx) > Math.abs(dy) ? 'x' : 'y')
    if (finger.holds) keepStill(finger)
  }
  // Nobody kept the last move, so the engine scrolls with it: the finger is no pointer any more.
  if (!finger.holds && finger.offered && !finger.offered.defaultPrevented) {
    lift(finger, touch, event, 'pointercancel')
    return
  }
  if (finger.holds) event.preventDefault()
  else if (finger.holds === false) finger.offered = event
  send('pointermove', finger, touch, event)
}

function lift(finger: Finger, touch: Touch, event: TouchEvent, type: 'pointerup' | 'pointercancel'): void {
  finger.listening.abort()
  send(type, finger, touch, event)
  send('pointerout', finger, touch, event)
  send('lostpointercapture', finger, touch, event)
  page.fingers.delete(touch.identifier)
  page.lifted = { x: touch.clientX, y: touch.clientY, at: event.timeStamp }
}

/** Fingers that zoom the page are no pointers any more: a card that follows one of them would be answered by that. */
function leaveToZoom(event: TouchEvent): void {
  const touches = [...event.touches]
  if (touches.length < 2 || !touches.every(({ target }) => mayZoom(target))) return
  for (const touch of touches) {
    const finger = page.fingers.get(touch.identifier)
    if (finger) lift(finger, touch, event, 'pointercancel')
  }
}

function press(event: TouchEvent): void {
  for (const touch of event.changedTouches) {
    if (!(event.target instanceof Element)) continue
    page.fingers.get(touch.identifier)?.listening.abort()
    page.fingers.delete(touch.identifier)
    const finger: Finger = {
      pointerId: page.nextPointerId++,
      isPrimary: page.fingers.size === 0,
      pressed: event.target,
      captor: event.target,
      startX: touch.clientX,
      startY: touch.clientY,
      scrolled: scrollPositions(event.target),
      listening: new AbortController(),
    }
    page.fingers.set(touch.identifier, finger)
    let heard: Event | undefined
    const follow = (type: string, hear: (at: Touch, during: TouchEvent) => void) => {
      const answer = (during: Event) => {
        if (during === heard) return
        heard = during
        for (const at of (during as TouchEvent).changedTouches) {
          if (at.identifier === touch.identifier) hear(at, during as TouchEvent)
        }
      }
      // What lies around the element may keep touches from it, as diagrams do that zoom by two fingers. And the window hears no
      // more of them should the element leave the page under the finger.
      for (const place of [window, finger.pressed]) {
        place.addEventListener(type, answer, { capture: true, passive: false, signal: finger.listening.signal })
      }
    }
    follow('touchmove', (at, during) => move(finger, at, during))
    follow('touchend', (at, during) => lift(finger, at, during, 'pointerup'))
    follow('touchcancel', (at, during) => lift(finger, at, during, 'pointercancel'))

    send('pointerover', finger, touch, event)
    page.pressRefused = !send('pointerdown', finger, touch, event)
  }
  leaveToZoom(event)
}

/** Keeps from the page what the engine sends in a mouse's name: it has had the finger's own events. */
function dropReplay(event: Event): void {
  if (page.sent.has(event) || !(event instanceof MouseEvent) || !isFingerEvent(event)) return
  event.stopImmediatePropagation()
}

/** A refused press moves no focus and selects no text, as with a mouse, and neither does a drag that the page holds. */
function refuseMouse(event: MouseEvent): void {
  const refused = page.pressRefused || [...page.fingers.values()].some(({ holds }) => holds)
  if (!refused || event.button !== 0 || !isFingerEvent(event)) return
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** The engine's own capture knows only its own pointers, and throws for ours. */
function captureFingers(): void {
  const { setPointerCapture, releasePointerCapture, hasPointerCapture } = Element.prototype
  Object.assign(Element.prototype, {
    setPointerCapture(this: Element, pointerId: number) {
      const finger = fingerOf(pointerId)
      if (finger) finger.captor = this
      else if (pointerId < FIRST_POINTER_ID) setPointerCapture.call(this, pointerId)
    },
    releasePointerCapture(this: Element, pointerId: number) {
      const finger = fingerOf(pointerId)
      if (finger?.captor === this) finger.captor = finger.pressed
      else if (pointerId < FIRST_POINTER_ID) releasePointerCapture.call(this, pointerId)
    },
    hasPointerCapture(this: Element, pointerId: number) {
      return fingerOf(pointerId)?.captor === this || hasPointerCapture.call(this, pointerId)
    },
  })
}

/** Once for each page, before it draws. */
export function sendFingerPointers(): void {
  if (page.started || typeof window === 'undefined') return
  page.started = true
  const listening = new AbortController()
  const options = { capture: true, signal: listening.signal }
  window.addEventListener('touchstart', press, { ...options, passive: true })
  for (const type of REPLAYED) window.addEventListener(type, dropReplay, options)
  for (const type of ['mousedown', 'mousemove', 'mouseup'] as const) {
    window.addEventListener(type, refuseMouse, options)
  }
  captureFingers()

  // An engine that sends its own tells a finger's press before its touch.
  const stopWhereSent = (event: PointerEvent) => {
    if (event.pointerType !== 'touch' || page.sent.has(event) || !event.isTrusted) return
    listening.abort()
    page.started = false
  }
  window.addEventListener('pointerdown', stopWhereSent, options)
}
