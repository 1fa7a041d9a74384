import { closedListOf } from './chosen-options'

const FIRST = { capture: true }

/** A barcode scanner types a character every few milliseconds, and then Enter. No hand is as fast. */
const SCANNED_WITHIN_MS = 25
/** By then the page has heard of the next character, too. */
const KNOWN_AFTER_MS = 50

interface TypedChoice {
  readonly field: HTMLSelectElement
  /** What was chosen before. */
  readonly index: number
  /** The events that the page hasn't heard yet. */
  readonly held: string[]
  madeAt: number
  isScanned: boolean
}

/**
 * The engine chooses by what is typed while a list has the keyboard, as it does once somebody has chosen there. Whoever then scans a
 * parcel doesn't mean the list: its code chose "4 Shipped", and its Enter opened the list for the next code.
 */
export function keepChoicesFromScanner(): void {
  let typed: TypedChoice | undefined
  /** The engine chooses as soon as the page has heard the key. */
  let isChoosing = false

  function noteCharacter(event: KeyboardEvent): void {
    // The engine dates some keys with 0.
    const madeAt = event.timeStamp || performance.now()
    if (typed && typed.field === event.composedPath()[0] && madeAt - typed.madeAt <= SCANNED_WITHIN_MS) {
      event.preventDefault()
      Object.assign(typed, { madeAt, isScanned: true })
      typed.field.selectedIndex = typed.index
      return
    }
    typed = undefined
    const field = closedListOf(event)
    if (!field) return
    typed = { field, index: field.selectedIndex, held: [], madeAt, isScanned: false }
    isChoosing = true
    setTimeout(() => {
      isChoosing = false
    })
  }
  /** The page hears of the choice once it is certain that somebody has typed it. */
  function hold(event: Event): void {
    const choice = typed
    if (!isChoosing || !choice || !event.isTrusted || event.composedPath()[0] !== choice.field) return
    event.stopImmediatePropagation()
    if (choice.held.push(event.type) > 1) return
    const [chosen] = choice.field.selectedOptions
    setTimeout(() => {
      if (choice.isScanned) return
      // The page may have drawn the list anew by then, with the choice that it still knew.
      if (chosen?.isConnected) chosen.selected = true
      for (const type of choice.held) choice.field.dispatchEvent(new Event(type, { bubbles: true, composed: true }))
    }, KNOWN_AFTER_MS)
  }
  addEventListener('keypress', noteCharacter, FIRST)
  for (const type of ['input', 'change']) addEventListener(type, hold, FIRST)
}
