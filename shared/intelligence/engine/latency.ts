import { nap } from '@quendal/kit/nap'

export interface LatencyClock {
  /** In milliseconds; it never jumps. */
  now(): number
  /** Milliseconds since 1970. */
  epoch(): number
  nextPaint(callback: () => void): void
}

export const PAGE_CLOCK: LatencyClock = {
  now: () => performance.now(),
  epoch: () => Date.now(),
  nextPaint(callback) {
    const { requestAnimationFrame } = globalThis as { requestAnimationFrame?: (callback: () => void) => void }
    if (requestAnimationFrame) requestAnimationFrame(callback)
    else void nap(0).then(callback)
  },
}

export interface LatencyReport {
  readonly latency_id: string
  readonly client_prep_ms: number
  readonly client_wait_ms: number
  readonly client_render_ms: number
}

type State =
  | { readonly at: 'waiting'; readonly sentAt?: number }
  | { readonly at: 'received'; readonly sentAt: number; readonly mark: string; readonly receivedAt: number }
  | { readonly at: 'done' }

const wholeMs = (from: number, to: number) => Math.max(0, Math.round(to - from))

/** Measures once for each send how long a person waits for the first line that carries a mark of the service. */
export class LatencyReporter {
  #state: State = { at: 'waiting' }

  constructor(
    private readonly clock: LatencyClock,
    private readonly pressedAt: number,
    private readonly report: (report: LatencyReport) => void,
  ) {}

  /** A message that is sent again keeps its first time. */
  requestSent(): void {
    if (this.#state.at === 'waiting') this.#state = { at: 'waiting', sentAt: this.#state.sentAt ?? this.clock.now() }
  }

  received(mark: string | undefined): void {
    if (this.#state.at !== 'waiting' || this.#state.sentAt === undefined || !mark) return
    this.#state = { at: 'received', sentAt: this.#state.sentAt, mark, receivedAt: this.clock.now() }
  }

  applied(): void {
    const state = this.#state
    if (state.at !== 'received') return
    this.#state = { at: 'done' }
    this.clock.nextPaint(() =>
      this.report({
        latency_id: state.mark,
        client_prep_ms: wholeMs(this.pressedAt, state.sentAt),
        client_wait_ms: wholeMs(state.sentAt, state.receivedAt),
        client_render_ms: wholeMs(state.receivedAt, this.clock.now()),
      }),
    )
  }
}

/** Tells the service when the person pressed "Send", so that it can count the page's own share of the wait. */
export function timingHeaders(clock: LatencyClock, pressedAt: number): Record<string, string> {
  const prepMs = Math.max(0, clock.now() - pressedAt)
  return {
    'X-Orvek-Client-Sent-At': String(Math.round(clock.epoch() - prepMs)),
    'X-Orvek-Client-Prep-Ms': String(Math.round(prepMs)),
  }
}
