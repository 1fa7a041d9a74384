import { globalSlot } from '@quendal/kit/global-slot'
import { PLACES_MAY_MOVE_EVENT } from '@quendal/kit/presses/moved-places'
import { whenDrawn } from '@quendal/kit/when-drawn'

/** A longer text is that of a whole page. */
const LONGEST_CARD = 500

/** Whoever has pressed something only just now looks at the page, and sees that another card has come. */
const BUSY_AFTER_MS = 10_000

/** By these, people choose what they go on with. */
const CHOICES = 'a, button, li, tr, [role=option], [role=row], [role=tab]'

/** Here they write down what they hear, and may not look at the rest of the page. */
const FIELDS = 'input, label, select, textarea, [contenteditable]'

/** What stands around a button, from the inside out. */
type Around = readonly string[]

/** A button before somebody else's change, and by it. */
export interface ReplacedCard {
  /** The button's words. */
  readonly button: string
  readonly before: Around
  readonly after: Around
}

const wordsOf = (button: Element) => button.ariaLabel ?? button.textContent

/** By the words of each button. Those that every row of a list has move with their rows, and are left out. */
function cardsIn(page: Document): ReadonlyMap<string, Around> {
  // Many buttons may stand in one long list.
  const texts = new Map<Element, string>()
  function textsAround(button: Element): Around {
    const around: string[] = []
    for (let place = button.parentElement; place; place = place.parentElement) {
      const text = texts.get(place) ?? place.textContent
      texts.set(place, text)
      if (text.length > LONGEST_CARD) break
      around.push(text)
    }
    return around
  }
  const alike = [...Map.groupBy(page.querySelectorAll('button'), wordsOf)]
  return new Map(alike.flatMap(([words, [button, other]]) => (button && !other ? [[words, textsAround(button)]] : [])))
}

/**
 * Applets show one row after another in the same place, such as whom to telephone next. Where a colleague's change brings another
 * one there, whoever is still on the telephone means the one before by their next press.
 */
function followCards(page: Document | undefined) {
  let replaced = new Map<string, ReplacedCard>()
  let pressed: ReplacedCard | undefined
  let firstPressed: ReplacedCard | undefined
  let told: { readonly button: string; readonly at: number } | undefined
  /** By these buttons, the person takes whichever card comes next. */
  const taking = new Set<string>()
  let lastPressAt = performance.now()
  page?.addEventListener(PLACES_MAY_MOVE_EVENT, () => {
    if (performance.now() - lastPressAt < BUSY_AFTER_MS) return
    const cards = cardsIn(page)
    whenDrawn(() => {
      for (const [words, after] of cardsIn(page)) {
        const [now, last] = [cards.get(words), replaced.get(words)]
        // What somebody has looked for or chosen since is what they mean.
        const isAsLeft = last && String(last.after) === String(now)
        if (now) replaced.set(words, { button: words, before: isAsLeft ? last.before : now, after })
      }
    })
  })
  const notePress = ({ target, detail }: MouseEvent) => {
    // Of a double press, nobody has read between its halves what the first was told.
    if (detail > 1) {
      pressed = firstPressed
      return
    }
    firstPressed = undefined
    const place = target as Element
    const chosen = place.closest(`${CHOICES}, ${FIELDS}`)
    if (chosen ? chosen.matches(FIELDS) : getComputedStyle(place).cursor !== 'pointer') return
    const button = chosen?.localName === 'button' ? wordsOf(chosen) : undefined
    const now = performance.now()
    if (told && told.button === button && now - told.at < BUSY_AFTER_MS) taking.add(button)
    pressed = button === undefined || taking.has(button) ? undefined : replaced.get(button)
    firstPressed = pressed
    replaced = new Map()
    // Whoever has called by a link looks at nothing more.
    if (button !== undefined) lastPressAt = now
  }
  const forgetPress = () => {
    pressed = undefined
  }
  page?.addEventListener('click', notePress, true)
  for (const type of ['pointerdown', 'keydown']) page?.addEventListener(type, forgetPress, true)
  return {
    pressed: () => pressed,
    /** What the same press does later is meant. Whoever presses again at once has meant the card that they were told of. */
    noteTold({ button }: ReplacedCard): void {
      told = { button, at: performance.now() }
      pressed = undefined
    },
    noteMeant: ({ button }: ReplacedCard) => void taking.add(button),
  }
}

export const followedCards = () => globalSlot('quendal.applets.replaced-cards', () => followCards(globalThis.document))

/** Of the latest press, if it may have been meant for another row. */
export const replacedCard = () => followedCards().pressed()

/** The one row of which the card has spoken, if it speaks of this one instead. */
export function nameBefore({ before, after }: ReplacedCard, name: string, names: readonly string[]) {
  const place = after.findIndex((text) => text.includes(name))
  const shown = names.filter((other) => before[place]?.includes(other))
  return shown.some((other) => after[place]?.includes(other)) ? undefined : shown[0]
}
