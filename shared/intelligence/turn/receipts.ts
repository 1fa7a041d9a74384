import type { ReceiptPlacement } from '@quendal/data/changes/receipts'
import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import type { TurnState } from './state'

type Receipts = typeof import('@quendal/data/changes/receipts')

/** Puts the receipts of an agent's writes on the tool calls that made them. Few answers have any, so it loads late. */
export class ReceiptShelf {
  #receipts: Receipts | undefined
  #isLoading = false
  /** Came before the module did. */
  #queued: ReceiptPlacement[] = []
  /** Their tool call has not been seen yet. */
  readonly #held: ReceiptPlacement[] = []

  constructor(private readonly applyAgain: (placement: ReceiptPlacement) => void) {}

  place(turn: TurnState, placement: ReceiptPlacement): TurnState {
    if (!placement.callId) return turn
    if (!this.#receipts) {
      this.#queued.push(placement)
      void this.#load()
      return turn
    }
    const placed = this.#receipts.placeChangeReceipt(turn, placement)
    if (!placed) this.#held.push(placement)
    return placed ?? turn
  }

  placeHeld(turn: TurnState): TurnState {
    return this.#held.length > 0 && this.#receipts ? this.#receipts.placeHeldChangeReceipts(turn, this.#held) : turn
  }

  async #load() {
    if (this.#isLoading) return
    this.#isLoading = true
    try {
      this.#receipts = await loadWithRecovery(() => import('@quendal/data/changes/receipts'))
      for (const placement of this.#queued.splice(0)) this.applyAgain(placement)
    } catch (failure) {
      this.#isLoading = false
      console.error(
        "intelligence: the change-receipt module could not load; a record write's card will not show its record until a reload",
        failure,
      )
    }
  }
}
