const FIRST = { capture: true }

const OPENS_LIST = /^(?:Enter| |Arrow(?:Down|Up))$/

/** A choice, or another line of the list, such as the title of a group. */
interface Line {
  readonly value?: string
  readonly text?: string
}

const linesOf = (field: HTMLSelectElement): readonly Element[] => [...field.querySelectorAll('option, optgroup, hr')]
const asShown = (line: Element): Line =>
  line instanceof HTMLOptionElement ? { value: line.value, text: line.text } : {}
const keyOf = ({ value, text }: Line) => JSON.stringify([value, text])

/**
 * The same choice in a list that has changed. Its words may be others now, as in "Ann (3 orders)", and so may its value, which is
 * often only its place. But what stood in the list before is another choice.
 */
function findAgain(choice: Line, before: readonly Line[], now: readonly HTMLOptionElement[]) {
  const [keys, texts] = [new Set(before.map(keyOf)), new Set(before.map(({ text }) => text))]
  return (
    now.find((one) => keyOf(one) === keyOf(choice)) ??
    now.find((one) => one.text === choice.text && !keys.has(keyOf(one))) ??
    now.find((one) => one.value === choice.value && !texts.has(one.text))
  )
}

/** The field with a list of choices, of which one is seen, that somebody has pressed or given a key. */
export function closedListOf(event: Event): HTMLSelectElement | undefined {
  const [field] = event.composedPath()
  const isOne = event.isTrusted && field instanceof HTMLSelectElement && !field.multiple && field.size <= 1
  return isOne ? field : undefined
}

interface OpenedList {
  readonly field: HTMLSelectElement
  readonly lines: readonly Line[]
  readonly chosen: Line | undefined
  readonly place: number
}

const placeOfChosen = (field: HTMLSelectElement) => linesOf(field).indexOf(field.selectedOptions[0] as Element)

/**
 * The engine's list of choices stays as it was opened, and then tells only the place of the chosen one. Where the page has got
 * other choices meanwhile, such as a colleague's new customer, somebody else stands in that place. So the page hears of the choice
 * that was pressed, or of the former one where that is gone.
 */
export function keepChosenOptions(): void {
  let opened: OpenedList | undefined
  /** The engine tells of no press in the place of what is chosen, where another choice may have stood. */
  const news = new MutationObserver(() => {
    if (opened && !document.hasFocus() && placeOfChosen(opened.field) !== opened.place) opened.field.selectedIndex = -1
  })
  function choose({ field, lines }: OpenedList, ...wanted: readonly (Line | undefined)[]): void {
    const found = wanted.flatMap((one) => (one && findAgain(one, lines, [...field.options])) ?? [])
    field.selectedIndex = found[0]?.index ?? -1
  }
  /** Nothing was chosen. */
  function close(): void {
    if (opened?.chosen && opened.field.selectedIndex === -1) choose(opened, opened.chosen)
    opened = undefined
    news.disconnect()
  }
  function noteOpening(event: Event): void {
    close()
    const field = closedListOf(event)
    if (!field) return
    if (event instanceof KeyboardEvent && !OPENS_LIST.test(event.key)) return
    // The list opens once the page has heard the press, at which it may still fill the field.
    setTimeout(() => {
      const [chosen] = field.selectedOptions
      const lines = linesOf(field).map(asShown)
      opened = { field, lines, chosen: chosen && asShown(chosen), place: placeOfChosen(field) }
      news.observe(field, { childList: true, subtree: true })
    })
  }
  function correct(event: Event): void {
    const list = opened
    if (!list || !event.isTrusted || event.composedPath()[0] !== list.field) return
    opened = undefined
    news.disconnect()
    const [chosen] = list.field.selectedOptions
    const pressed = list.lines[placeOfChosen(list.field)]
    if (!chosen || !pressed || keyOf(pressed) !== keyOf(chosen)) choose(list, pressed, list.chosen)
  }
  for (const type of ['mousedown', 'keydown']) addEventListener(type, noteOpening, FIRST)
  // Comes before "change".
  addEventListener('input', correct, FIRST)
  // The list has the keyboard for as long as it is open.
  addEventListener('focus', ({ target }) => target === window && close(), FIRST)
}
