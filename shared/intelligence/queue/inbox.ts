import { forgetOnPersonChange } from '@quendal/auth/custody/person-change'
import type { BackendApi } from '@quendal/backend'
import { OrvekApiError } from '@quendal/backend/wire'
import { createListeners } from '@quendal/kit/listeners'
import { nap } from '@quendal/kit/nap'
import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'
import { isOfService } from '../requests'
import { withRoom } from '../streams'
import { type Delivery, INBOX_OPERATIONS, type InboxLine, readInboxLines, waitingLines } from './inbox-lines'

const TAKEN_LINE_SHOWN_MS = 10_000
/** How long to wait before a request that got no answer is looked after. */
const LOST_ANSWER_WAITS_MS: readonly number[] = [1000, 2000, 4000, 8000]
/** By how much the service's clock may be behind the page's. */
const CLOCK_SKEW_MS = 5000

const UNCHECKED = "This chat couldn't be checked, so nothing was sent. Try again."

/** A message that this page is putting into the inbox. */
export interface LocalInboxLine {
  readonly localId: string
  readonly conversationId: string
  readonly text: string
  readonly delivery: Delivery
  readonly state: 'sending' | 'failed'
  readonly error: string | null
  readonly sentAt: number
  /** Known as soon as the service has it. */
  readonly injectionId?: string
  /** The line that this one stands in for. */
  readonly replaces?: string
}

export interface PostOptions {
  readonly kind?: 'system_message'
  /** The message is posted only after this has ended. */
  readonly after?: Promise<unknown>
  readonly requestId?: string
  readonly onPosting?: () => void
}

export type Posted =
  | { readonly ok: true; readonly injectionId: string; readonly runActive: boolean | null }
  | {
      readonly ok: false
      /** The service has answered that it doesn't take the line. */
      readonly isRefused?: true
    }

export type Withdrawn = 'withdrawn' | 'already_delivered'

interface InboxGateVerdict {
  readonly allowed: boolean
  readonly userMessage?: string
}

export interface InboxClientOptions {
  readonly api: BackendApi | (() => Promise<BackendApi>)
  readonly organizationId?: string | null
  readonly gate?: (conversationId: string) => InboxGateVerdict | Promise<InboxGateVerdict>
}

const NO_LINES: readonly LocalInboxLine[] = Object.freeze([])

function inboxSendError(failure: unknown): string {
  if (failure instanceof OrvekApiError && failure.status === 404) {
    return 'This conversation is no longer available. Open a current conversation and try again.'
  }
  return (failure instanceof Error && failure.message) || 'Failed to send'
}

const isAnswered = (failure: unknown): failure is OrvekApiError => failure instanceof OrvekApiError

/** Messages for an agent that is still answering: they wait with the service until it has time for them. */
export class InboxClient {
  #lines: readonly LocalInboxLine[] = []
  #left: ReadonlySet<string> = new Set()
  /** When a line was first sent, also when it is sent again. */
  readonly #firstSentAt = new Map<string, number>()
  readonly #listeners = createListeners('intelligence: an inbox listener threw; the others were still told')
  /** The conversations whose lines are being taken out. */
  readonly #busy = new Set<string>()
  #counter = 0

  constructor(private readonly options: InboxClientOptions) {
    // A page can live on with another person, who must not find these words.
    forgetOnPersonChange(this, (client) => {
      client.#left = new Set()
      client.#firstSentAt.clear()
      client.#setLines([])
    })
  }

  queue = (conversationId: string, text: string, options?: PostOptions) =>
    this.#post(conversationId, text, 'turn_end', options)

  steer = (conversationId: string, text: string, options?: PostOptions) =>
    this.#post(conversationId, text, 'next_boundary', options)

  /** False when the agent has the message already. */
  async edit(conversationId: string, injectionId: string, text: string): Promise<boolean> {
    const refusal = await this.#refusal(conversationId)
    if (refusal !== null) throw new Error(refusal)
    const path = { conversation_id: conversationId, injection_id: injectionId }
    try {
      await (await this.#api()).call(INBOX_OPERATIONS.edit, { path, body: { text } }, this.#organization)
      return true
    } catch (failure) {
      if (fieldOf(failure, 'status') === 409) return false
      throw failure
    }
  }

  /**
   * Takes a line out. When an answer is lost it asks again, since the words may only go another way once the line is
   * certainly out. That it isn't there any more then means that the first request took it.
   */
  async withdraw(
    conversationId: string,
    injectionId: string,
    reason: 'withdrawn' | 'handed_on' = 'withdrawn',
  ): Promise<Withdrawn> {
    const path = { conversation_id: conversationId, injection_id: injectionId }
    let wasLost = false
    for (const wait of [...LOST_ANSWER_WAITS_MS, null]) {
      try {
        await (await this.#api()).call(INBOX_OPERATIONS.cancel, { path, query: { reason } }, this.#organization)
        return this.#hasLeft(injectionId, 'withdrawn')
      } catch (failure) {
        const status = fieldOf(failure, 'status')
        if (status === 409) return this.#hasLeft(injectionId, 'already_delivered')
        if (status === 404 && wasLost) return this.#hasLeft(injectionId, 'withdrawn')
        if (isAnswered(failure) || wait === null) throw failure
        wasLost = true
        await nap(wait)
      }
    }
    throw new Error('unreachable')
  }

  /** Has a waiting message handed over within the answer that is going on. */
  async steerNow(conversationId: string, line: InboxLine): Promise<Posted | Withdrawn> {
    const { id, content } = line
    const withdrawn = await this.withdraw(conversationId, id, 'handed_on')
    if (withdrawn !== 'withdrawn') return withdrawn
    return this.#post(conversationId, content.text, 'next_boundary', { replaces: id })
  }

  /** Sends a failed line again, unless the service has it after all. */
  async retry(localId: string): Promise<Posted> {
    const line = this.#lines.find((one) => one.localId === localId)
    if (!line) return { ok: false }
    this.#change(localId, { state: 'sending', error: null, sentAt: Date.now() })
    try {
      const found = await this.#find(line)
      if (found) return this.#taken(line, found, null)
    } catch (failure) {
      // Nobody knows whether the line is there, so it must not be sent a second time.
      if (!isAnswered(failure)) return this.#failed(localId, failure)
    }
    return this.#send(line, {})
  }

  dismiss(localId: string): void {
    this.#firstSentAt.delete(localId)
    this.#setLines(this.#lines.filter((line) => line.localId !== localId))
  }

  /**
   * Sends the first waiting line another way, when no run is left to take it. What can't be sent goes back into the
   * inbox, or else stays here as a failed line.
   */
  async deliverStranded(
    conversationId: string,
    lines: readonly InboxLine[],
    send: (text: string) => unknown,
    onGone?: (id: string) => void,
  ): Promise<string | null> {
    return this.#alone(conversationId, null, async () => {
      const line = waitingLines(lines).find(({ id }) => !this.#left.has(id))
      if (!line) return null
      const { text } = line.content
      if ((await this.#takeOut(conversationId, line)) !== 'withdrawn') {
        onGone?.(line.id)
        return null
      }
      try {
        await send(text)
        return text
      } catch (failure) {
        console.error('intelligence: a waiting message could not be sent; it waits in the inbox again', failure)
        await this.#post(conversationId, text, line.delivery)
        return null
      }
    })
  }

  /** Gives the messages that wait for the answer's end back to the person. Those that were taken out are always given. */
  async returnQueued(
    conversationId: string,
    lines: readonly InboxLine[],
    compose: (texts: readonly string[]) => unknown,
  ): Promise<void> {
    await this.#alone(conversationId, undefined, async () => {
      const texts: string[] = []
      try {
        for (const line of waitingLines(lines)) {
          if (line.delivery !== 'turn_end' || this.#left.has(line.id)) continue
          if ((await this.#takeOut(conversationId, line, 'withdrawn')) === 'withdrawn') texts.push(line.content.text)
        }
      } finally {
        if (texts.length > 0) compose(texts)
      }
    })
  }

  /** All lines of the inbox, also those that the agent has by now. */
  lines = (conversationId: string): Promise<InboxLine[]> => this.#read(conversationId)

  async waiting(conversationId: string): Promise<InboxLine[]> {
    return waitingLines(await this.#read(conversationId))
  }

  local(conversationId: string): readonly LocalInboxLine[] {
    const lines = this.#lines.filter((line) => line.conversationId === conversationId)
    return lines.length > 0 ? lines : NO_LINES
  }

  left = (): ReadonlySet<string> => this.#left

  subscribe = this.#listeners.subscribe

  get #organization() {
    const { organizationId } = this.options
    return organizationId ? { organizationId } : {}
  }

  async #api(): Promise<BackendApi> {
    const { api } = this.options
    return typeof api === 'function' ? api() : api
  }

  #tell() {
    this.#listeners.tell()
  }

  #setLines(lines: readonly LocalInboxLine[]) {
    this.#lines = lines
    this.#tell()
  }

  #change(localId: string, changes: Partial<LocalInboxLine>) {
    this.#setLines(this.#lines.map((line) => (line.localId === localId ? { ...line, ...changes } : line)))
  }

  #hasLeft(injectionId: string, how: Withdrawn): Withdrawn {
    this.#left = new Set([...this.#left, injectionId])
    this.#tell()
    return how
  }

  /** One of these at a time for each conversation. */
  async #alone<Answer>(conversationId: string, otherwise: Answer, work: () => Promise<Answer>): Promise<Answer> {
    if (this.#busy.has(conversationId)) return otherwise
    this.#busy.add(conversationId)
    try {
      return await work()
    } finally {
      this.#busy.delete(conversationId)
    }
  }

  /** When nobody can tell whether the line is out, its words stay here. A retry then looks for it first. */
  async #takeOut(
    conversationId: string,
    line: InboxLine,
    reason: 'withdrawn' | 'handed_on' = 'handed_on',
  ): Promise<Withdrawn> {
    try {
      return await this.withdraw(conversationId, line.id, reason)
    } catch (failure) {
      if (!isAnswered(failure)) {
        const { delivery, content, created_at: createdAt } = line
        const kept = this.#newLine(conversationId, content.text, delivery)
        this.#firstSentAt.set(kept.localId, Date.parse(createdAt) || kept.sentAt)
        this.#change(kept.localId, { state: 'failed', error: inboxSendError(failure) })
      }
      throw failure
    }
  }

  async #read(conversationId: string): Promise<InboxLine[]> {
    const path = { conversation_id: conversationId }
    return readInboxLines(await (await this.#api()).call(INBOX_OPERATIONS.list, { path }, this.#organization))
  }

  async #refusal(conversationId: string): Promise<string | null> {
    const { gate } = this.options
    if (!gate) return null
    try {
      const verdict = await gate(conversationId)
      return verdict.allowed ? null : (verdict.userMessage ?? UNCHECKED)
    } catch {
      // No details are logged, since the sentence says all that the person can do.
      return UNCHECKED
    }
  }

  #newLine(conversationId: string, text: string, delivery: Delivery, replaces?: string): LocalInboxLine {
    this.#counter += 1
    const localId = `local-${this.#counter}`
    const sentAt = Date.now()
    const known = { localId, conversationId, text, delivery, sentAt, ...(replaces && { replaces }) }
    const line: LocalInboxLine = { ...known, state: 'sending', error: null }
    this.#firstSentAt.set(localId, sentAt)
    this.#setLines([...this.#lines, line])
    return line
  }

  async #post(
    conversationId: string,
    text: string,
    delivery: Delivery,
    { replaces, ...options }: PostOptions & { readonly replaces?: string } = {},
  ): Promise<Posted> {
    if (options.kind === 'system_message') return this.#postNote(conversationId, text, delivery, options)
    return this.#send(this.#newLine(conversationId, text, delivery, replaces), options)
  }

  async #enqueue(conversationId: string, body: object, requestId?: string): Promise<unknown> {
    const path = { conversation_id: conversationId }
    const options = { ...this.#organization, ...(requestId && { requestId }) }
    const api = await this.#api()
    const given = { path, body: { ...body, initiation: 'user' } }
    return withRoom(() => api.call(INBOX_OPERATIONS.enqueue, given, options))
  }

  async #postNote(conversationId: string, text: string, delivery: Delivery, options: PostOptions): Promise<Posted> {
    await options.after?.catch(() => {})
    const refusal = await this.#refusal(conversationId)
    if (refusal !== null) {
      console.warn('intelligence: a system note was not sent:', refusal)
      return { ok: false }
    }
    try {
      const body = { kind: 'system_message', text, delivery }
      const answer = await this.#enqueue(conversationId, body, options.requestId)
      return { ok: true, injectionId: textFieldOf(answer, 'injection_id'), runActive: isRunActive(answer) }
    } catch (failure) {
      console.error('intelligence: a system note could not be held for the run', failure)
      return { ok: false }
    }
  }

  async #send(line: LocalInboxLine, { after, requestId, onPosting }: PostOptions): Promise<Posted> {
    const { localId, conversationId, text, delivery } = line
    await after?.catch(() => {})
    try {
      const refusal = await this.#refusal(conversationId)
      if (refusal !== null) throw new Error(refusal)
      await this.#api()
      onPosting?.()
    } catch (failure) {
      return this.#failed(localId, failure)
    }
    try {
      const answer = await this.#enqueue(conversationId, { kind: 'user_message', text, delivery }, requestId)
      return this.#taken(line, textFieldOf(answer, 'injection_id'), isRunActive(answer))
    } catch (failure) {
      const found = isAnswered(failure) && isOfService(failure) ? undefined : await this.#lookFor(line)
      return found ? this.#taken(line, found, null) : this.#failed(localId, failure)
    }
  }

  #failed(localId: string, failure: unknown): Posted {
    this.#change(localId, { state: 'failed', error: inboxSendError(failure) })
    return { ok: false, ...(isAnswered(failure) && isOfService(failure) && { isRefused: true }) }
  }

  #taken({ localId }: LocalInboxLine, injectionId: string, runActive: boolean | null): Posted {
    this.#change(localId, { injectionId })
    setTimeout(() => this.dismiss(localId), TAKEN_LINE_SHOWN_MS)
    return { ok: true, injectionId, runActive }
  }

  /** The answer was lost, but the service may have the line. */
  async #lookFor(line: LocalInboxLine): Promise<string | undefined> {
    for (const wait of LOST_ANSWER_WAITS_MS) {
      await nap(wait)
      try {
        return await this.#find(line)
      } catch (failure) {
        if (isAnswered(failure)) return undefined
      }
    }
    return undefined
  }

  /** Finds the line in the service's inbox: one with the same words, which was queued after the first try. */
  async #find({ localId, conversationId, text }: LocalInboxLine): Promise<string | undefined> {
    const since = (this.#firstSentAt.get(localId) ?? Date.now()) - CLOCK_SKEW_MS
    const others = new Set(this.#lines.filter((one) => one.localId !== localId).map(({ injectionId }) => injectionId))
    const found = (await this.#read(conversationId)).findLast(
      ({ id, content, created_at: createdAt }) =>
        content.text === text && !others.has(id) && !this.#left.has(id) && Date.parse(createdAt) >= since,
    )
    return found?.id
  }
}

function isRunActive(answer: unknown): boolean | null {
  const active = fieldOf(answer, 'run_active')
  return typeof active === 'boolean' ? active : null
}

export const createInboxClient = (options: InboxClientOptions) => new InboxClient(options)
