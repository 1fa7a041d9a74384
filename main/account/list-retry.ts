import type { CancelTimer } from '@quendal/window-layer/port'
import type { Services } from '../services'

const HELD_RETRY_FIRST_MS = 5000
const HELD_RETRY_MAX_MS = 60_000

/** Asks again for a list that did not come, at growing intervals. */
export class ListRetry {
  readonly #host: Pick<Services, 'layer' | 'state'>
  readonly #retry: () => void
  #cancelTimer: CancelTimer | null = null
  #delay = HELD_RETRY_FIRST_MS

  constructor(host: Pick<Services, 'layer' | 'state'>, retry: () => void) {
    this.#host = host
    this.#retry = retry
  }

  /** One that is on its way already stays as it is. */
  schedule(): void {
    const { layer, state } = this.#host
    if (this.#cancelTimer || state.quitting) return
    this.#cancelTimer = layer.clock.after(this.#delay, () => {
      this.#cancelTimer = null
      if (!state.quitting) this.#retry()
    })
    this.#delay = Math.min(HELD_RETRY_MAX_MS, this.#delay * 2)
  }

  stop(): void {
    this.#cancelTimer?.()
    this.#cancelTimer = null
    this.#delay = HELD_RETRY_FIRST_MS
  }
}
