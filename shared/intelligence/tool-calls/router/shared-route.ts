import type { DelegatedCall, ToolOutcome } from '../delegated-call'

/** How the engine hears of a call that it has handed to the router. */
export interface RouteContext {
  /** Aborted when the person stops the run. */
  readonly signal: AbortSignal
  /** Nothing more is needed of this page. */
  done(callId: string): void
  /** Whoever has answered the call goes on with the turn. */
  ownerContinued(requestId: string | null): void
  /** The service wants this page to go on with the turn. */
  continueTurn(requestId: string | null): void
  /** Shows the outcome in the conversation. */
  draw(call: DelegatedCall, outcome: ToolOutcome): void
  waiting?(call: DelegatedCall, label: string): void
}

type Verdict = (context: RouteContext) => void

/**
 * All who have routed one call. A person who comes back to a chat, and a stream that is joined again, route the same call
 * once more: it runs once, and each of them hears how it ended, also when that was before.
 */
export class SharedRoute implements RouteContext {
  readonly #contexts = new Set<RouteContext>()
  readonly #stop = new AbortController()
  /** How the route has ended, for those who join later. */
  #verdict: Verdict | undefined
  #waiting: { readonly call: DelegatedCall; readonly label: string } | undefined

  constructor(private readonly callId: string) {}

  get signal(): AbortSignal {
    return this.#stop.signal
  }

  get isSettled(): boolean {
    return this.#verdict !== undefined
  }

  join(context: RouteContext): void {
    if (this.#verdict) {
      this.#verdict(context)
      return
    }
    this.#contexts.add(context)
    const stop = () => this.#stop.abort(context.signal.reason)
    if (context.signal.aborted) stop()
    else context.signal.addEventListener('abort', stop, { once: true })
    if (this.#waiting) context.waiting?.(this.#waiting.call, this.#waiting.label)
  }

  #settle(tell: Verdict, tellLater: Verdict = tell) {
    if (this.#verdict) return
    this.#verdict = tellLater
    for (const context of this.#contexts) tell(context)
    this.#contexts.clear()
    this.#waiting = undefined
  }

  done(callId: string): void {
    this.#settle((context) => context.done(callId))
  }

  ownerContinued(requestId: string | null): void {
    this.#settle((context) => context.ownerContinued(requestId))
  }

  continueTurn(requestId: string | null): void {
    // Only the first of them continues the turn. The others are told that it was continued elsewhere.
    const first = [...this.#contexts].find(({ signal }) => !signal.aborted)
    const follow: Verdict = (context) => context.ownerContinued(requestId)
    const goOn: Verdict = (context) => context.continueTurn(requestId)
    this.#settle((context) => (context === first ? goOn : follow)(context), first ? follow : goOn)
  }

  draw(call: DelegatedCall, outcome: ToolOutcome): void {
    for (const context of this.#contexts) {
      try {
        context.draw(call, outcome)
      } catch (failure) {
        console.error("intelligence tools: drawing a call's outcome failed", failure)
      }
    }
  }

  waiting(call: DelegatedCall, label: string): void {
    if (this.#waiting?.label === label) return
    this.#waiting = { call, label }
    for (const context of this.#contexts) context.waiting?.(call, label)
  }

  /** The router has given the call up, since the person stopped the run. Nobody may go on waiting for it. */
  abandon(): void {
    for (const context of this.#contexts) context.done(this.callId)
    this.#contexts.clear()
  }
}
