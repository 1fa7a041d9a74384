import type { DelegatedCall, ToolExecutor } from '../delegated-call'
import { onPageLeave } from './page-leave'
import type { CallService } from './service'

interface HeldCall {
  readonly service: CallService
  readonly call: DelegatedCall
  readonly instanceId: string
}

/** What runs at the moment, and what becomes of it when the page goes. */
export class RunningCalls {
  /** Calls that are given back when the page closes, so that another page can take them over. */
  readonly #claimed = new Set<HeldCall>()
  /** Calls whose executors take them over when the page closes. */
  readonly #handedOff = new Map<ToolExecutor, Set<DelegatedCall>>()
  #isWatching = false

  #watch() {
    if (this.#isWatching) return
    this.#isWatching = true
    onPageLeave(() => {
      this.#releaseClaims()
      this.#handOff()
    })
  }

  /** Returns the function that removes the call again. */
  addClaimed(held: HeldCall): () => void {
    this.#watch()
    this.#claimed.add(held)
    return () => void this.#claimed.delete(held)
  }

  /** Returns the function that removes the call again. That answers whether the call still belonged to this page. */
  addHandedOff(executor: ToolExecutor, call: DelegatedCall): () => boolean {
    this.#watch()
    const calls = this.#handedOff.get(executor) ?? new Set()
    this.#handedOff.set(executor, calls.add(call))
    return () => calls.delete(call)
  }

  #releaseClaims() {
    const byPage = Map.groupBy(this.#claimed, ({ call, instanceId }) =>
      JSON.stringify([call.conversationId, instanceId]),
    )
    for (const held of byPage.values()) {
      const ids = held.map(({ call }) => call.callId)
      const [first] = held
      first?.service.release(ids, first.instanceId).catch((failure) => {
        const what = `the page-leave release of ${ids.join(', ')} was not delivered`
        console.error(`intelligence tools: ${what}; another page takes them over when the hold runs out`, failure)
      })
    }
  }

  #handOff() {
    for (const [executor, calls] of this.#handedOff) {
      const taken = [...calls]
      calls.clear()
      if (taken.length === 0) continue
      try {
        executor.handOff?.(taken)
      } catch (failure) {
        const what = 'failed to take its calls over on a page leave'
        console.error(`intelligence tools: executor "${executor.id}" ${what}`, failure)
      }
    }
  }
}
