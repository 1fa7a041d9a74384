import { type PageStorage, storedJson } from '@quendal/kit/page-storage'
import { isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'

/** Words that were sent, and of which nobody knows yet whether the service has them. */
export interface SentWords {
  readonly key: string
  readonly text: string
  readonly sentAt: number
  /** The requests that have carried them. */
  readonly requestIds: readonly string[]
  /** The window that looks after them, as long as it is open. */
  readonly window: string
}

interface Kept {
  readonly draft: string
  readonly sent: readonly SentWords[]
}

const NOTHING: Kept = { draft: '', sent: [] }

const isSentWords = (value: unknown): value is SentWords =>
  isRecord(value) && typeof value.text === 'string' && Array.isArray(value.requestIds)

/**
 * What a person has written in a chat, until the service has it. Each change is one write, so that a window that closes
 * in between leaves every word in exactly one place. All windows of the chat share it.
 */
export class KeptWords {
  #kept = NOTHING
  /** As it was stored when it was last read or written. */
  #stored: string | null = null

  constructor(
    private readonly storage: PageStorage | undefined,
    private readonly name: string,
    private readonly window: string,
    private readonly onChange: () => void,
  ) {}

  /** Another window may have changed it. */
  #read(): Kept {
    const stored = this.storage?.getItem(this.name) ?? null
    if (stored === null || stored === this.#stored) return this.#kept
    this.#stored = stored
    const kept = storedJson(this.storage, this.name)
    const sent = isRecord(kept) && Array.isArray(kept.sent) ? kept.sent.filter(isSentWords) : []
    this.#kept = isRecord(kept) ? { draft: stringOrEmpty(kept.draft), sent } : NOTHING
    return this.#kept
  }

  get draft() {
    return this.#read().draft
  }

  get sent() {
    return this.#read().sent
  }

  #keep(kept: Kept) {
    this.#kept = kept
    this.#stored = JSON.stringify(kept)
    this.storage?.setItem(this.name, this.#stored)
    this.onChange()
  }

  write(draft: string): void {
    this.#keep({ sent: this.sent, draft })
  }

  #newWords(text: string, sentAt: number): SentWords {
    return { key: crypto.randomUUID(), text, sentAt, requestIds: [], window: this.window }
  }

  /** The draft leaves the field. */
  sendDraft(): SentWords {
    const words = this.#newWords(this.draft.trim(), Date.now())
    this.#keep({ draft: '', sent: [...this.sent, words] })
    return words
  }

  /** Words that are about to leave the place where they waited. */
  hold(text: string, sentAt: number): SentWords {
    const words = this.#newWords(text, sentAt)
    this.#keep({ draft: this.draft, sent: [...this.sent, words] })
    return words
  }

  carriedBy(key: string, requestId: string): void {
    const sent = this.sent.map((words) =>
      words.key === key ? { ...words, requestIds: [...words.requestIds, requestId] } : words,
    )
    this.#keep({ draft: this.draft, sent })
  }

  /** The service has them. */
  settle(key: string): void {
    this.#keep({ draft: this.draft, sent: this.sent.filter((words) => words.key !== key) })
  }

  /** They are back in the field, before whatever was written since. */
  giveBack({ key, text }: SentWords): void {
    const draft = [text, this.draft].filter((written) => written.trim() !== '').join('\n')
    this.#keep({ draft, sent: this.sent.filter((words) => words.key !== key) })
  }
}
