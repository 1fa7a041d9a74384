/*
 * Tracks, for each card, a promise that settles after its answer was taken: the entry starts as
 * waiting, may turn slow, and ends as done or failed unless it is forgotten or followed anew.
 */
import { SLOW_MS } from './pending-writes'
import { sentenceOf } from './refusals'

export interface LateReceipt {
  readonly status: 'waiting' | 'done' | 'failed'
  readonly text: string | null
  readonly slow?: boolean
}

interface Outcome {
  done(text: string | null): void
  failed(error: unknown): void
}

/** What the host says of a card only after it has taken the answer. */
export class LateReceipts {
  readonly #byCard = new Map<string, LateReceipt>()

  constructor(private readonly onChange: () => void) {}

  /**
   * The live map, changed in place; a snapshot needs a copy.
   */
  get all(): ReadonlyMap<string, LateReceipt> {
    return this.#byCard
  }

  forget(card: string): void {
    this.#byCard.delete(card)
  }

  /** A card that has been answered anew meanwhile keeps what stands there. */
  follow(cards: readonly string[], later: Promise<unknown>, outcome: Outcome): void {
    const waiting: LateReceipt = { status: 'waiting', text: null }
    const slow: LateReceipt = { ...waiting, slow: true }
    const replace = (next: LateReceipt) => {
      for (const id of cards) {
        const now = this.#byCard.get(id)
        // Compared by identity: after `forget` or a newer `follow` the entry is neither object, so
        // this promise no longer touches it.
        if (now === waiting || now === slow) this.#byCard.set(id, next)
      }
      this.onChange()
    }
    // Without `onChange`, so the caller must refresh to show them.
    for (const id of cards) this.#byCard.set(id, waiting)
    const timer = setTimeout(() => replace(slow), SLOW_MS)
    later.then(
      (message) => {
        clearTimeout(timer)
        const text = typeof message === 'string' && message ? message : null
        // Before `replace`, whose `onChange` then shows both changes at once.
        outcome.done(text)
        replace({ status: 'done', text })
      },
      (error: unknown) => {
        clearTimeout(timer)
        outcome.failed(error)
        replace({ status: 'failed', text: sentenceOf(error) })
      },
    )
  }
}
