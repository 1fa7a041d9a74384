import { nap } from '@quendal/kit/nap'

export interface DelegatedCallTiming {
  /** The first waits after a failure. */
  readonly retryDelaysMs: readonly number[]
  /** The time between two tries to send an answer that the service doesn't take. */
  readonly outboxMs: number
  readonly watchFastMs: number
  readonly watchFastWindowMs: number
  readonly watchMaxMs: number
  readonly watchFactor: number
}

export const DELEGATED_CALL_TIMING: DelegatedCallTiming = {
  retryDelaysMs: [1000, 2000, 4000],
  outboxMs: 20_000,
  watchFastMs: 750,
  watchFastWindowMs: 30_000,
  watchMaxMs: 15_000,
  watchFactor: 1.5,
}

/** Waits, and says nothing of an abort: whoever waits looks at the signal. */
export const rest = (ms: number, signal: AbortSignal): Promise<void> => nap(ms, signal).catch(() => {})

/** Looks at something often at first, and ever more seldom when that goes on. */
export class WatchPace {
  #intervalMs: number
  #fastUntil: number

  constructor(
    private readonly timing: DelegatedCallTiming,
    { isSlow = false }: { readonly isSlow?: boolean } = {},
  ) {
    this.#intervalMs = isSlow ? timing.watchMaxMs : timing.watchFastMs
    this.#fastUntil = isSlow ? 0 : Date.now() + timing.watchFastWindowMs
  }

  /** Called when something has happened: the next looks come quickly again. */
  quicken(): void {
    this.#fastUntil = Date.now() + this.timing.watchFastWindowMs
  }

  /** Waits until the next look is due. That is sooner when something is expected at the time `until`. */
  async wait(signal: AbortSignal, until?: number): Promise<void> {
    const { watchFastMs, watchFactor, watchMaxMs } = this.timing
    const now = Date.now()
    const longest = now < this.#fastUntil ? watchFastMs : this.#intervalMs
    this.#intervalMs = Math.min(Math.round(this.#intervalMs * watchFactor), watchMaxMs)
    await rest(until === undefined ? longest : Math.min(Math.max(until - now, watchFastMs), longest), signal)
  }
}
