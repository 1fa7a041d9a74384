import type { WorldCalls } from '../wire/in-page'
import { asNoPress } from './as-no-press'
import { isPageRenewedSoon } from './headings-for-screen-readers'
import { renew, type Styled } from './renew-for-screen-readers'

/** A chart or a link in a drawing has the keyboard as well as a button has it. */
type Focusable = Styled & HTMLOrSVGElement

const isFocusable = (target: unknown): target is Focusable => target instanceof Element && 'focus' in target

/** What has a caret of its own, or does something else with the arrows. */
const FIELDS = `textarea, select, [contenteditable],
  input:not([type="checkbox"], [type="button"], [type="submit"], [type="reset"], [type="file"])`

const isField = (element: Element) => element.matches(FIELDS)

/** The keyboard comes to each of their parts anew, and would be back in the first one if the whole field got it. */
const IN_PARTS = 'input:is([type="date"], [type="time"], [type="datetime-local"], [type="month"], [type="week"])'

/** While anything waits for its new style, the engine puts off what it tells of the keyboard, often for good. */
const settleStyles = () => void document.documentElement.getBoundingClientRect()

let isUnheard = false

/** Moves keyboard and caret without the page hearing of it: for it, nothing has moved. */
function unheard(move: () => void): void {
  isUnheard = true
  try {
    move()
  } finally {
    isUnheard = false
  }
  settleStyles()
}

/** Those that show something. */
function textsIn(element: Element): Text[] {
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
  const found: Text[] = []
  while (texts.nextNode()) if (texts.currentNode.textContent?.trim()) found.push(texts.currentNode as Text)
  return found
}

/** In its first text, where one will do. Else the caret stands before the element. */
function caretPlaceIn(element: Element, willDo: (around: Element) => boolean = () => true): readonly [Node, number] {
  const text = textsIn(element).find(({ parentElement }) => parentElement && willDo(parentElement))
  if (text) return [text, 0]
  const around = element.parentNode ?? element
  return [around, [...around.childNodes].indexOf(element)]
}

const BUTTONS = 'button, summary, [role="button"]'

/** The engine gives the keyboard to a link that the caret comes to, and tells readers of no caret in a button. */
const isOutsideControls = (element: Element) => element.closest(`a, ${BUTTONS}, script, style`) === null

/** The last text before the element that readers hear of the caret in, or else the first one of the page. */
function caretPlaceBefore(element: Element): readonly [Node, number] {
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
  texts.currentNode = element
  while (texts.previousNode()) {
    const { textContent, parentElement } = texts.currentNode
    if (textContent?.trim() && parentElement?.checkVisibility() && isOutsideControls(parentElement)) {
      return [texts.currentNode, 0]
    }
  }
  return caretPlaceIn(document.body, (around) => isOutsideControls(around) && !element.contains(around))
}

/** Also where it is already, so that readers hear of it. What is selected stays so. */
function putCaret(place: () => readonly [Node, number]): void {
  const selection = getSelection()
  const holder = document.activeElement
  if (!selection || selection.type === 'Range') return
  const [node, offset] = place()
  unheard(() => {
    selection.removeAllRanges()
    selection.collapse(node, offset)
    // The engine takes the keyboard away from what the caret comes to.
    if (isFocusable(holder)) holder.focus({ preventScroll: true })
  })
}

/** The arrows lead on from where the keyboard is. */
function bringCaret(element: Focusable): void {
  if (document.activeElement !== element || isField(element)) return
  if (!element.contains(getSelection()?.anchorNode ?? null)) putCaret(() => caretPlaceIn(element))
}

/**
 * A page without a caret gets one from the engine as the keyboard comes to it: at its start, and whatever should have the
 * keyboard there loses it.
 */
function keepKeyboardForReturn(): void {
  const holder = holderIn(document)
  if (holder && !document.hasFocus() && getSelection()?.type === 'None') putCaret(() => caretPlaceIn(holder))
}

/** By then the page that the person has left has told its last, which readers would take for where she is. */
const OTHERS_ARE_DONE_MS = 150

/** The engine tells of a focus only after the task. */
const FOCUS_IS_TOLD_MS = 50

const START = 'main, h1, h2, h3, [role="heading"]'

const startOf = (page: Document) =>
  [...page.querySelectorAll<HTMLElement>(START)].find(
    (element) => element.textContent.trim() !== '' && element.checkVisibility(),
  )

const holderIn = ({ activeElement, body }: Document) =>
  isFocusable(activeElement) && activeElement !== body ? activeElement : null

/** Gives the keyboard to what cannot have it otherwise, until it is moved on. */
function hold(element: Focusable, movedOn: () => void): void {
  const tabIndex = element.getAttribute('tabindex')
  element.tabIndex = -1
  unheard(() => element.focus({ preventScroll: true, focusVisible: false }))
  setTimeout(() => {
    if (tabIndex === null) element.removeAttribute('tabindex')
    movedOn()
  }, FOCUS_IS_TOLD_MS)
}

/** Before one that shows only a drawing, the caret stands in what is around. */
function nodeAtCaret(): Node | null {
  const { anchorNode = null, anchorOffset = 0 } = getSelection() ?? {}
  return anchorNode?.childNodes[anchorOffset] ?? anchorNode
}

/** Where the caret waits while a reader is told of what has the keyboard. */
let waitsIn: Node | null = null

/** Tab leads on from the caret, which a reader moves to headings, and not from what had the keyboard last. */
function holdCaret({ code }: KeyboardEvent): void {
  const { anchorNode, type } = getSelection() ?? {}
  const around = anchorNode?.parentElement
  if (code !== 'Tab' || !around || type !== 'Caret') return
  const holder = holderIn(document)
  if (!holder || !(isField(holder) || holder.contains(nodeAtCaret()) || anchorNode === waitsIn)) hold(around, () => {})
}

/** Readers walk only through a page in which something has had the keyboard. */
function enterPage(): void {
  const { anchorNode, anchorOffset = 0 } = getSelection() ?? {}
  const start = anchorNode?.parentElement ?? startOf(document)
  if (!start) return
  hold(start, () => {
    // The person may have gone on already.
    if (document.activeElement !== start) return
    unheard(() => start.blur())
    putCaret(() => (anchorNode ? [anchorNode, anchorOffset] : caretPlaceIn(start, isOutsideControls)))
  })
}

/** As if the keyboard had come to something that the reader has never met. */
function sayAnew(holder: Focusable): void {
  renew(holder)
  unheard(() => {
    holder.blur()
    holder.focus({ preventScroll: true })
  })
}

/** Where the caret was in what has the keyboard, before a reader was told of that. */
let caretBefore: readonly [Node, number] | null = null

/**
 * A reader says only what it didn't take for the place of the caret already, and looks for headings from there. The caret
 * comes back with the next arrow key: if it did at once, the reader would say the same again.
 */
function tellPlace(holder: Focusable): void {
  const { anchorNode, anchorOffset = 0 } = getSelection() ?? {}
  if (anchorNode && holder.contains(anchorNode)) caretBefore = [anchorNode, anchorOffset]
  const place = caretPlaceBefore(holder)
  waitsIn = place[0]
  putCaret(() => place)
}

/** Has the reader come to where the keyboard is. Fields bring their caret along. */
function tellWhere(inField: (field: Focusable) => void = () => {}): void {
  const holder = holderIn(document)
  if (!document.hasFocus() || holder instanceof HTMLIFrameElement) return
  if (!holder) enterPage()
  else if (isField(holder)) inField(holder)
  else if (getSelection()?.type === 'Range') sayAnew(holder)
  else tellPlace(holder)
}

/**
 * To a reader for which the page is another one now. In an empty field no caret can be told of, and the reader would look
 * for headings from what is gone. So it is led to the first new one, and back.
 */
export function tellNews(heading: Element): void {
  tellWhere((field) => {
    const text = 'value' in field ? field.value : field.textContent
    if (text === '' && heading.isConnected) putCaret(() => caretPlaceIn(heading))
  })
}

/** A window that comes forward says only its own name. */
export const sayPlace: WorldCalls['sayPlace'] = () =>
  asNoPress(() => setTimeout(tellWhere, OTHERS_ARE_DONE_MS, sayAnew))

/**
 * Nothing tells a reader that a page has come into the window in front, or that what held the caret is gone, as after a
 * form was sent. It would look for headings where it was last.
 */
function keepReaderInPage(page: Document): void {
  let heardIn: Element | null = null
  let isComing = false
  const isLost = () => heardIn?.isConnected !== true

  const note = () => {
    const { anchorNode } = getSelection() ?? {}
    const holder = holderIn(page)
    if (holder && isField(holder)) heardIn = holder
    // Beside a text, as at the top of an empty page, a reader is nowhere.
    else if (anchorNode instanceof Text && isOutsideControls(anchorNode.parentElement ?? page.body)) {
      heardIn = anchorNode.parentElement
    }
  }
  function come(): void {
    if (isPageRenewedSoon()) {
      setTimeout(come, OTHERS_ARE_DONE_MS)
      return
    }
    isComing = false
    const start = startOf(page)
    if (!isLost() || !start || !page.hasFocus()) return
    const { anchorNode } = getSelection() ?? {}
    // Where only a part of the page was drawn anew, the person reads on there.
    const isNear = anchorNode instanceof Element && !anchorNode.contains(start)
    if (isNear && !holderIn(page)) {
      putCaret(() => caretPlaceIn(anchorNode, isOutsideControls))
      return
    }
    if (!holderIn(page)) getSelection()?.removeAllRanges()
    tellWhere()
  }
  function look(): void {
    if (isComing || !isLost()) return
    isComing = true
    setTimeout(come, OTHERS_ARE_DONE_MS)
  }

  page.addEventListener('selectionchange', note)
  new MutationObserver(look).observe(page, { subtree: true, childList: true })
  look()
}

/**
 * The engine forgets what had the keyboard when Tab leads out of the page. Once it comes back other than by Tab, as when the
 * app switcher closes, nothing would have it, and the reader would say nothing.
 */
function returnToWhatWasLeft(page: Document): void {
  let left: Focusable | null = null
  const note = ({ target }: Event) => {
    left = isFocusable(target) && !page.hasFocus() ? target : null
  }
  addEventListener('focusout', (event) => setTimeout(note, 0, event))
  const comeBack = ({ target }: Event) => {
    if (target !== window) return
    if (!holderIn(page)) left?.focus({ preventScroll: true })
    left = null
  }
  addEventListener('focus', comeBack, true)
}

const WALKS = /^(?:Arrow|Home|End|Page)/

const MODIFIERS = /^(?:Shift|Alt|Control|Meta)/

/**
 * A reader passes over the focus of the field in which the caret last moved other than by Tab. Only as it comes back is
 * that field made anew: until then the reader looks for headings from there.
 */
function watchReturns(): void {
  let known: EventTarget | null = null
  let isByTab = false
  const carets = new WeakMap<HTMLTextAreaElement, readonly [number, number]>()

  function comeBack(field: HTMLElement): void {
    if (document.activeElement !== field) return
    const caret = isByTab && field instanceof HTMLTextAreaElement && carets.get(field)
    // For Tab, the engine takes the start of the text for the place of the caret.
    if (caret) field.setSelectionRange(...caret)
    if (field === known) sayAnew(field)
  }

  const note = (event: KeyboardEvent | PointerEvent) => {
    if (event instanceof KeyboardEvent && MODIFIERS.test(event.code)) return
    isByTab = event instanceof KeyboardEvent && event.code === 'Tab'
    if (!isByTab) known = event.target
  }
  addEventListener('keydown', note, true)
  addEventListener('pointerdown', note, true)
  const onLeave = ({ target }: Event) => {
    if (target instanceof HTMLTextAreaElement) carets.set(target, [target.selectionStart, target.selectionEnd])
  }
  addEventListener('focusout', onLeave, true)
  const onCome = ({ target }: Event) => {
    if (!(target instanceof HTMLElement) || !isField(target) || target.matches(IN_PARTS)) return
    setTimeout(comeBack, 0, target)
  }
  addEventListener('focusin', onCome, true)
}

const WALKS_BACK = /^(?:ArrowUp|ArrowLeft|Home|PageUp)$/

/** The arrows lead on from what has the keyboard, and out of a button at once: readers say nothing of the caret in it. */
function walkOn({ key, defaultPrevented }: KeyboardEvent): void {
  const holder = holderIn(document)
  if (defaultPrevented || !WALKS.test(key) || !holder || isField(holder)) return
  const { anchorNode } = getSelection() ?? {}
  if (holder.matches(BUTTONS)) {
    const last = textsIn(holder).at(-1)
    putCaret(() => (last && !WALKS_BACK.test(key) ? [last, last.data.length] : [holder, 0]))
  } else if (!anchorNode || !holder.contains(anchorNode)) {
    const place = caretBefore && holder.contains(caretBefore[0]) ? caretBefore : caretPlaceIn(holder)
    putCaret(() => place)
  }
}

/**
 * The engine gives the keyboard to a link that the caret comes to, but not to a button, and readers would say nothing. The
 * page must not hear of it: some pages act on the focus alone, such as tabs.
 */
function watchWalks(page: Document): void {
  let isWalking = false
  const note = ({ key }: KeyboardEvent) => {
    isWalking = WALKS.test(key)
  }
  const follow = () => {
    const at = nodeAtCaret()
    const around = at instanceof Element ? at : at?.parentElement
    const button = isWalking ? around?.closest<HTMLElement>(BUTTONS) : null
    // The caret takes the keyboard away from what it leaves. Where something has it, as in a menu, the caret has not moved.
    if (button && !holderIn(page)) unheard(() => button.focus({ preventScroll: true }))
  }
  addEventListener('keydown', note, true)
  // On its way back, so that the page has had its chance.
  addEventListener('keydown', walkOn)
  page.addEventListener('selectionchange', follow)
}

/** Keeps the reader where the keyboard is. It would else take keys for commands, or speak of another window. */
export function watchFocus(page: Document): void {
  for (const type of ['blur', 'focusout', 'focus', 'focusin']) {
    addEventListener(type, (event) => isUnheard && event.stopImmediatePropagation(), true)
  }
  watchReturns()
  addEventListener('focusin', ({ target }) => isFocusable(target) && setTimeout(bringCaret, 0, target), true)
  for (const type of ['focusin', 'blur']) addEventListener(type, keepKeyboardForReturn)
  // After the page's own listeners, and before the engine tells of it.
  addEventListener('focusin', settleStyles)
  // The host calls it for the page itself.
  if (window !== window.top) addEventListener('focus', ({ target }) => target === window && sayPlace(), true)
  else returnToWhatWasLeft(page)
  addEventListener('keydown', holdCaret, true)
  watchWalks(page)
  keepReaderInPage(page)
}
