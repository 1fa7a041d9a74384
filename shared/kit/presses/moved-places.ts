import { globalSlot } from '../global-slot'
import { whenDrawn } from '../when-drawn'
import { FRAME_FOCUS_EVENT } from './frame-focus-event'
import { hasUnseenSizes, watchImageSize, withSeenSizes } from './image-sizes'
import { pressedAt } from './pressed-at'
import { keepTabOrder } from './tab-order'
import { SEEN_AFTER_MS } from './times'

/** Marks what is laid out over other things before it is shown, and what only stands in for another one. */
export const UNSEEN_ATTR = 'data-unseen'

/** Goes out from what stands where a press came too late, which has done nothing. */
export const OUTDATED_PLACE_EVENT = 'orvek-outdated-place'

/** Each is one thing to press, whatever changes in it. */
const THINGS = 'a, button, input, label, select, summary, textarea, li, tr, [role=option], [role=row], [role^=menuitem]'

/** Wherever such a link stands, it leads to the same page. */
const LEADS_ELSEWHERE = 'a[href]:not([href=""], [href^="#"])'

/** Menus take what a press ends on. */
const TAKEN_BY_RELEASE = '[role=option], [role^=menuitem]'

/** What a press turns to the contrary, or to the next step. */
const DOES = 'button, input'
const ON = ':checked, [aria-checked=true], [aria-pressed=true]'

/** Whether the box is ticked or the switch is on, and what the button says. It may count, or tell the time. */
const stateOf = (element: Element) => `${element.matches(ON)} ${element.textContent.replaceAll(/\p{Nd}+/gu, '')}`

interface Picture {
  /** Whoever makes the window wider or narrower knows that all moves. The strip's own width follows what stands in it. */
  readonly windowWidth: number | undefined
  /** What could be seen, from the outside in. */
  readonly places: ReadonlyMap<Element, DOMRect>
  /** Of the buttons and boxes among them, as a press now would mean them. */
  readonly states: ReadonlyMap<Element, string>
  /** Only what stands in it may move. It lies over the page. */
  readonly layer: Element | undefined
  /** When the person saw what has changed since. */
  replacedAt: number
}

interface Watch {
  /** The page as it was before each of the latest changes. */
  pictures: readonly Picture[]
  /** From its beginning to its click, a press is meant for one thing. */
  isRefusing: boolean
  /** What the last press went down on. */
  pressed?: Element
  readonly noteTabOrder: () => void
}

const watches = () => globalSlot('quendal.kit.moved-places', () => new WeakMap<Document, Watch>())

function placesIn({ body, documentElement }: Document, layer: Element | undefined): Map<Element, DOMRect> {
  const { clientWidth, clientHeight } = documentElement
  const places = new Map<Element, DOMRect>()
  const note = (element: Element) => {
    if (element.hasAttribute(UNSEEN_ATTR)) return
    const box = element.getBoundingClientRect()
    const isOutside = box.bottom < 0 || box.right < 0 || box.top > clientHeight || box.left > clientWidth
    if (isOutside && box.width > 0) return
    places.set(element, box)
    if (element.localName === 'svg') {
      // A drawing may have thousands of parts. React, too, sets `onclick` on those that can be pressed.
      for (const part of element.querySelectorAll<SVGElement>('*')) {
        if (part.onclick) places.set(part, part.getBoundingClientRect())
      }
    } else if (element.localName !== 'button') {
      // The `children` of a form that asks for their number are that field.
      for (let child = element.firstElementChild; child; child = child.nextElementSibling) note(child)
    }
  }
  for (const element of layer?.children ?? [body]) note(element)
  return places
}

/** Whether somebody else has ticked the box, or done what the button said: the press would take that back. */
function hasBeenDone({ states }: Picture, pressed: Element): boolean {
  const button = (pressed instanceof HTMLLabelElement && pressed.control) || pressed
  const before = states.get(button)
  return before !== undefined && before !== stateOf(button)
}

/** Whether what is pressed took the place of something else, which has moved away or gone. Unknown where neither was there. */
function hasReplaced(
  { places, layer }: Picture,
  pressed: Element,
  { clientX: x, clientY: y }: MouseEvent,
): boolean | undefined {
  const isThere = (box: DOMRect | undefined) =>
    box !== undefined && box.left <= x && x < box.right && box.top <= y && y < box.bottom
  if (isThere(places.get(pressed))) return false
  // Whatever it has come over stays where it was.
  if (layer?.contains(pressed)) return true
  const isNew = !places.has(pressed)
  let drawn = pressed
  while (drawn.parentElement && !places.has(drawn.parentElement)) drawn = drawn.parentElement
  // In a page that is new as a whole, nothing has taken the place of others.
  if (isNew && drawn.parentElement?.localName === 'body') return undefined
  // Some pages make everything anew whenever something has changed.
  const isSame = (gone: Element) => isNew && gone.getRootNode().isEqualNode(drawn)
  // What opens over the page, as a menu or a notice does, leaves everything where it was.
  const hasLeft = (element: Element) =>
    element.isConnected
      ? !isThere(element.getBoundingClientRect())
      : element.closest(THINGS) !== null && !isSame(element)
  const others = [...places].filter(([element, box]) => isThere(box) && !element.contains(pressed))
  if (others.some(([element]) => element.matches(LEADS_ELSEWHERE) && element.isEqualNode(pressed))) return undefined
  return others.some(([element]) => hasLeft(element)) || undefined
}

const thingOf = ({ target }: MouseEvent) => (target as Element).closest(THINGS) ?? (target as Element)

function watchPresses(page: Document): Watch {
  const watch: Watch = { pictures: [], isRefusing: false, noteTabOrder: keepTabOrder(page) }
  /** What has last scrolled by itself around a frame that has the keyboard, and when. */
  let scrolledAround: { readonly element: Node; readonly at: number } | undefined
  const isForOther = (event: MouseEvent, pressed = thingOf(event), at = pressedAt(event)) => {
    // A busy page hears of a press before it has drawn what has come meanwhile, but finds what is pressed by that.
    if (hasUnseenSizes()) placesMayMove(page)
    const windowWidth = page.defaultView?.outerWidth
    if (scrolledAround?.element.contains(pressed) && at - scrolledAround.at < SEEN_AFTER_MS) return true
    // The person means what stood there first, also if it has been away in the meantime.
    for (const picture of watch.pictures) {
      if (at - picture.replacedAt >= SEEN_AFTER_MS || picture.windowWidth !== windowWidth) continue
      const answer = hasBeenDone(picture, pressed) || hasReplaced(picture, pressed, event)
      if (answer !== undefined) return answer
    }
    return false
  }
  /** Whoever scrolls, types or presses something knows what moves by that. */
  const forget = () => {
    watch.pictures = []
    scrolledAround = undefined
  }
  /** What is under the wheel goes on for a while after that has stopped. */
  let scrolling = { at: Number.NEGATIVE_INFINITY, under: [] as readonly EventTarget[] }
  const scroll = (event: Event) => {
    const now = performance.now()
    if (event.type === 'wheel') scrolling = { at: now, under: event.composedPath() }
    else if (now - scrolling.at < SEEN_AFTER_MS && event.target && scrolling.under.includes(event.target)) {
      scrolling.at = now
    } else {
      // Such a frame can give it to another field of its own unheard, and so scroll this page.
      const { activeElement } = page
      const element = event.target as Node
      if (activeElement instanceof HTMLIFrameElement && element.contains(activeElement))
        scrolledAround = { element, at: now }
      return
    }
    forget()
  }
  const hear = (event: MouseEvent) => {
    const { type, detail, target } = event
    // The click of a key, or of a screen reader, has no count. It goes where the keyboard is.
    if (detail === 0 && !type.startsWith('pointer')) return
    if (type === 'pointerdown') watch.isRefusing = false
    // A release also ends what has begun elsewhere, such as a drag.
    if (!type.endsWith('up')) watch.isRefusing ||= isForOther(event)
    if (watch.isRefusing) {
      event.preventDefault()
      event.stopPropagation()
      if (type === 'pointerdown') {
        target?.dispatchEvent(new Event(OUTDATED_PLACE_EVENT, { bubbles: true }))
        // As the press would have done. From then on the page hears when a frame takes it.
        if (page.activeElement instanceof HTMLIFrameElement) page.defaultView?.focus()
      }
    } else if (type === 'pointerdown') {
      forget()
      watch.pressed = thingOf(event)
    } else if (type === 'click' && watch.pressed === thingOf(event)) {
      // Nothing came in its place while the button was held. What goes now goes by this press, as in a list that is ticked off.
      forget()
    } else if (type === 'pointerup' && thingOf(event).matches(TAKEN_BY_RELEASE) && isForOther(event)) {
      event.preventDefault()
    }
    if (type === 'click') watch.isRefusing = false
  }
  const hearDrag = (event: DragEvent) => {
    // The engine takes along what lies by now where the press was, however long ago that began.
    const at = event.type === 'dragstart' ? Number.NEGATIVE_INFINITY : pressedAt(event)
    if (!isForOther(event, event.target as Element, at)) return
    event.preventDefault()
    event.stopPropagation()
  }
  for (const type of ['pointerdown', 'mousedown', 'pointerup', 'mouseup', 'click', 'dblclick'] as const) {
    page.addEventListener(type, hear, true)
  }
  for (const type of ['dragstart', 'drop'] as const) page.addEventListener(type, hearDrag, true)
  page.addEventListener('keydown', forget, true)
  for (const type of ['wheel', 'scroll']) page.addEventListener(type, scroll, { capture: true, passive: true })
  return watch
}

function watchOf(page: Document): Watch {
  const watch = watches().get(page) ?? watchPresses(page)
  watches().set(page, watch)
  return watch
}

/** Until when, by its timer. */
const heldFrames = new WeakMap<Element, ReturnType<typeof setTimeout>>()

/** Frames that have moved get no presses until the person has seen it. Of those, this page would hear nothing. */
function holdMovedFrames({ places }: Picture): void {
  for (const [frame, before] of places) {
    if (!(frame instanceof HTMLIFrameElement)) continue
    const { left, top } = frame.getBoundingClientRect()
    if (left === before.left && top === before.top) continue
    clearTimeout(heldFrames.get(frame))
    frame.style.pointerEvents = 'none'
    heldFrames.set(
      frame,
      setTimeout(() => frame.style.removeProperty('pointer-events'), SEEN_AFTER_MS),
    )
  }
}

/**
 * To be called before the page draws what has come by itself, such as a row that somebody else has added. A press that
 * is meant for what stands there now does nothing to what takes its place: others may add, and take back, over and over.
 * What comes and goes over the page, as notices do, names the layer in which it stands.
 */
export function placesMayMove(page: Document | undefined = globalThis.document, layer?: Element): void {
  if (!page) return
  const watch = watchOf(page)
  // Several changes may come with one picture.
  const isPending = (picture: Picture) => picture.replacedAt === Number.POSITIVE_INFINITY && picture.layer === layer
  if (watch.pictures.some(isPending)) return
  watch.noteTabOrder()
  const now = performance.now()
  const windowWidth = page.defaultView?.outerWidth
  const places = withSeenSizes(() => placesIn(page, layer))
  const states = new Map([...places.keys()].flatMap((one) => (one.matches(DOES) ? [[one, stateOf(one)]] : [])))
  const picture: Picture = { windowWidth, places, states, layer, replacedAt: Number.POSITIVE_INFINITY }
  watch.pictures = [...watch.pictures.filter(({ replacedAt }) => now - replacedAt < SEEN_AFTER_MS), picture]
  whenDrawn((seenAt) => {
    picture.replacedAt = seenAt
    // Unless the person has pressed something since, which may have moved them.
    if (watch.pictures.includes(picture)) holdMovedFrames(picture)
  })
}

/** The `ref` of an image that moves what stands around it when it gets its size. */
export function mayMovePlaces(image: HTMLImageElement): () => void {
  watchOf(image.ownerDocument)
  return watchImageSize(image, () => placesMayMove())
}

// Once somebody has used a framed page, it can put the keyboard into its fields at any moment, and so scroll this page.
if (typeof document !== 'undefined') document.addEventListener(FRAME_FOCUS_EVENT, () => placesMayMove())
