import { nap } from '@quendal/kit/nap'
import { fieldOf, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import type { Lives } from '../lives'
import { Log } from './log'
import { filledIn, type Step } from './script'

type RunStatus = 'running' | 'waiting_input' | 'completed' | 'failed' | 'cancelled'

export interface RunLine {
  readonly event?: string
  readonly data?: unknown
  readonly e?: string
  readonly t?: string
  readonly stream_id: string
  readonly stream_seq: number
}

interface RunFacts {
  readonly requestId: string
  readonly conversationId: string
  /** How often the turn was continued before. Each time it has another stream. */
  readonly continued: number
}

const END_STATUS = new Map<unknown, RunStatus>([
  ['complete', 'completed'],
  ['cancelled', 'cancelled'],
  ['waiting_input', 'waiting_input'],
])

/** Below this a timer costs more than the wait. */
const SHORTEST_WAIT_MS = 4

/** One answer. It goes on without listeners, and keeps its lines for whoever comes back. */
export class Run {
  readonly log = new Log<RunLine>()
  readonly operationId = crypto.randomUUID()
  status: RunStatus = 'running'
  endedAt: number | null = null
  error: string | null = null
  /** The message that the answer is saved as, and what it holds so far. */
  row = { id: '', text: '', from: 0 }
  #stop = new AbortController()
  #pause = new AbortController()
  /** When the next line is due, by the pace. */
  #due = Date.now()

  constructor(
    readonly facts: RunFacts,
    private readonly lives: Pick<Lives, 'answerLine'>,
  ) {}

  get isLive() {
    return this.status === 'running'
  }

  get lastSeq() {
    return this.log.entries.length
  }

  send(line: Pick<RunLine, 'event' | 'data' | 'e' | 't'>): void {
    const { requestId, continued } = this.facts
    this.log.push({ ...line, stream_id: `stream-${requestId}-${continued}`, stream_seq: this.lastSeq + 1 })
    if (line.e === 'c') this.row.text += line.t
    const { event, data } = line
    if (event === 'chunk') this.row.text += textFieldOf(data, 'text')
    // The service drops what a failed attempt has written, and its readers do the same.
    if (event === 'provider_retry' && fieldOf(data, 'discard_partial_output') === true) this.row.text = ''
    if (event === 'error') this.error = textFieldOf(data, 'user_message') || textFieldOf(data, 'message')
    if (event === 'end') this.#end(END_STATUS.get(textFieldOf(data, 'reason')) ?? 'failed')
  }

  #end(status: RunStatus) {
    this.status = status
    this.endedAt = Date.now()
    this.log.end()
  }

  begin(): void {
    const { requestId } = this.facts
    this.send({ event: 'record_reserved', data: { table: 'user_request', record_id: requestId, ...this.#refs } })
    this.send({ event: 'phase', data: { phase: 'connected' } })
    this.send({ event: 'init', data: { operation: 'user_request', operation_id: this.operationId } })
    this.reserveRow()
    this.send({ event: 'phase', data: { phase: 'generating' } })
  }

  get #refs() {
    return { parent_refs: { conversation_id: this.facts.conversationId } }
  }

  /** What comes from now on belongs to a new message. */
  reserveRow(): void {
    this.row = { id: crypto.randomUUID(), text: '', from: this.lastSeq }
    const data = { table: 'message', record_id: this.row.id, metadata: { role: 'assistant' }, ...this.#refs }
    this.send({ event: 'record_reserved', data })
  }

  /** Tells that the message was saved, unless the run has ended. */
  saveRow() {
    const data = { table: 'message', record_id: this.row.id, status: 'active', ...this.#refs }
    if (this.isLive) this.send({ event: 'record_update', data })
    const { id, text } = this.row
    this.row.text = ''
    return { id, text }
  }

  /** Ends the stream until the page has answered these tool calls. */
  park(callIds: readonly string[]): void {
    const status = 'suspended_awaiting_client'
    this.send({ event: 'info', data: { code: status, metadata: { pending_call_ids: callIds } } })
    this.#settle('success', { metadata: { status } })
    this.send({ event: 'end', data: { reason: 'waiting_input' } })
  }

  /** Plays a script, at its pace. False when the run has ended on the way. */
  async play(steps: readonly Step[]): Promise<boolean> {
    const { requestId, conversationId } = this.facts
    const ids = () => ({
      request: requestId,
      conversation: conversationId,
      row: this.row.id,
      operation: this.operationId,
    })
    for (const step of steps) {
      if (step.kind === 'pause') await this.#wait(step.ms)
      else await this.#keepPace()
      if (!this.isLive) return false
      if (step.kind === 'text') this.send({ e: 'c', t: step.text })
      if (step.kind === 'line') {
        const line = filledIn(step.line, ids())
        if (isRecord(line)) this.send(line)
      }
    }
    return this.isLive
  }

  async #keepPace() {
    this.#due = Math.max(this.#due, Date.now() - 100) + this.lives.answerLine * 1000
    const wait = this.#due - Date.now()
    if (wait >= SHORTEST_WAIT_MS) await nap(wait, this.#stop.signal).catch(() => {})
  }

  async #wait(ms: number) {
    this.#pause = new AbortController()
    // A stop and "Retry now" both end the pause.
    await nap(ms, AbortSignal.any([this.#stop.signal, this.#pause.signal])).catch(() => {})
  }

  /** Ends the pause that the script is in. */
  goOn(): void {
    this.#pause.abort()
  }

  complete(): void {
    this.#settle('success', { finish_reason: 'stop', total_usage: { total: { output_tokens: this.lastSeq } } })
    this.send({ event: 'end', data: { reason: 'complete' } })
  }

  /** Keeps what the person had seen, when the page says how far that was. */
  cancel(seenSeq: number | null): void {
    if (!this.isLive) return
    if (seenSeq !== null) {
      const seen = this.log.entries.slice(this.row.from, seenSeq)
      this.row.text = seen.map(({ e, t = '' }) => (e === 'c' ? t : '')).join('')
    }
    this.#settle('cancelled', {})
    this.send({ event: 'end', data: { reason: 'cancelled' } })
    this.#stop.abort()
  }

  #settle(status: 'success' | 'cancelled', result: object) {
    const data = { operation: 'user_request', operation_id: this.operationId, status, result }
    this.send({ event: 'completion', data })
  }
}
