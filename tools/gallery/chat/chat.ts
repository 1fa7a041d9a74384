import { apiOverTransport } from '@quendal/backend'
import type { OrvekTransport } from '@quendal/backend/transport'
import { createRunEngine, type RunEngine, type RunEngineOptions } from '@quendal/intelligence/engine'
import { onPageBack } from '@quendal/intelligence/follow'
import { createInboxClient, type InboxClient, type InboxLine } from '@quendal/intelligence/queue'
import { cancelRun } from '@quendal/intelligence/requests'
import { createRunStore, isTerminalPhase, type ParkedForInput, type RunStore } from '@quendal/intelligence/run'
import { requestAgentJson } from '@quendal/intelligence/streams'
import { createTurnStore, type ServerRecord, type TurnStore } from '@quendal/intelligence/turn'
import { createListeners } from '@quendal/kit/listeners'
import { messageOf } from '@quendal/kit/message-of'
import { pageWindow } from '@quendal/kit/page'
import type { PageStorage } from '@quendal/kit/page-storage'
import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'
import { KeptWords, type SentWords } from './kept-words'
import type { OpenWindows } from './open-windows'

export interface SavedMessage {
  readonly id: string
  readonly role: 'user' | 'assistant'
  readonly text: string
  readonly request_id: string
}

/** The answer that is being written. */
export interface Answer {
  /** What it answers, until the service has saved that. */
  readonly words: string | null
  readonly run: Pick<RunStore, 'getSnapshot' | 'subscribe'>
  readonly message: TurnStore
  stop(): Promise<void>
  /** While the provider of the model has a problem. */
  retryNow(): Promise<boolean>
  cancelRetry(): Promise<boolean>
}

export interface Asked {
  readonly requestId: string
  readonly message: string | null
  readonly inputs: readonly { readonly name: string; readonly label: string }[]
}

export interface ChatSnapshot {
  readonly draft: string
  readonly messages: readonly SavedMessage[]
  readonly answer: Answer | null
  /** Messages that wait for the agent. */
  readonly waiting: readonly InboxLine[]
  readonly notice: string | null
  /** What the agent asks the person, and waits for. */
  readonly asked: Asked | null
  /** The chat was read since the window is open. */
  readonly isRead: boolean
}

export interface ChatOptions {
  readonly transport: OrvekTransport
  readonly person: string
  readonly organizationId: string
  readonly conversationId: string
  readonly storage: PageStorage | undefined
  /** Without it, this window counts as the only one. */
  readonly windows?: OpenWindows
  readonly engine?: Partial<RunEngineOptions>
  /** What goes along with each message. */
  readonly turn?: () => ServerRecord
}

const LOOK_AGAIN_MS = 5000
/** By how much the clocks of page and service may differ. */
const CLOCK_SKEW_MS = 5000

interface SavedChat {
  readonly messages: readonly SavedMessage[]
  readonly open_request_id: string | null
}

const askedOf = ({ message, inputs }: ParkedForInput, requestId: string): Asked => ({
  requestId,
  message,
  inputs: inputs.map((input) => {
    const name = textFieldOf(input, 'name')
    return { name, label: textFieldOf(input, 'label') || name }
  }),
})

/**
 * One chat in one window. Whatever happens to the window or the network, what a person wrote is with the service once,
 * or in the field.
 */
export class Chat {
  readonly engine: RunEngine
  readonly #options: ChatOptions
  readonly #window = crypto.randomUUID()
  readonly #words: KeptWords
  readonly #inbox: InboxClient
  readonly #listeners = createListeners('A view of the chat threw')
  readonly #closing = new AbortController()
  readonly #leavePage = onPageBack(() => void this.refresh())
  /** How many parts of this window are moving these words right now. */
  readonly #moving = new Map<string, number>()
  #snapshot: ChatSnapshot
  #exists = false
  #refreshing: Promise<void> | undefined
  #isStale = false
  #isDelivering = false
  #timer: ReturnType<typeof setTimeout> | undefined

  constructor(options: ChatOptions) {
    const { transport, person, organizationId, conversationId, storage } = options
    this.#options = options
    this.#words = new KeptWords(storage, `gallery.chat.${person}.${conversationId}`, this.#window, () => this.#show({}))
    options.windows?.enter(this.#window, this.#closing.signal)
    pageWindow()?.addEventListener('storage', this.#readWords)
    this.engine = createRunEngine({
      transport,
      context: () => ({ userId: person, organizationId }),
      followDrops: {},
      surface: 'gallery',
      ...options.engine,
    })
    this.#inbox = createInboxClient({ api: apiOverTransport(transport, organizationId), organizationId })
    this.#snapshot = {
      draft: this.#words.draft,
      messages: [],
      answer: null,
      waiting: [],
      notice: null,
      asked: null,
      isRead: false,
    }
    this.#inbox.subscribe(() => {
      const waiting = this.#snapshot.waiting.filter(({ id }) => !this.#inbox.left().has(id))
      if (waiting.length < this.#snapshot.waiting.length) this.#show({ waiting })
    })
    void this.refresh()
  }

  getSnapshot = (): ChatSnapshot => this.#snapshot

  subscribe = this.#listeners.subscribe

  get isAnswering(): boolean {
    const { answer } = this.#snapshot
    return answer !== null && !isTerminalPhase(answer.run.getSnapshot().phase)
  }

  #show(changes: Partial<ChatSnapshot>) {
    this.#snapshot = { ...this.#snapshot, draft: this.#words.draft, ...changes }
    this.#listeners.tell()
  }

  write(draft: string): void {
    this.#words.write(draft)
    if (this.#snapshot.notice !== null) this.#show({ notice: null })
  }

  /** Sends the draft: as a turn, or behind or into the answer that is being written. */
  async send(mode: 'after-current' | 'steer' = 'after-current'): Promise<void> {
    if (this.#words.draft.trim() === '') return
    const words = this.#words.sendDraft()
    this.#show({ notice: null, asked: null })
    await this.#while(words, () => (this.isAnswering ? this.#queue(words, mode) : this.#ask(words)))
  }

  /** Another window has changed the draft. */
  #readWords = () => {
    if (this.#words.draft !== this.#snapshot.draft) this.#show({})
  }

  #beginMoving({ key }: SentWords) {
    this.#moving.set(key, (this.#moving.get(key) ?? 0) + 1)
  }

  #endMoving({ key }: SentWords) {
    const others = (this.#moving.get(key) ?? 0) - 1
    if (others > 0) this.#moving.set(key, others)
    else this.#moving.delete(key)
  }

  /** Nobody else settles these words meanwhile. */
  async #while(words: SentWords, work: () => Promise<void>) {
    this.#beginMoving(words)
    try {
      await work()
    } catch (failure) {
      this.#show({ notice: messageOf(failure) })
    } finally {
      this.#endMoving(words)
      await this.refresh()
    }
  }

  #answerOf(run: RunStore, message: TurnStore, words: string | null): Answer {
    return {
      words,
      run,
      message,
      stop: () => this.engine.stop(run),
      retryNow: () => this.engine.retryNow(run),
      cancelRetry: () => this.engine.cancelRetry(run),
    }
  }

  async #ask(words: SentWords): Promise<void> {
    const { conversationId } = this.#options
    const [run, message] = [createRunStore(), createTurnStore()]
    const answer = this.#answerOf(run, message, words.text)
    const sending = this.engine.send({
      conversationId: this.#exists ? conversationId : null,
      newConversationId: conversationId,
      agent: 'demo',
      text: words.text,
      runStore: run,
      messageStore: message,
      takesBackStoppedTurn: true,
      ...(this.#options.turn && { turn: this.#options.turn() }),
      signal: this.#closing.signal,
      onSent: ({ requestId }) => this.#words.carriedBy(words.key, requestId),
    })
    this.#show({ answer })
    const { withdrawn } = await sending
    if (withdrawn) this.#words.giveBack(words)
    const { problem, limitStop, parkedForInput, requestId } = run.getSnapshot()
    const asked = parkedForInput && requestId ? askedOf(parkedForInput, requestId) : null
    this.#show({ notice: problem?.message ?? limitStop?.detail ?? limitStop?.label ?? null, asked })
  }

  async #queue(words: SentWords, queue: 'after-current' | 'steer'): Promise<void> {
    const { conversationId } = this.#options
    const started = await this.engine.start({
      initiation: 'user',
      surfaceKey: 'gallery',
      conversationId,
      queue,
      input: { text: words.text },
      takesBackStoppedTurn: true,
      signal: this.#closing.signal,
      onSent: ({ requestId }) => this.#words.carriedBy(words.key, requestId),
    })
    if (started.kind === 'queued') return
    // The answer had just ended, so the message has become a turn of its own.
    const { run, message } = started
    if (!run || !message) return
    const { stop, retryNow, cancelRetry } = started
    this.#show({ answer: { words: words.text, run, message, stop, retryNow, cancelRetry } })
    await started.result()
  }

  /** Answers what the agent has asked. */
  async answer(values: Readonly<Record<string, string>>): Promise<void> {
    const { conversationId, organizationId } = this.#options
    const { asked } = this.#snapshot
    if (!asked) return
    const { requestId } = asked
    const run = { requestId, parentRunId: requestId, conversationId, organizationId, mandateKey: null }
    try {
      const { run: store, message, ...next } = await this.engine.answer({ ...run, values, initiation: 'user' })
      if (store && message) this.#show({ answer: { ...next, words: null, run: store, message }, asked: null })
      await next.result()
    } catch (failure) {
      this.#show({ notice: messageOf(failure) })
    }
    await this.refresh()
  }

  /** Stops the answer. What waits for its end comes back into the field. */
  async stop(): Promise<void> {
    const { answer, waiting } = this.#snapshot
    await answer?.stop().catch(() => this.#show({ notice: "The Stop didn't reach the agent. Press it again." }))
    await this.takeBack(waiting.filter(({ delivery }) => delivery === 'turn_end'))
  }

  async takeBack(given: readonly InboxLine[]): Promise<void> {
    // A view may still show what has left the inbox by now.
    const lines = given.filter(({ id }) => !this.#inbox.left().has(id))
    if (lines.length === 0) return
    const held = this.#hold(lines)
    try {
      await this.#inbox.returnQueued(
        this.#options.conversationId,
        lines.map((line) => ({ ...line, delivery: 'turn_end' })),
        (texts) => {
          for (const words of held) if (texts.includes(words.text)) this.#words.giveBack(words)
        },
      )
    } catch (failure) {
      this.#show({ notice: messageOf(failure) })
    } finally {
      for (const words of held) this.#endMoving(words)
      await this.refresh()
    }
  }

  /** Keeps the words of lines that are about to leave the inbox. */
  #hold(lines: readonly InboxLine[]): readonly SentWords[] {
    const held: SentWords[] = []
    for (const { content, created_at: at } of lines) {
      // The window may not have heard yet that its own words are waiting there.
      const known = this.#words.sent.find((words) => words.text === content.text && !held.includes(words))
      held.push(known ?? this.#words.hold(content.text, Date.parse(at) || Date.now()))
    }
    for (const words of held) this.#beginMoving(words)
    return held
  }

  /** Reads the chat as it is saved, which has the last word, and looks after all that is still open. */
  refresh(): Promise<void> {
    if (this.#closing.signal.aborted) return Promise.resolve()
    this.#isStale = true
    this.#refreshing ??= this.#refreshAll().finally(() => {
      this.#refreshing = undefined
    })
    return this.#refreshing
  }

  async #refreshAll() {
    while (this.#isStale && !this.#closing.signal.aborted) {
      this.#isStale = false
      clearTimeout(this.#timer)
      try {
        await this.#look()
      } catch {
        // There is no network, or the service has a hard time.
        this.#lookLater()
      }
    }
  }

  #lookLater() {
    clearTimeout(this.#timer)
    if (!this.#closing.signal.aborted) this.#timer = setTimeout(() => void this.refresh(), LOOK_AGAIN_MS)
  }

  async #read(): Promise<SavedChat> {
    const { transport, conversationId } = this.#options
    const request = { expectedErrorStatuses: [404] }
    try {
      const saved = (await requestAgentJson(transport, `/cx/conversations/${conversationId}`, request)) as SavedChat
      this.#exists = true
      return saved
    } catch (failure) {
      if (fieldOf(failure, 'status') === 404) return { messages: [], open_request_id: null }
      throw failure
    }
  }

  async #look() {
    const { conversationId } = this.#options
    // Words that move while the chat is being read may be in neither place of what was read.
    const atRest = this.#words.sent.filter(({ key }) => !this.#moving.has(key))
    const saved = await this.#read()
    const lines = this.#exists ? await this.#inbox.lines(conversationId) : []
    for (const words of atRest) {
      if (await this.#isSentElsewhere(words)) continue
      if (this.#words.sent.includes(words) && !this.#moving.has(words.key)) await this.#settle(words, saved, lines)
    }
    // The window that looks after the others may close before it is done.
    if (this.#words.sent.some(({ key }) => !this.#moving.has(key))) this.#lookLater()
    const { open_request_id: open, messages } = saved
    const waiting = await this.#inbox.waiting(conversationId).catch(() => [])
    if (this.isAnswering) {
      this.#show({ messages, waiting, isRead: true })
      return
    }
    this.#show({ messages, waiting, isRead: true, ...(open === null && { answer: null }) })
    if (open !== null) void this.#join(open)
    else if (waiting.length > 0) void this.#deliver(waiting)
    else if (this.#exists) await this.#answerTools()
  }

  async #isSentElsewhere({ window }: SentWords): Promise<boolean> {
    return window !== this.#window && (await this.#options.windows?.isOpen(window)) === true
  }

  /** Finds out where the words are. When they are nowhere, they come back. */
  async #settle(words: SentWords, { messages }: SavedChat, lines: readonly InboxLine[]) {
    const { key, text, sentAt, requestIds } = words
    const isSaved = (saved: readonly SavedMessage[]) => saved.some((message) => requestIds.includes(message.request_id))
    const isQueued = lines.some(
      ({ content, created_at: at }) => content.text === text && Date.parse(at) >= sentAt - CLOCK_SKEW_MS,
    )
    if (isSaved(messages) || isQueued) {
      this.#words.settle(key)
      return
    }
    // A request that is cancelled before it comes never runs, so the words can't arrive behind our back.
    for (const requestId of requestIds) await cancelRun(this.#options.transport, requestId)
    if (isSaved((await this.#read()).messages)) this.#words.settle(key)
    else this.#words.giveBack(words)
  }

  /** The window was opened while the agent was answering, or has lost the answer. */
  async #join(requestId: string) {
    const { conversationId, organizationId } = this.#options
    const [runStore, messageStore] = [createRunStore(), createTurnStore()]
    const answer = this.#answerOf(runStore, messageStore, null)
    const run = { conversationId, requestId, organizationId }
    const { signal } = this.#closing
    const joined = this.engine.rejoin({ runStore, messageStore, run, firstJoin: true, signal })
    this.#show({ answer })
    await joined
    // One that was given up is looked for again a little later.
    if (runStore.getSnapshot().phase === 'failed') this.#lookLater()
    else await this.refresh()
  }

  /** Goes on with the tool calls that the agent still waits for, such as those of a window that was closed. */
  async #answerTools() {
    const { conversationId } = this.#options
    const [runStore, messageStore] = [createRunStore(), createTurnStore()]
    const open = () => ({ runStore, messageStore })
    const opened = await this.engine.replayPending({ conversationId, open, signal: this.#closing.signal })
    if (!opened) return
    this.#show({ answer: this.#answerOf(runStore, messageStore, null) })
    opened.done.finally(() => this.refresh())
  }

  /** Nobody is left to hand these lines to the agent. The first one becomes a turn. */
  async #deliver(waiting: readonly InboxLine[]) {
    const first = waiting.find(({ id }) => !this.#inbox.left().has(id))
    if (!first || this.#isDelivering) return
    const known = this.#words.sent
    const [words] = this.#hold([first])
    if (!words) return
    this.#isDelivering = true
    const sent = await this.#inbox
      .deliverStranded(this.#options.conversationId, [first], () => void this.#while(words, () => this.#ask(words)))
      .catch((failure: unknown) => {
        // Another window was quicker, and has the words.
        if (fieldOf(failure, 'status') === 404 && !known.includes(words)) this.#words.settle(words.key)
        return null
      })
    this.#isDelivering = false
    this.#endMoving(words)
    if (sent === null) this.#lookLater()
  }

  close(): void {
    this.#closing.abort(new Error('The chat was closed.'))
    clearTimeout(this.#timer)
    this.#leavePage()
    pageWindow()?.removeEventListener('storage', this.#readWords)
  }
}
