import type { DelegatedCall } from '../delegated-call'
import type { CallService, ClaimState } from './service'
import { type DelegatedCallTiming, rest } from './timing'

/** A call that this page holds. */
export interface Claim {
  readonly instanceId: string
  readonly leaseMs: number
}

const SHORTEST_HEARTBEAT_MS = 50

const LOST: readonly ClaimState[] = ['elsewhere', 'gone']

/** Keeps a claimed call for this page while its tool runs. */
export class ClaimKeeper {
  readonly #lost = new AbortController()
  readonly #end = new AbortController()

  constructor(
    private readonly service: CallService,
    private readonly call: DelegatedCall,
    private readonly claim: Claim,
    private readonly timing: DelegatedCallTiming,
    /** Told while the service can't be asked. */
    private readonly onReconnecting: () => void,
  ) {
    void this.#beat()
  }

  /** Aborted when another page has taken the call over. */
  get lost(): AbortSignal {
    return this.#lost.signal
  }

  stop(): void {
    this.#end.abort()
  }

  async #renew(): Promise<ClaimState> {
    return (await this.service.claim(this.call, this.claim.instanceId, false, this.#end.signal)).state
  }

  async #beat() {
    const { signal } = this.#end
    const pause = Math.max(SHORTEST_HEARTBEAT_MS, Math.floor(this.claim.leaseMs / 3))
    for (;;) {
      await rest(pause, signal)
      if (signal.aborted) return
      if (LOST.includes(await this.#renew()) && !signal.aborted) this.#lost.abort()
    }
  }

  /** Whether the call may still run here. A tool asks right before it writes. */
  confirm = async (): Promise<boolean> => {
    const { retryDelaysMs, watchFastMs } = this.timing
    let state = await this.#renew()
    for (let attempt = 0; state === 'error' || state === 'busy'; attempt++) {
      if (state === 'error') this.onReconnecting()
      await rest(retryDelaysMs[attempt] ?? retryDelaysMs.at(-1) ?? watchFastMs, this.#end.signal)
      if (this.#end.signal.aborted) return false
      state = await this.#renew()
    }
    const isOurs = state === 'claimed' || state === 'unsupported'
    if (!isOurs) this.#lost.abort()
    return isOurs
  }
}
