import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'
import type { Lives } from '../lives'
import type { Step } from './script'

interface PendingCall {
  readonly conversation_id: string
  readonly user_request_id: string
  readonly call_id: string
  readonly tool_name: string
  readonly arguments: Readonly<Record<string, unknown>>
  readonly execution_authorization: null
  /** Until then it is kept for the page that started the run. */
  readonly held_until: string | null
}

interface Claim {
  readonly page: string
  readonly until: number
}

type ClaimState = 'claimed' | 'elsewhere' | 'held' | 'gone'

/** The tool calls of a conversation that a page has to answer. One page at a time holds each. */
export class ToolCalls {
  pending: PendingCall[] = []
  readonly #claims = new Map<string, Claim>()
  #events: { readonly event: string; readonly data: object }[] = []

  constructor(
    private readonly conversation: string,
    private readonly lives: Pick<Lives, 'toolLease' | 'toolHold'>,
  ) {}

  forget(): void {
    this.pending = []
    this.#events = []
    this.#claims.clear()
  }

  /** Adds the call, and returns the line that tells the pages. */
  ask(requestId: string, { tool, arguments: given }: Extract<Step, { kind: 'call' }>) {
    const holdUntil = new Date(Date.now() + this.lives.toolHold * 1000).toISOString()
    const call: PendingCall = {
      conversation_id: this.conversation,
      user_request_id: requestId,
      call_id: `call-${crypto.randomUUID()}`,
      tool_name: tool,
      arguments: given,
      execution_authorization: null,
      held_until: holdUntil,
    }
    this.pending.push(call)
    const data = { arguments: given, execution_authorization: null, hold: { until: holdUntil } }
    const delegated = { event: 'tool_delegated', call_id: call.call_id, tool_name: tool, data }
    return { event: 'tool_event', data: delegated }
  }

  #claimOf(callId: string): Claim | undefined {
    const claim = this.#claims.get(callId)
    return claim && claim.until > Date.now() ? claim : undefined
  }

  /** `takesOver` says that the page did not start the run. */
  claim(callId: string, page: string, takesOver: boolean): ClaimState {
    const call = this.pending.find(({ call_id: id }) => id === callId)
    if (!call) return 'gone'
    const claim = this.#claimOf(callId)
    if (claim && claim.page !== page) return 'elsewhere'
    if (!claim && takesOver && Date.parse(call.held_until ?? '') > Date.now()) return 'held'
    this.#claims.set(callId, { page, until: Date.now() + this.lives.toolLease * 1000 })
    return 'claimed'
  }

  release(callIds: readonly unknown[], page: string): void {
    for (const call of this.pending) {
      if (!callIds.includes(call.call_id) || this.#claims.get(call.call_id)?.page !== page) continue
      this.#claims.delete(call.call_id)
      // The page that it was kept for has gone.
      this.pending = this.pending.map((one) => (one === call ? { ...one, held_until: null } : one))
    }
  }

  /** Undefined when the call isn't pending any more. */
  answer(result: unknown, page: string | undefined): 'taken' | 'claimed_elsewhere' | undefined {
    const callId = textFieldOf(result, 'call_id')
    const call = this.pending.find(({ call_id: id }) => id === callId)
    if (!call) return undefined
    const claim = this.#claimOf(callId)
    if (claim && claim.page !== page) return 'claimed_elsewhere'
    this.pending = this.pending.filter((one) => one !== call)
    const event = fieldOf(result, 'is_error') === true ? 'tool_error' : 'tool_completed'
    const message = textFieldOf(result, 'error_message')
    const data = { result: fieldOf(result, 'output'), answered_by: 'client' }
    const told = { event, call_id: callId, tool_name: call.tool_name, timestamp: Date.now() / 1000, data }
    this.#events.push({ event: 'tool_event', data: { ...told, ...(message && { message }) } })
    return 'taken'
  }

  /** The lines that tell how the calls went. */
  takeEvents() {
    const events = this.#events
    this.#events = []
    return events
  }
}
