import { closedListOf } from './chosen-options'

const FIRST = { capture: true }

/** A barcode scanner types a character every few milliseconds, and then Enter. */
const SCANNED_WITHIN_MS = 25
/** A quick hand puts down the next finger as soon, but not several times on end. Codes are longer. */
const MOST_ROLLED = 3
/** By then the page has heard of the next character, too. */
const KNOWN_AFTER_MS = 50

interface TypedChoice {
  readonly field: HTMLSelectElement
  /** What was chosen before. */
  readonly index: number
  /** The events that the page hasn't heard yet. */
  readonly held: Set<string>
  chosen?: HTMLOptionElement
  madeAt: number
  characters: number
  timer?: ReturnType<typeof setTimeout>
}

const isScanned = ({ characters }: TypedChoice) => characters > MOST_ROLLED

/**
 * The engine chooses by what is typed while a list has the keyboard, as it does once somebody has chosen there. Whoever then scans a
 * parcel doesn't mean the list: its code chose "4 Shipped", and its Enter opened the list for the next code.
 */
export function keepChoicesFromScanner(): void {
  let typed: TypedChoice | undefined
  /** The engine chooses as soon as the page has heard the key. */
  let isChoosing = false

  function tell(choice: TypedChoice): void {
    if (isScanned(choice)) return
    const { field, chosen, held } = choice
    // The page may have drawn the list anew by then, with the choice that it still knew.
    if (chosen?.isConnected) chosen.selected = true
    for (const type of held) field.dispatchEvent(new Event(type, { bubbles: true, composed: true }))
  }
  function tellLater(choice: TypedChoice): void {
    clearTimeout(choice.timer)
    choice.timer = setTimeout(tell, KNOWN_AFTER_MS, choice)
  }
  function noteCharacter(event: KeyboardEvent): void {
    // The engine dates some keys with 0.
    const madeAt = event.timeStamp || performance.now()
    const isNext = typed && typed.field === event.composedPath()[0] && madeAt - typed.madeAt <= SCANNED_WITHIN_MS
    if (typed && isNext) {
      typed.madeAt = madeAt
      // A code's end, and a blank in one, would open the list.
      typed.characters = /^(?:Enter| )$/.test(event.key) ? Number.POSITIVE_INFINITY : typed.characters + 1
      if (isScanned(typed)) {
        event.preventDefault()
        typed.field.selectedIndex = typed.index
        return
      }
      if (typed.timer) tellLater(typed)
    } else {
      const field = closedListOf(event)
      typed = field && { field, index: field.selectedIndex, held: new Set(), madeAt, characters: 1 }
      if (!field) return
    }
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
    choice.held.add(event.type)
    choice.chosen = choice.field.selectedOptions[0]
    tellLater(choice)
  }
  addEventListener('keypress', noteCharacter, FIRST)
  for (const type of ['input', 'change']) addEventListener(type, hold, FIRST)
}
