/*
 * Routes messages from the channel to listeners by subscription id. The first listener of a stream
 * name opens it with `events.on`, later ones join the same entry, and the last to leave closes it.
 * A message can arrive before `events.on` has told its id, so one that matches no stream is held
 * while an opening is pending, and is delivered again when an opening settles.
 */
import { tellEach } from '@quendal/kit/listeners'
import { type AppletChannel, type StreamMessage, toAppletError } from '../contract'

type Listener = (payload: never) => void

interface Stream {
  readonly listeners: Set<{ readonly hear: Listener }>
  /** Known once the channel has answered. */
  id?: string
  ready: Promise<void>
}

/** What the parts of one frame hear, with one subscription for each stream however many listen. */
export class FrameEventHub {
  readonly #channel: AppletChannel
  readonly #streams = new Map<string, Stream>()
  /** Came before the channel had answered whose they are. */
  #early: StreamMessage[] = []
  #opening = 0
  #stopReceiving: (() => void) | undefined

  constructor(channel: AppletChannel) {
    this.#channel = channel
  }

  /** The same in the form in which data ports expect it. */
  readonly on = (stream: string, listener: Listener): (() => void) => this.subscribe(stream, listener).unsubscribe

  /** `ready` is there once the stream is followed, or could not be. It never rejects. */
  subscribe(stream: string, hear: Listener): { readonly ready: Promise<void>; readonly unsubscribe: () => void } {
    this.#stopReceiving ??= this.#channel.receive((message) => this.deliver(message))
    const entry = this.#streams.get(stream) ?? this.#open(stream)
    // A new object for each call, so one function subscribed twice counts as two listeners, and
    // each leaves by itself.
    const listener = { hear }
    entry.listeners.add(listener)
    return {
      ready: entry.ready,
      unsubscribe: () => {
        if (entry.listeners.delete(listener) && entry.listeners.size === 0) this.#close(stream, entry)
      },
    }
  }

  deliver(message: StreamMessage): void {
    const stream = [...this.#streams.values()].find(({ id }) => id === message.subscriptionId)
    if (!stream) {
      if (this.#opening > 0) this.#early.push(message)
      return
    }
    tellEach(stream.listeners, "[applets] a listener of an applet's stream threw", ({ hear }) =>
      hear(message.payload as never),
    )
  }

  #open(name: string): Stream {
    const stream: Stream = { listeners: new Set(), ready: Promise.resolve() }
    this.#streams.set(name, stream)
    stream.ready = this.#follow(name, stream)
    return stream
  }

  async #follow(name: string, stream: Stream): Promise<void> {
    this.#opening += 1
    try {
      const { subscriptionId } = await this.#channel.events.on(name)
      // The last listener may have left during the wait. `#close` had no id to switch off then, so
      // it is done here. Comparing entries, not names, also notices a stream opened anew under the
      // same name.
      if (this.#streams.get(name) === stream) stream.id = subscriptionId
      else await this.#channel.events.off(subscriptionId)
    } catch (thrown) {
      this.#report(thrown, `events.on(${name})`)
    } finally {
      // Counted down before the held messages are gone through: once no opening is left, those
      // that still match nothing are dropped, not held again.
      this.#opening -= 1
      const early = this.#early
      // `deliver` may hold a message again. Pushing it to the array being looped over would never
      // end.
      this.#early = []
      for (const message of early) this.deliver(message)
    }
  }

  #close(name: string, stream: Stream): void {
    if (this.#streams.get(name) === stream) this.#streams.delete(name)
    if (stream.id !== undefined) {
      this.#channel.events.off(stream.id).catch((thrown) => this.#report(thrown, `events.off(${name})`))
    }
    if (this.#streams.size > 0) return
    this.#stopReceiving?.()
    this.#stopReceiving = undefined
  }

  #report(thrown: unknown, where: string): void {
    this.#channel.reportError({ ...toAppletError(thrown), where })
  }
}
