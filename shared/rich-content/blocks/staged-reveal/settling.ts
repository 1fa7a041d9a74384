export const SETTLE_DEADLINE_MS = 2500
const STEADY_FRAMES = 3
const STEADY_WITHIN_PX = 0.5
/** A hidden window draws no frames. What passes between two counts as no more than this. */
const LONGEST_FRAME_MS = 250

/** What a frame of the page shows of a block that is still laid out unseen. */
export interface BlockLook {
  readonly atMs: number
  readonly height: number
  readonly isBusy: boolean
  /** It lies in something hidden, or waits only for what comes from outside. Its time stands still meanwhile. */
  readonly isWaiting: boolean
}

/** Judges from one frame to the next whether a block has stopped moving. */
export class Settling {
  #spentMs = 0
  #steady = 0
  #last: BlockLook | undefined

  judge(look: BlockLook): 'settled' | 'overdue' | 'moving' | 'waiting' {
    const last = this.#last
    if (look.isWaiting) {
      this.#last = undefined
      this.#steady = 0
      this.#spentMs = 0
      return 'waiting'
    }
    this.#last = look
    if (last) this.#spentMs += Math.min(look.atMs - last.atMs, LONGEST_FRAME_MS)
    const isSteady = !look.isBusy && last !== undefined && Math.abs(look.height - last.height) < STEADY_WITHIN_PX
    this.#steady = isSteady ? this.#steady + 1 : 0
    if (this.#steady >= STEADY_FRAMES) return 'settled'
    return this.#spentMs > SETTLE_DEADLINE_MS ? 'overdue' : 'moving'
  }
}
