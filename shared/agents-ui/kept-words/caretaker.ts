import { isMoving, type KeptMessage, type KeptWords } from './kept-words'
import type { ChatService, SavedChat } from './saved-chat'
import { findMessage, takeBackAgain } from './whereabouts'

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** Looks after the messages that are on their way, and brings home those that were left alone. */
export class Caretaker {
  /** What this window is doing with its messages right now, by their ids. */
  readonly #work = new Map<string, Promise<unknown>>()
  /** Since when it has been looking for messages that got no answer. */
  readonly #lookedFor = new Map<string, number>()

  constructor(
    private readonly words: KeptWords,
    private readonly service: ChatService,
    /** Another open window looks after the message. */
    private readonly isElsewhere: (message: KeptMessage) => Promise<boolean>,
    private readonly closing: AbortSignal,
  ) {}

  /** One thing after the other happens to a message, and nobody else looks after it meanwhile. */
  async alone(id: string, work: () => Promise<void>): Promise<void> {
    const before = this.#work.get(id)
    const doing = (async () => {
      // How it went is told to whoever began it.
      await before?.catch(() => {})
      await work()
    })()
    this.#work.set(id, doing)
    try {
      await doing
    } finally {
      if (this.#work.get(id) === doing) this.#work.delete(id)
    }
  }

  /** The messages that are on their way, and with which this window is not busy. */
  unsettled(): readonly KeptMessage[] {
    return this.words.messages.filter((message) => isMoving(message) && !this.#work.has(message.id))
  }

  /** Finds out where a message is that nobody looks after any more. When it is nowhere, it comes back. */
  async settle(message: KeptMessage, saved: SavedChat): Promise<void> {
    const { words, service } = this
    const { id, place } = message
    if ((await this.isElsewhere(message)) || this.closing.aborted || this.#work.has(id)) return
    // Its window has gone on since, and what was read of the chat is older than that.
    if (!isSame(words.find(id), message)) return
    words.takeOver(message)
    const since = this.#lookedFor.get(id) ?? performance.now()
    this.#lookedFor.set(id, since)
    const found =
      place === 'returning'
        ? await takeBackAgain(message, service)
        : await findMessage(message, saved, words.messages, service, performance.now() - since)
    // The person may have pressed "Take back" meanwhile.
    if (found.kind === 'open' || words.find(id)?.place !== place) return
    this.#lookedFor.delete(id)
    if (found.kind === 'arrived') words.arrived(id, found.lineId)
    else words.giveBack(id)
  }
}
