import { isMoving, type KeptMessage, type KeptWords } from '@quendal/agents-ui/kept-words/kept-words'
import type { ChatService, SavedChat } from './saved-chat'
import { findMessage, takeBackAgain } from './whereabouts'

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/**
 * Finds out what became of messages that were on their way when their window closed or lost the network. Those that
 * never arrived come back into the field.
 */
export class MessageRecovery {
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

  /** Runs the work on a message after all earlier work on it. Meanwhile `settle` leaves the message alone. */
  async alone(id: string, work: () => Promise<void>): Promise<void> {
    const before = this.#work.get(id)
    const doing = (async () => {
      // Whoever began the earlier work hears of its failure.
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

  /** The messages that are on their way while this window does nothing with them. */
  unsettled(): readonly KeptMessage[] {
    return this.words.messages.filter((message) => isMoving(message) && !this.#work.has(message.id))
  }

  /**
   * Finds out whether a message that no open window looks after has arrived. If it hasn't, it goes back into the field.
   */
  async settle(message: KeptMessage, saved: SavedChat): Promise<void> {
    const { words, service } = this
    const { id, place } = message
    if ((await this.isElsewhere(message)) || this.closing.aborted || this.#work.has(id)) return
    // Another window has changed the message since the chat was read, so what was read is too old to judge it.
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
