import type { DeckItem, DeckStep } from '@quendal/design-system/deck-rules/records'
import { cardsOf } from './pending-writes'

/** The cards that the person has put off, which come again at the deck's end. */
export class LaterLine {
  #ids: readonly string[] = []
  readonly #askedAgain = new Set<string>()
  /** For each step committed here, the cards that were put off before it. */
  readonly #before = new WeakMap<DeckStep, readonly string[]>()
  #arranged: { items: readonly DeckItem[]; ids: readonly string[]; inLine: readonly DeckItem[] } | undefined

  /** In the order in which they were put off. */
  get ids(): readonly string[] {
    return this.#ids
  }

  /** Those of this deck and the ones that the host holds for later, but for what has been asked again. */
  setAside(heldLater: Iterable<string>): ReadonlySet<string> {
    return new Set([...heldLater, ...this.#ids].filter((id) => !this.#askedAgain.has(id)))
  }

  /** The cards for later stand last. */
  arrange(items: readonly DeckItem[]): readonly DeckItem[] {
    const ids = this.#ids
    if (ids.length === 0) return items
    if (this.#arranged?.items !== items || this.#arranged.ids !== ids) {
      const late = new Set(ids)
      const byId = new Map(items.map((item) => [item.id, item]))
      const lateItems = ids.map((id) => byId.get(id)).filter((item) => item !== undefined)
      this.#arranged = { items, ids, inLine: [...items.filter(({ id }) => !late.has(id)), ...lateItems] }
    }
    return this.#arranged.inLine
  }

  /** They are asked again, each in its old place. */
  askAgain(ids: Iterable<string>): void {
    for (const id of ids) this.#askedAgain.add(id)
    this.#ids = []
  }

  /** Whether the step was committed in this deck, and not kept from an earlier one. */
  knows(step: DeckStep): boolean {
    return this.#before.has(step)
  }

  commit(step: DeckStep): void {
    const before = this.#ids
    const cards = cardsOf(step.ops)
    this.#before.set(step, before)
    const others = before.filter((id) => !cards.includes(id))
    if (step.requeue) this.#ids = [...others, ...cards]
    else if (others.length < before.length) this.#ids = others
    for (const id of cards) this.#askedAgain.delete(id)
  }

  /** The host has refused these cards of a committed step, of which `left` stays. */
  refuse(step: DeckStep, refused: readonly string[], left: DeckStep | undefined): void {
    const before = this.#before.get(step)
    if (left && before) this.#before.set(left, before)
    if (step.requeue) this.#remove(refused)
  }

  /** Tried again later, an undo must not put back what has been put off since: then it isn't the last step. */
  undo(step: DeckStep, isLast: boolean): void {
    const cards = cardsOf(step.ops)
    const before = isLast ? this.#before.get(step) : undefined
    if (before) this.#ids = before
    else if (step.requeue) this.#remove(cards)
    // Until the host has it too, the card would still count as put off.
    for (const id of cards) this.#askedAgain.add(id)
  }

  /** What the host has not taken back can be undone as a step of its own. */
  keep(left: DeckStep): void {
    this.#before.set(left, this.#ids)
  }

  #remove(cards: readonly string[]): void {
    this.#ids = this.#ids.filter((id) => !cards.includes(id))
  }
}
