import { LINKS } from '@quendal/kit/presses/links'
import { SEEN_AFTER_MS } from '@quendal/kit/presses/times'

/** The attribute of the elements that stored code fills with markup. */
export const MARKUP_BOX = 'data-orvek-markup'
/** Its value where the code only shows the markup, by React, and doesn't go on to work with it. */
export const SHOWN_TEXT = 'text'
/** Its value where the code has written a row that would lie over the app, among markup of its own. */
export const WITH_ROW = 'row'

const BOX = `[${MARKUP_BOX}]`
const TEXT = `[${MARKUP_BOX}=${SHOWN_TEXT}]`

/** By these a word can be seen where no press finds it. */
export const UNFELT = ['pointer-events', 'text-shadow', 'filter', 'border-image', '-webkit-box-reflect', 'overflow']

const WITH_TEXT = `:is(${TEXT}, [${MARKUP_BOX}=${WITH_ROW}])`
const inAll = (selector: string) => ['', '::before', '::after'].map((part) => `${WITH_TEXT} ${selector}${part}`)

/**
 * Whoever presses "Read more" means a row's words, also where these lie over the app's "Refund". So they let no press through. Only
 * the names on a map leave it to their place, as they can't leave the drawing. In an early layer, what is important counts more than
 * in later ones, where the classes are.
 */
const FELT = `@layer base {
  ${inAll(':not(svg *)')} { pointer-events: inherit !important }
  ${inAll('*')} {
    text-shadow: none !important; filter: none !important; border-image: none !important; -webkit-box-reflect: none !important
  }
  ${WITH_TEXT} svg { overflow: hidden !important }
}`

const PRESSES = ['auxclick', 'click', 'contextmenu', 'dblclick', 'mousedown', 'mouseup', 'pointerdown', 'pointerup']

const PICTURES = ['canvas', 'img', 'picture', 'svg', 'video']

/** Whether the element around holds nothing else that a press there could mean, as where the markup is the pins on a map. */
const isAlone = (box: Element, around: Element) =>
  around.childNodes.values().every((one) => one === box || PICTURES.includes(one.nodeName.toLowerCase()))

/** Some elements have no place of their own. */
function placeOf(element: Element): DOMRect {
  const hasNone = getComputedStyle(element).display === 'contents'
  return hasNone && element.parentElement ? placeOf(element.parentElement) : element.getBoundingClientRect()
}

function isOn(box: Element, { clientX: x, clientY: y }: MouseEvent, room = 0): boolean {
  const around = box.parentElement
  return [box, ...(around && isAlone(box, around) ? [around] : [])].some((element) => {
    const { left, right, top, bottom } = placeOf(element)
    return x >= left - room && x <= right + room && y >= top - room && y <= bottom + room
  })
}

/** A part of the markup whose edge is below zero takes the box along, over what stands around it. */
function isTakenAlong(box: Element, press: MouseEvent): boolean {
  const there = document.elementsFromPoint(press.clientX, press.clientY)
  if (!(box instanceof HTMLElement) || there.every((one) => one.contains(box) || box.contains(one))) return false
  const { contain } = box.style
  box.style.contain = 'layout'
  const isElsewhere = !isOn(box, press)
  box.style.contain = contain
  if (box.style.length === 0) box.removeAttribute('style')
  return isElsewhere
}

const ACTS = `:is(${LINKS}):not([href="#"]), button, input, label, summary, [draggable=true]`

/** Whether the press does something by itself that is for more than the box. */
function leadsOut(pressed: Element, box: Element): boolean {
  const acting = pressed.closest(ACTS)
  if (box.closest(ACTS) || acting?.matches(LINKS)) return true
  const isSent = acting instanceof HTMLButtonElement || acting instanceof HTMLInputElement
  return isSent && acting.form !== null && !box.contains(acting.form)
}

const NAMING = `${LINKS}, label`

/** The name can stand in the page more than once. Whoever wrote it meant the nearest, and the engine takes the first. */
function isNearest(named: Element, naming: Element): boolean {
  const sameName = `[id="${CSS.escape(named.id)}"]`
  let around = naming.parentElement
  while (around && !around.querySelector(sameName)) around = around.parentElement
  return around?.querySelector(sameName) === named
}

const withoutPlace = (address: string) => address.split('#', 1)[0]

/** The element in this page to which the engine leads from a link, however its address is written. */
function placeInPage(link: Element): Element | null {
  const written = link.getAttribute('href') ?? link.getAttributeNS('http://www.w3.org/1999/xlink', 'href') ?? ''
  const address = URL.parse(written, document.baseURI)
  if (!address || withoutPlace(address.href) !== withoutPlace(location.href)) return null
  const name = address.hash.slice(1).replace(/:~:.*/, '')
  const decoded = new URLSearchParams(`name=${name.replaceAll(/[&+]/g, encodeURIComponent)}`).get('name') ?? ''
  return document.getElementById(name) ?? document.getElementById(decoded)
}

const takesKeyboard = (element: Element) =>
  (element instanceof HTMLElement && (element.tabIndex >= 0 || element.isContentEditable)) ||
  element.hasAttribute('tabindex')

const FIELDS = 'button, input, select, textarea'

/**
 * Whether the press is for an element that is not meant, as where a row repeats the name of a button of the app. A link gives that the
 * keyboard, and the space bar would press it.
 */
function isForOther(pressed: Element): boolean {
  const field = pressed.closest(FIELDS)
  for (let naming = pressed.closest(NAMING); naming; naming = naming.parentElement?.closest(NAMING) ?? null) {
    const isLabel = naming.localName === 'label'
    // A press on a field within its label is for that field alone.
    if (isLabel && naming.contains(field)) continue
    const named = isLabel ? document.getElementById(naming.getAttribute('for') ?? '') : placeInPage(naming)
    const box = naming.parentElement?.closest(BOX)
    const isMeant = named && isNearest(named, naming) && (!box || box.contains(named))
    if (named && !isMeant && (isLabel || takesKeyboard(named))) return true
  }
  return false
}

/** An icon is a little higher than its line. */
const ROOM_PX = 8

/** Where the pointer was last over words that lie elsewhere. They can go as it comes, and leave the press to what was below. */
let laidElsewhere: PointerEvent | undefined

/** Whoever has gone on to another place means what stands there. */
const hasJustGone = ({ clientX, clientY, timeStamp }: MouseEvent) =>
  laidElsewhere !== undefined &&
  timeStamp - laidElsewhere.timeStamp < SEEN_AFTER_MS &&
  Math.hypot(clientX - laidElsewhere.clientX, clientY - laidElsewhere.clientY) < ROOM_PX

function noteLaidElsewhere(event: PointerEvent): void {
  const box = event.target instanceof Element && event.target.closest(TEXT)
  if (box && !isOn(box, event, ROOM_PX)) laidElsewhere = event
}

/**
 * Markup is often a row's text, which any colleague may write. A word of it that lies over the whole page would take every
 * press there, for the row or the button that it stands in. So nothing around the markup hears of such a press. What the code has
 * put into it does, as in a dialog, or in the days that a date field shows below itself.
 */
function keepWithinBox(event: Event): void {
  const [first] = event.composedPath()
  if (event.type === 'click' && first instanceof Element && isForOther(first)) event.preventDefault()
  const pressed = event.target instanceof Element ? event.target : null
  // The click of a key has no place, and no count.
  if (!pressed || !(event instanceof MouseEvent) || (event.type === 'click' && event.detail === 0)) return
  if (!pressed.closest(BOX) && hasJustGone(event)) {
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  // A word of a row can call itself such a box.
  for (let box = pressed.closest(BOX); box; box = box.parentElement?.closest(BOX) ?? null) {
    if (isOn(box, event) && !isTakenAlong(box, event)) continue
    if (leadsOut(pressed, box)) event.preventDefault()
    const stop = (late: Event) => late === event && late.stopPropagation()
    box.addEventListener(event.type, stop, { once: true })
    return
  }
}

/** A form can be stored as markup itself, as a survey is. Then the code has no fields beside it. */
const hasOwnFields = (form: HTMLFormElement) =>
  Array.from(form.elements).some((field) => field.hasAttribute('name') && !field.closest(TEXT))

/**
 * A button of a row's text that stands in the app's form would send that, and the row's fields would be saved with its own, such as a
 * hidden one in the place of what somebody has typed.
 */
function keepOutOfForms(): void {
  const fields = document.querySelectorAll<HTMLInputElement>(`form ${TEXT} :is(button, input, select, textarea)`)
  // To ask for each of some thousand boxes in a list would take a second at every press.
  const known = new Map<HTMLFormElement, boolean>()
  for (const field of fields) {
    const around = field.closest(TEXT)?.parentElement?.closest('form')
    if (!around || field.form !== around) continue
    const hasOwn = known.get(around) ?? hasOwnFields(around)
    known.set(around, hasOwn)
    // No form has this name.
    if (/^(?:image|reset|submit)$/.test(field.type) || hasOwn) field.setAttribute('form', '')
  }
}

/** Of two lists with one name, a field offers the first: those of a mail would stand as the contacts to whom the app writes. */
function keepOwnChoices({ target }: Event): void {
  if (!(target instanceof HTMLInputElement) || target.closest(TEXT)) return
  while (target.list?.closest(TEXT)) target.list.removeAttribute('id')
}

/**
 * A row's text can begin a form, and a field that it doesn't end: whoever pressed a button there would send the rows behind it to
 * another site. So a form in markup sends nothing that the code doesn't send itself. Dialogs are closed by such forms, but only those
 * that stand in markup too: a row's button would else answer the app's question whether to delete that row.
 */
function keepFormsHere(event: Event): void {
  // The engine tells nothing around a form of another one within it.
  const isEarly = event.eventPhase === Event.CAPTURING_PHASE
  const sending = `${BOX} form${isEarly ? ':is(form form)' : ''}:not(${BOX} dialog [method="dialog" i])`
  const forms: Iterable<unknown> = document.querySelectorAll(sending)
  if ([...forms].includes(event.target)) event.preventDefault()
}

export function keepPressesWithinMarkup(): void {
  if (typeof window === 'undefined') return
  const felt = new CSSStyleSheet()
  felt.replaceSync(FELT)
  document.adoptedStyleSheets.push(felt)
  for (const isEarly of [true, false]) window.addEventListener('submit', keepFormsHere, isEarly)
  // Before somebody can send the form, or the code reads it.
  for (const use of ['change', 'click', 'focusin', 'submit']) window.addEventListener(use, keepOutOfForms, true)
  for (const use of ['focusin', 'input']) window.addEventListener(use, keepOwnChoices, true)
  for (const move of ['pointermove', 'pointerdown'] as const) window.addEventListener(move, noteLaidElsewhere, true)
  for (const press of PRESSES) window.addEventListener(press, keepWithinBox, true)
}
