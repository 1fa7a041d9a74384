import type { CancelTimer } from '@quendal/window-layer/port'
import type { Services } from '../services'

const HELD_RETRY_FIRST_MS = 5000
const HELD_RETRY_MAX_MS = 60_000

export interface Held {
  /** Whose list the switch waits for. */
  readonly person: string
  readonly ownerUnknown: boolean
}

/** A switch that waits for the new person's list, and asks for it again at growing intervals. Never saved. */
export class Hold {
  readonly #host: Pick<Services, 'layer' | 'installed' | 'state'>
  readonly #retry: () => void
  #held: Held | null = null
  #cancelRetry: CancelTimer | null = null
  #delay = HELD_RETRY_FIRST_MS

  constructor(host: Pick<Services, 'layer' | 'installed' | 'state'>, retry: () => void) {
    this.#host = host
    this.#retry = retry
  }

  get current(): Held | null {
    return this.#held
  }

  set(held: Held): void {
    const { layer, installed, state } = this.#host
    this.#held = held
    installed.holdFor(held.person)
    if (this.#cancelRetry || state.quitting) return
    this.#cancelRetry = layer.clock.after(this.#delay, () => {
      this.#cancelRetry = null
      if (!state.quitting) this.#retry()
    })
    this.#delay = Math.min(HELD_RETRY_MAX_MS, this.#delay * 2)
  }

  release(): void {
    this.#held = null
    this.#host.installed.holdFor(null)
    this.#cancelRetry?.()
    this.#cancelRetry = null
    this.#delay = HELD_RETRY_FIRST_MS
  }
}
