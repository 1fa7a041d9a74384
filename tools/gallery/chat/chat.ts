import { idOfLine, type KeptMessage, KeptWords } from '@quendal/agents-ui/kept-words/kept-words'
import { apiOverTransport } from '@quendal/backend'
import { OrvekApiError } from '@quendal/backend/wire'
import { createRunEngine, type RunEngine } from '@quendal/intelligence/engine'
import { onPageBack } from '@quendal/intelligence/follow'
import { createInboxClient, type InboxLine, waitingLines } from '@quendal/intelligence/queue'
import { openRunOf } from '@quendal/intelligence/queue/conversation-runs'
import { createRunStore, isTerminalPhase, type RunStore } from '@quendal/intelligence/run'
import { createTurnStore, type TurnStore } from '@quendal/intelligence/turn'
import { withSignals } from '@quendal/kit/joined-signals'
import { createListeners } from '@quendal/kit/listeners'
import { messageOf } from '@quendal/kit/message-of'
import { nap } from '@quendal/kit/nap'
import { fieldOf } from '@quendal/kit/unknown-value'
import { type Answer, type ChatOptions, type ChatSnapshot, UNREAD_CHAT } from './chat-snapshot'
import { MessageRecovery } from './message-recovery'
import { askedOf, KeptQuestion } from './question'
import { askingRunOf, brokenOffOf, type ChatService, liveRunOf, readActivity, readSavedChat } from './saved-chat'

type SendMode = 'after-current' | 'steer'

const LOOK_AGAIN_MS = 5000
const ASK_AGAIN_MS = 1000
const REFUSALS_TAKEN = 5
const STOP_LOST = "The Stop didn't reach the agent. Press it again."

/**
 * One chat in one window, without its page. Whatever happens to the window or the network, what a person wrote is with
 * the service once, or in the field.
 */
export class Chat {
  readonly engine: RunEngine
  readonly #options: ChatOptions
  readonly #window = crypto.randomUUID()
  /** The name under which the chat's words are stored. */
  readonly #name: string
  readonly #words: KeptWords
  readonly #question: KeptQuestion
  readonly #service: ChatService
  readonly #listeners = createListeners('A view of the chat threw')
  readonly #closing = new AbortController()
  readonly #leavePage = onPageBack(() => void this.refresh())
  readonly #recovery: MessageRecovery
  /** The runs of which this window has asked why they wait. */
  readonly #lookedInto = new Set<string>()
  #snapshot: ChatSnapshot
  /** What the field showed when the person last saw it. */
  #field
  #refreshing: Promise<void> | undefined
  #isStale = false
  #timer: ReturnType<typeof setTimeout> | undefined

  constructor(options: ChatOptions) {
    const { transport, person, organizationId, conversationId, storage, readMessages, surface } = options
    this.#options = options
    const name = `quendal.chat.${person}.${conversationId}`
    this.#name = name
    this.#words = new KeptWords(storage, name, this.#window, () => this.#show({}))
    this.#question = new KeptQuestion(storage, `${name}.question`)
    this.#field = this.#words.field
    const news = { words: this.#readWords, chat: () => void this.refresh() }
    options.windows?.enter(this.#window, name, news, this.#closing.signal)
    const context = () => ({ userId: person, organizationId })
    this.engine = createRunEngine({ transport, context, followDrops: {}, surface, ...options.engine })
    const inbox = createInboxClient({ api: apiOverTransport(transport, organizationId), organizationId })
    this.#service = { transport, conversationId, inbox, readMessages }
    this.#snapshot = { ...UNREAD_CHAT, draft: this.#field.text }
    inbox.subscribe(() => {
      const waiting = this.#snapshot.waiting.filter(({ id }) => !inbox.left().has(id))
      if (waiting.length < this.#snapshot.waiting.length) this.#show({ waiting })
    })
    const isElsewhere = async ({ window }: KeptMessage) =>
      window !== this.#window && (await options.windows?.isOpen(window)) === true
    this.#recovery = new MessageRecovery(this.#words, this.#service, isElsewhere, this.#closing.signal)
    void this.refresh()
  }

  getSnapshot = (): ChatSnapshot => this.#snapshot

  subscribe = this.#listeners.subscribe

  get isAnswering(): boolean {
    const { answer } = this.#snapshot
    return answer !== null && !isTerminalPhase(answer.run.getSnapshot().phase)
  }

  get #isClosed() {
    return this.#closing.signal.aborted
  }

  #show(changes: Partial<ChatSnapshot>) {
    this.#field = this.#words.field
    this.#snapshot = { ...this.#snapshot, draft: this.#field.text, ...changes }
    this.#listeners.tell()
  }

  /** Another window has changed the words. */
  #readWords = () => {
    if (this.#words.field.text !== this.#snapshot.draft) this.#show({})
  }

  write(draft: string): void {
    this.#words.write(draft, this.#field)
    if (this.#snapshot.notice !== null) this.#show({ notice: null, canRetry: false })
  }

  /** Sends the draft: as a turn, or behind or into the answer that is being written. */
  async send(mode: SendMode = 'after-current'): Promise<void> {
    const message = this.#words.send()
    if (!message) return
    this.#show({ notice: null, canRetry: false })
    await this.#alone(message.id, () => (this.isAnswering ? this.#queue(message, mode) : this.#ask(message, mode)))
    // When sending has failed, the message may be back in the field by now.
    if (this.#snapshot.notice !== null && this.#words.find(message.id)?.place === 'returned')
      this.#show({ canRetry: true })
  }

  async #alone(id: string, work: () => Promise<void>) {
    await this.#recovery.alone(id, work).catch((failure: unknown) => this.#show({ notice: messageOf(failure) }))
    this.#tellOthers()
    await this.refresh()
  }

  #tellOthers() {
    if (!this.#isClosed) this.#options.windows?.tell(this.#window, this.#name)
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

  /**
   * Whether the message has to wait: for an answer, for the tools of some page, or for what was said before. Another
   * window may know of them, so the service is asked, for as long as there is no network.
   */
  async #mustWait(
    isFirst: boolean,
    signal: AbortSignal,
  ): Promise<{ readonly wait: boolean; readonly exists: boolean }> {
    for (let refusals = 0; ; ) {
      try {
        const { exists, lines, runs } = await readActivity(this.#service)
        return { exists, wait: openRunOf(runs) !== null || (!isFirst && waitingLines(lines).length > 0) }
      } catch (failure) {
        if (failure instanceof OrvekApiError) refusals += failure.status < 500 ? REFUSALS_TAKEN : 1
        // When the service refuses to say, the message is sent all the same: its answer then tells the reason.
        if (refusals >= REFUSALS_TAKEN) return { exists: this.#snapshot.messages.length > 0, wait: false }
        await nap(ASK_AGAIN_MS, signal)
      }
    }
  }

  async #ask(message: KeptMessage, mode: SendMode, isFirst = false): Promise<void> {
    const { id, text } = message
    const { conversationId, agent, turn } = this.#options
    const [run, answerStore] = [createRunStore(), createTurnStore()]
    const stopped = new AbortController()
    const usual = this.#answerOf(run, answerStore, text)
    let isSent = false
    const stop = async () => (isSent ? usual.stop() : stopped.abort())
    const answer: Answer = { ...usual, stop }
    this.#show({ answer, asked: null })
    const hide = () => this.#snapshot.answer === answer && this.#show({ answer: null })

    const signals = [stopped.signal, this.#closing.signal]
    const state = await withSignals(signals, (either) => this.#mustWait(isFirst, either)).catch(() => null)
    if (this.#isClosed) return
    if (state === null || stopped.signal.aborted) {
      this.#words.giveBack(id)
      hide()
      return
    }
    if (state.wait) {
      hide()
      return this.#queue(message, mode)
    }

    isSent = true
    const { withdrawn, withdrawUnknown } = await this.engine.send({
      conversationId: state.exists ? conversationId : null,
      newConversationId: conversationId,
      agent,
      text,
      runStore: run,
      messageStore: answerStore,
      takesBackStoppedTurn: true,
      ...(turn && { turn: turn() }),
      signal: this.#closing.signal,
      onSent: ({ requestId }) => this.#words.carriedBy(id, requestId),
      onAccepted: () => this.#tellOthers(),
      // Written down before the service hears of it, so that a window that closes now doesn't lose the words.
      onTakingBack: () => this.#words.change(id, ['underway'], { place: 'returning' }),
    })
    if (withdrawn) this.#words.giveBack(id)
    if (this.#isClosed) return
    if (!withdrawn && !withdrawUnknown) this.#words.change(id, ['returning'], { place: 'underway' })
    this.#noteQuestion(run)
    const { problem, limitStop } = run.getSnapshot()
    this.#show({ notice: problem?.message ?? limitStop?.detail ?? limitStop?.label ?? null })
  }

  #noteQuestion(run: Answer['run']) {
    const { parkedForInput, requestId } = run.getSnapshot()
    if (parkedForInput && requestId) this.#question.keep(askedOf(parkedForInput, requestId))
  }

  async #queue({ id, text }: KeptMessage, mode: SendMode): Promise<void> {
    const { inbox, conversationId } = this.#service
    const onPosting = () => void this.#words.change(id, ['underway'], { queuedAt: Date.now() })
    const posted = await inbox[mode === 'steer' ? 'steer' : 'queue'](conversationId, text, { onPosting })
    if (posted.ok) {
      this.#words.arrived(id, posted.injectionId)
      return
    }
    const failed = inbox.local(conversationId).findLast((line) => line.state === 'failed' && line.text === text)
    if (failed) inbox.dismiss(failed.localId)
    if (posted.isRefused) this.#words.giveBack(id)
    this.#show({ notice: failed?.error ?? null })
  }

  /** Answers what the agent has asked. */
  async answer(values: Readonly<Record<string, string>>): Promise<void> {
    const { conversationId, organizationId } = this.#options
    const { asked } = this.#snapshot
    if (!asked || asked.isSending) return
    const { requestId } = asked
    this.#show({ asked: { ...asked, isSending: true }, notice: null })
    const run = { requestId, parentRunId: requestId, conversationId, organizationId, mandateKey: null }
    let notice: string | null = null
    try {
      const { run: store, message, ...next } = await this.engine.answer({ ...run, values, initiation: 'user' })
      if (store && message) this.#show({ answer: { ...next, words: null, run: store, message }, asked: null })
      this.#tellOthers()
      await next.result()
      if (store) this.#noteQuestion(store)
    } catch (failure) {
      notice = messageOf(failure)
      this.#show({ asked: null })
    }
    await this.refresh()
    // Another window may have answered it meanwhile.
    if (notice !== null && this.#snapshot.asked?.requestId === requestId) this.#show({ notice })
  }

  /** Stops the answer. What waits for its end comes back into the field. */
  async stop(): Promise<void> {
    const { answer, waiting } = this.#snapshot
    const stopping = answer?.stop().catch(() => this.isAnswering && this.#show({ notice: STOP_LOST }))
    await Promise.all([stopping, this.takeBack(waiting.filter(({ delivery }) => delivery === 'turn_end'))])
  }

  /** Puts lines that wait for the agent back into the field. */
  async takeBack(lines: readonly InboxLine[]): Promise<void> {
    const { inbox } = this.#service
    // A view may still show what has left the inbox by now.
    await Promise.all(lines.filter(({ id }) => !inbox.left().has(id)).map((line) => this.#takeOut(line, 'withdrawn')))
  }

  /** Takes a line out of the inbox, unless another window is doing so. */
  async #takeOut(line: InboxLine, reason: 'withdrawn' | 'handed_on'): Promise<void> {
    if (this.#words.find(idOfLine(line.id))) return
    const message = this.#words.takeOut(line)
    const { id } = message
    await this.#alone(id, async () => {
      const { inbox, conversationId } = this.#service
      const how = await inbox.withdraw(conversationId, line.id, reason).catch((failure: unknown) => {
        // Somebody else was quicker, and has the words.
        if (fieldOf(failure, 'status') === 404) return 'already_delivered'
        throw failure
      })
      if (how === 'already_delivered') this.#words.arrived(id)
      else if (reason === 'withdrawn') this.#words.giveBack(id)
      else if (this.#words.change(id, ['returning'], { place: 'underway', lineId: undefined }) && !this.#isClosed) {
        await this.#ask(message, 'after-current', true)
      }
    })
  }

  /** Reads the chat as it is saved, which has the last word, and looks after all that is still open. */
  refresh(): Promise<void> {
    if (this.#isClosed) return Promise.resolve()
    this.#isStale = true
    this.#refreshing ??= this.#refreshAll().finally(() => {
      this.#refreshing = undefined
    })
    return this.#refreshing
  }

  async #refreshAll() {
    while (this.#isStale && !this.#isClosed) {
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
    if (!this.#isClosed) this.#timer = setTimeout(() => void this.refresh(), LOOK_AGAIN_MS)
  }

  async #look() {
    // Listed before the chat is read: a message that moves in between might be missing in both places, and would seem
    // lost.
    const atRest = this.#recovery.unsettled()
    const saved = await readSavedChat(this.#service)
    for (const message of atRest) await this.#recovery.settle(message, saved)
    const open = this.#recovery.unsettled()
    // Looked at again later, since the window that looks after these messages may close before they have arrived.
    if (open.length > 0) this.#lookLater()
    if (this.#isClosed) return

    const { messages, lines, runs } = saved
    const { left } = this.#service.inbox
    const waiting = waitingLines(lines).filter(({ id }) => !left().has(id))
    const unconfirmed = open.map(({ text }) => text)
    const read = { messages, brokenOff: brokenOffOf(saved), waiting, unconfirmed, isRead: true }
    if (this.isAnswering) return this.#show(read)
    const live = liveRunOf(saved)
    const notice = this.#snapshot.notice === STOP_LOST ? null : this.#snapshot.notice
    this.#show({ ...read, notice, ...(live === null && { answer: null }) })
    this.#showQuestion(askingRunOf(saved))
    if (live !== null) void this.#join(live)
    else if (runs.owed.length > 0) await this.#answerTools()
    // Nobody is left to hand these lines to the agent. The first one becomes a turn.
    else if (waiting[0]) void this.#takeOut(waiting[0], 'handed_on')
  }

  #showQuestion(requestId: string | null) {
    const { asked } = this.#snapshot
    if (requestId === null) {
      this.#question.forget()
      if (asked) this.#show({ asked: null })
      return
    }
    if (asked?.requestId === requestId) return
    const kept = this.#question.of(requestId)
    if (kept) this.#show({ asked: kept })
    else void this.#findOutWhy(requestId)
  }

  /**
   * The agent waits, and this window doesn't know for what. Either no window was open when it asked, or the page that
   * has answered its tool calls was closed before it could go on.
   */
  async #findOutWhy(requestId: string) {
    if (this.#lookedInto.has(requestId)) return
    this.#lookedInto.add(requestId)
    const { conversationId, organizationId } = this.#options
    const [runStore, messageStore] = [createRunStore(), createTurnStore()]
    const run = { conversationId, requestId, organizationId }
    const { signal } = this.#closing
    await this.engine.rejoin({ runStore, messageStore, run, firstJoin: true, observeOnly: true, signal })
    this.#noteQuestion(runStore)
    if (this.#question.of(requestId)) await this.refresh()
    else if (!this.isAnswering && !this.#isClosed) await this.#answerTools({ requestId })
  }

  /** The window was opened while the agent was answering, or has lost the answer. */
  async #join(requestId: string) {
    const { conversationId, organizationId } = this.#options
    const [runStore, messageStore] = [createRunStore(), createTurnStore()]
    const run = { conversationId, requestId, organizationId }
    const { signal } = this.#closing
    const joined = this.engine.rejoin({ runStore, messageStore, run, firstJoin: true, signal })
    this.#show({ answer: this.#answerOf(runStore, messageStore, null) })
    await joined
    this.#noteQuestion(runStore)
    // One that was given up is looked for again a little later.
    if (runStore.getSnapshot().phase === 'failed') this.#lookLater()
    else await this.refresh()
  }

  /** Goes on with the tool calls that the agent still waits for, such as those of a window that was closed. */
  async #answerTools(resume?: { readonly requestId: string }) {
    const { conversationId } = this.#options
    const [runStore, messageStore] = [createRunStore(), createTurnStore()]
    const open = () => ({ runStore, messageStore })
    const { signal } = this.#closing
    const opened = await this.engine.replayPending({ conversationId, open, signal, ...(resume && { resume }) })
    if (!opened) return this.#lookLater()
    this.#show({ answer: this.#answerOf(runStore, messageStore, null) })
    opened.done.finally(() => {
      this.#tellOthers()
      return this.refresh()
    })
  }

  close(): void {
    this.#closing.abort(new Error('The chat was closed.'))
    clearTimeout(this.#timer)
    this.#leavePage()
  }
}
