import type { StreamMessage } from '@quendal/applets/contract'
import { listen, tellEach } from '@quendal/kit/listeners'
import { plainCopy } from './plain-copy'

/** Follows a stream that has a source of its own. Returns what stops it; nothing for any other stream. */
type StreamSource = (stream: string, tell: (payload: unknown) => void) => (() => void) | undefined

interface Subscription {
  readonly stream: string
  stop?: () => void
  /** What came before the subscriber knew the subscription's id. */
  early: unknown[] | null
}

export const HOST_CLOSED = { code: 'host_disposed', message: 'This page has closed.', retryable: false }

/** Who listens to which stream of one host. */
export class HostSubscriptions {
  readonly #open = new Map<string, Subscription>()
  readonly #receivers = new Set<(message: StreamMessage) => void>()

  #isClosed = false

  constructor(
    private readonly source: StreamSource,
    private readonly mintId: (prefix: string) => string,
  ) {}

  readonly receive = (listener: (message: StreamMessage) => void) => listen(this.#receivers, listener)

  /** A run tells its history at once. It waits here until the id has been answered, and goes ahead of newer events. */
  readonly on = async (stream: string): Promise<{ readonly subscriptionId: string }> => {
    // A subscription that is made after the close would never end.
    if (this.#isClosed) throw HOST_CLOSED
    const subscriptionId = this.mintId('sub')
    const subscription: Subscription = { stream, early: [] }
    this.#open.set(subscriptionId, subscription)
    try {
      subscription.stop = this.source(stream, (payload) => this.#tell(subscriptionId, payload))
    } catch (failure) {
      this.#open.delete(subscriptionId)
      throw failure
    }
    // Whoever awaits the answer has it before the next task.
    setTimeout(() => {
      const { early } = subscription
      subscription.early = null
      for (const payload of early ?? []) this.#tell(subscriptionId, payload)
    })
    return { subscriptionId }
  }

  readonly off = async (subscriptionId: string): Promise<void> => {
    const subscription = this.#open.get(subscriptionId)
    this.#open.delete(subscriptionId)
    subscription?.stop?.()
  }

  #tell(subscriptionId: string, payload: unknown): void {
    const subscription = this.#open.get(subscriptionId)
    if (!subscription) return
    const copy = plainCopy(payload)
    if (subscription.early) subscription.early.push(copy)
    else {
      tellEach(this.#receivers, "[applets] a receiver of a host's events threw", (receive) =>
        receive({ subscriptionId, payload: copy }),
      )
    }
  }

  readonly hasSubscriber = (stream: string): boolean =>
    [...this.#open.values()].some((subscription) => subscription.stream === stream)

  /** Answers whether anybody listens. */
  readonly emit = (stream: string, payload: unknown): boolean => {
    const ids = [...this.#open].flatMap(([id, subscription]) => (subscription.stream === stream ? id : []))
    for (const id of ids) this.#tell(id, payload)
    return ids.length > 0
  }

  close(): void {
    this.#isClosed = true
    for (const id of [...this.#open.keys()]) void this.off(id)
    this.#receivers.clear()
  }
}
