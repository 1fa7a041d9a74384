import type { InboxLine } from '@quendal/intelligence/queue'
import { type PageStorage, storedJson } from '@quendal/kit/page-storage'
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'

const PLACES = ['field', 'underway', 'returning', 'arrived', 'returned'] as const

/**
 * Where a message is: in the field, on its way to the service, or being taken back from there. Those that arrived or are
 * back in the field are remembered for a while, since another window may still show them where they were.
 */
export type Place = (typeof PLACES)[number]

/** A message that a person has written, until the service certainly has it. */
export interface KeptMessage {
  readonly id: string
  readonly text: string
  readonly place: Place
  /** When it was begun. The field shows its texts in this order. */
  readonly at: number
  /** The window that looks after it, as long as that is open. */
  readonly window: string
  /** The turns that have carried it. */
  readonly requestIds: readonly string[]
  /** Since when it was being put into the inbox. */
  readonly queuedAt?: number
  /** The line of the inbox that holds it. */
  readonly lineId?: string
  /** What the page said before the field, which may be about another record the next time. */
  readonly saidBefore?: string
}

/** The text of the field, and the messages that it is made of. */
export interface Field {
  readonly text: string
  readonly ids: readonly string[]
}

const SETTLED_KEPT_MS = 120_000

const isSettled = ({ place }: KeptMessage) => place === 'arrived' || place === 'returned'

/** The message is on its way, there or back. */
export const isMoving = ({ place }: KeptMessage) => place === 'underway' || place === 'returning'

const isKeptMessage = (value: unknown): value is KeptMessage =>
  isRecord(value) &&
  ['id', 'text', 'window'].every((name) => typeof value[name] === 'string') &&
  PLACES.some((place) => place === value.place) &&
  isFiniteNumber(value.at) &&
  Array.isArray(value.requestIds)

const settled = (message: KeptMessage, place: 'arrived' | 'returned'): KeptMessage => ({
  ...message,
  place,
  text: '',
  at: Date.now(),
})

function fieldOf(messages: readonly KeptMessage[]): Field {
  const written = messages.filter(({ place }) => place === 'field').toSorted((one, other) => one.at - other.at)
  const texts = written.map(({ text }) => text)
  const text = texts.length > 1 ? texts.filter((one) => one.trim() !== '').join('\n') : (texts[0] ?? '')
  return { text, ids: written.map(({ id }) => id) }
}

/**
 * What a person has written in a chat, until the service has it. All windows of the chat share it.
 *
 * There is one record for each message, and a message moves from place to place in one write. So a window that closes in
 * between leaves it in exactly one place, and two windows that give the same message back do so once.
 */
export class KeptWords {
  #messages: readonly KeptMessage[] = []
  /** As it was stored when it was last read or written. */
  #stored: string | null = null

  constructor(
    private readonly storage: PageStorage | undefined,
    readonly name: string,
    private readonly window: string,
    private readonly onChange: () => void = () => {},
  ) {}

  /** Another window may have changed them. */
  get messages(): readonly KeptMessage[] {
    const stored = this.storage?.getItem(this.name) ?? null
    if (stored === null || stored === this.#stored) return this.#messages
    this.#stored = stored
    const kept = storedJson(this.storage, this.name)
    this.#messages = Array.isArray(kept) ? kept.filter(isKeptMessage) : []
    return this.#messages
  }

  get field(): Field {
    return fieldOf(this.messages)
  }

  find(id: string): KeptMessage | undefined {
    return this.messages.find((message) => message.id === id)
  }

  #keep(messages: readonly KeptMessage[]) {
    const isFresh = (message: KeptMessage) => !isSettled(message) || Date.now() - message.at < SETTLED_KEPT_MS
    this.#messages = messages.filter(isFresh)
    const stored = JSON.stringify(this.#messages)
    try {
      this.storage?.setItem(this.name, stored)
      this.#stored = stored
    } catch (failure) {
      // The storage is full, so the words last only until this window closes.
      this.#stored = this.storage?.getItem(this.name) ?? null
      console.error("[kept-words] a chat's words could not be kept past a reload", failure)
    }
    this.onChange()
  }

  newMessage(text: string, place: Place, more: Partial<KeptMessage> = {}): KeptMessage {
    return { id: crypto.randomUUID(), text, place, at: Date.now(), window: this.window, requestIds: [], ...more }
  }

  /** The person has changed the field. What has come back since it was shown stays. Answers what is shown now. */
  write(text: string, shown: Field = this.field, more: Pick<KeptMessage, 'saidBefore'> = {}): Field {
    const messages = this.messages
    const isShown = ({ id, place }: KeptMessage) => place === 'field' && shown.ids.includes(id)
    const first = messages.find(isShown)
    const others = messages.filter((message) => !isShown(message))
    const written = { ...(first ?? this.newMessage(text, 'field')), text, window: this.window, ...more }
    this.#keep(text === '' ? others : [...others, written])
    return { text, ids: text === '' ? [] : [written.id] }
  }

  /**
   * What is shown of the field's text leaves it as one message. Nothing when there is none, as when another window has just
   * sent it.
   */
  send(shown: Field = this.field): KeptMessage | undefined {
    const { text, ids } = fieldOf(this.messages.filter(({ id }) => shown.ids.includes(id)))
    if (text.trim() === '') return undefined
    const message = this.newMessage(text.trim(), 'underway', { saidBefore: this.find(ids[0] ?? '')?.saidBefore })
    this.#keep([...this.messages.filter(({ id }) => !ids.includes(id)), message])
    return message
  }

  /** From now on, this window looks after the message. */
  takeOver(message: KeptMessage): void {
    this.change(message.id, [message.place], { window: this.window })
  }

  /**
   * A line is about to leave the inbox, and its words are kept here until they are elsewhere. The message that had become
   * this line is part of the same record from now on.
   */
  takeOut({ id: lineId, content: { text }, created_at: createdAt }: InboxLine): KeptMessage {
    const isSame = (one: KeptMessage) =>
      one.lineId === lineId || (one.place === 'underway' && one.queuedAt !== undefined && one.text === text)
    const at = Date.parse(createdAt) || Date.now()
    const message = this.newMessage(text, 'returning', { id: idOfLine(lineId), lineId, at })
    const same = this.messages.find(isSame)
    this.#keep([...this.messages.filter((one) => one !== same && one.id !== message.id), message])
    return message
  }

  /** Changes the message, if it is still in one of these places. */
  change(id: string, from: readonly Place[], changes: Partial<KeptMessage>): boolean {
    const message = this.find(id)
    if (!message || !from.includes(message.place)) return false
    this.#keep(this.messages.map((one) => (one === message ? { ...one, ...changes } : one)))
    return true
  }

  carriedBy(id: string, requestId: string): void {
    const { requestIds = [] } = this.find(id) ?? {}
    this.change(id, ['underway', 'returning'], { requestIds: [...requestIds, requestId] })
  }

  /** It is back in the field, before whatever was written since. */
  giveBack(id: string): void {
    const message = this.find(id)
    if (!message || !isMoving(message)) return
    const { text, at, saidBefore } = message
    const others = this.messages.filter((one) => one !== message)
    this.#keep([...others, settled(message, 'returned'), this.newMessage(text, 'field', { at, saidBefore })])
  }

  /** What this window has in the field goes to another one, behind what is there. */
  moveField(other: KeptWords): void {
    const isMoved = ({ place, window }: KeptMessage) => place === 'field' && window === this.window
    const moved = this.messages.filter(isMoved)
    if (moved.length === 0) return
    other.#keep([...other.messages, ...moved])
    this.#keep(this.messages.filter((message) => !isMoved(message)))
  }

  /** The service has it, maybe as a line of the inbox. */
  arrived(id: string, lineId?: string): void {
    const message = this.find(id)
    if (!message || !isMoving(message)) return
    const line = lineId === undefined ? message : { ...message, lineId }
    this.#keep(this.messages.map((one) => (one === message ? settled(line, 'arrived') : one)))
  }
}

/** The words of a line in the inbox are kept under this id, so that all windows mean the same record. */
export const idOfLine = (lineId: string) => `line ${lineId}`
