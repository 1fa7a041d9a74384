import type { Lives } from '../lives'
import { answerTo } from './answers'
import { Run } from './run'
import type { Step } from './script'
import { ToolCalls } from './tool-calls'

interface Message {
  readonly id: string
  readonly role: 'user' | 'assistant'
  readonly text: string
  /** The turn that it belongs to. */
  readonly request_id: string
}

export interface InboxItem {
  readonly injection_id: string
  readonly kind: string
  text: string
  status: 'pending' | 'delivered'
  readonly source: 'user'
  readonly delivery: 'turn_end' | 'next_boundary'
  readonly is_visible_to_user: boolean
  readonly queued_at: string
  readonly metadata: null
}

const endsParagraph = (step: Step) => step.kind === 'text' && step.text.includes('\n\n')

/** One person's chat with an agent. It has one run at a time. */
export class Conversation {
  messages: Message[] = []
  inbox: InboxItem[] = []
  readonly runs: Run[] = []
  readonly toolCalls: ToolCalls
  /** What the agent says to a message. A job answers in its own way. */
  answerTo: (message: string) => readonly Step[] = answerTo
  /** The answer that the last message alone has. */
  #ownAnswer: readonly Step[] | undefined
  /** What follows when the page has answered the tool calls of this run. */
  #parked: { readonly run: Run; readonly steps: readonly Step[] } | undefined

  constructor(
    readonly id: string,
    readonly person: string,
    /** A conversation that isn't kept is nowhere to be read. */
    readonly isKept: boolean,
    private readonly lives: Lives,
  ) {
    this.toolCalls = new ToolCalls(id, lives)
  }

  get openRun(): Run | undefined {
    return this.runs.find(({ isLive }) => isLive)
  }

  /** A turn with this message; without one, the last message is answered again. `answer` is for this message alone. */
  startTurn(requestId: string, message: string | null, answer?: readonly Step[]): Run {
    const run = this.#newRun(requestId)
    this.#parked = undefined
    this.toolCalls.forget()
    if (message === null) {
      const last = this.messages.findLastIndex(({ role }) => role === 'user')
      this.messages = this.messages.slice(0, last + 1)
    } else {
      this.#say('user', message, requestId)
      this.#ownAnswer = answer
    }
    const asked = message ?? this.messages.at(-1)?.text ?? ''
    run.begin()
    void this.#answer(run, this.#ownAnswer ?? this.answerTo(asked))
    return run
  }

  #newRun(requestId: string, continued = 0): Run {
    const run = new Run({ requestId, conversationId: this.id, continued }, this.lives)
    this.runs.push(run)
    return run
  }

  /** Goes on with a turn whose tool calls were answered; says why not when it cannot. */
  resume(): Run | 'resume_conflict' | 'outstanding_delegated_calls' | 'not_resumable' {
    if (this.openRun) return 'resume_conflict'
    if (!this.#parked) return 'not_resumable'
    if (this.toolCalls.pending.length > 0) return 'outstanding_delegated_calls'
    const { run: parked, steps } = this.#parked
    this.#parked = undefined
    parked.status = 'completed'
    const run = this.#newRun(parked.facts.requestId, parked.facts.continued + 1)
    run.begin()
    for (const event of this.toolCalls.takeEvents()) run.send(event)
    void this.#answer(run, steps)
    return run
  }

  #say(role: Message['role'], text: string, requestId: string, id: string = crypto.randomUUID()) {
    this.messages.push({ id, role, text, request_id: requestId })
    return id
  }

  async #answer(run: Run, steps: readonly Step[]) {
    let isLive = await this.#play(run, steps)
    for (let next = this.#take(); isLive && next; next = this.#take()) isLive = await this.#handOver(run, next)
    this.#save(run)
    if (isLive) run.complete()
  }

  #save(run: Run) {
    const { id, text } = run.saveRow()
    if (text !== '') this.#say('assistant', text, run.facts.requestId, id)
  }

  /** Between two paragraphs, a message that was sent to steer the agent is handed to it. */
  async #play(run: Run, steps: readonly Step[]): Promise<boolean> {
    for (let from = 0; from < steps.length; ) {
      if (steps[from]?.kind === 'call') return this.#park(run, steps.slice(from))
      const next = steps.findIndex((step, at) => at >= from && (endsParagraph(step) || steps[at + 1]?.kind === 'call'))
      const to = next === -1 ? steps.length : next + 1
      if (!(await run.play(steps.slice(from, to)))) return false
      from = to
      const steering = this.#take('next_boundary')
      if (steering) return this.#handOver(run, steering)
    }
    return true
  }

  #park(run: Run, steps: readonly Step[]): false {
    const end = steps.findIndex(({ kind }) => kind !== 'call')
    const calls = steps.slice(0, end === -1 ? steps.length : end)
    for (const call of calls) if (call.kind === 'call') run.send(this.toolCalls.ask(run.facts.requestId, call))
    this.#parked = { run, steps: steps.slice(calls.length) }
    this.#save(run)
    run.park(this.toolCalls.pending.map((call) => call.call_id))
    return false
  }

  #take(delivery?: InboxItem['delivery']): InboxItem | undefined {
    return this.inbox.find(
      (item) => item.status === 'pending' && item.kind === 'user_message' && (!delivery || item.delivery === delivery),
    )
  }

  async #handOver(run: Run, item: InboxItem): Promise<boolean> {
    this.#save(run)
    this.#ownAnswer = undefined
    item.status = 'delivered'
    const messageId = this.#say('user', item.text, item.injection_id)
    const items = [{ kind: 'user_message', text: item.text, message_id: messageId }]
    run.send({ event: 'injection_consumed', data: { conversation_id: this.id, items } })
    run.reserveRow()
    return this.#play(run, this.answerTo(item.text))
  }

  /** The last turns, or those before the turn of this request. */
  messagesOf(count: number, before: string | undefined) {
    const end = before === undefined ? -1 : this.messages.findIndex((message) => message.request_id === before)
    const earlier = end === -1 ? this.messages : this.messages.slice(0, this.#beginOfTurn(end))
    const begins = earlier.flatMap(({ role }, at) => (role === 'user' ? [at] : []))
    const from = begins.at(-count) ?? 0
    return { messages: earlier.slice(from), has_earlier: from > 0 }
  }

  #beginOfTurn(at: number): number {
    return this.messages.slice(0, at + 1).findLastIndex(({ role }) => role === 'user')
  }

  /** Takes the turn's messages out, and returns their ids. */
  withdraw(requestId: string): string[] {
    const [taken, left] = [true, false].map((is) =>
      this.messages.filter((one) => (one.request_id === requestId) === is),
    )
    this.messages = left ?? []
    return (taken ?? []).map(({ id }) => id)
  }
}
