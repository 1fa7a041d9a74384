/*
 * Translates one line of a run's stream into a new state plus events for the run, its message and
 * the side channel. applyRunFrame first drops repeated lines by stream number, then picks a rule
 * by event name; info and data lines go on to further rules of their own. Rules read the state and
 * return changes instead of writing to it. What earlier lines named, such as the request id, the
 * model and the reserved answer rows, decides how later ones are read, so each call needs the
 * state the last one returned.
 */
import { receiptOfStep } from '@quendal/data/changes/receipts/steps'
import { ownValue } from '@quendal/kit/own-value'
import { fieldOf, isFiniteNumber, isPlainRecord, stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'
import { type FrameRunEvent, type OperationStatus, USER_REQUEST_OPERATION } from '../run/events'
import type { RunJob, RunRetry, RunUsage } from '../run/state'
import type { RunStreamEnvelope } from '../streams/envelope'
import type { ToolEventName, TurnEvent } from '../turn/events'
import type { ServerRecord } from '../turn/state'
import { readBlockEvent } from './blocks'
import { sideEventsOf } from './side-events'
import type { FrameResult, RunFrameState } from './state'

/** What one line of the stream means: the changes of the state, and the events for the run and for its message. */
interface Read {
  readonly state?: Partial<RunFrameState>
  readonly run?: readonly FrameRunEvent[]
  readonly message?: readonly TurnEvent[]
}

/**
 * Undefined means that the line holds nothing usable. It is still counted and still offered to the
 * side events.
 */
type Rule = (data: ServerRecord, state: RunFrameState) => Read | undefined

/**
 * Trimming only decides whether there is text; what is returned keeps its spaces, so " a " stays "
 * a " and "  " becomes null.
 */
const filled = (value: unknown) => (stringOrEmpty(value).trim() === '' ? null : stringOrEmpty(value))
const recordOf = (value: unknown): ServerRecord | null => (isPlainRecord(value) ? value : null)
const numberOf = (value: unknown) => (isFiniteNumber(value) ? value : null)
const textsOf = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((item) => typeof item === 'string') : []

const told = (...message: readonly TurnEvent[]): Read => ({ message })
const ran = (...run: readonly FrameRunEvent[]): Read => ({ run })

const PHASE_WORDS: Readonly<Record<string, string>> = {
  connected: 'Connected',
  processing: 'Planning…',
  generating: 'Generating…',
  using_tools: 'Using tools…',
  persisting: 'Saving…',
  searching: 'Searching…',
  scraping: 'Reading pages…',
  analyzing: 'Analyzing…',
  synthesizing: 'Synthesizing…',
  retrying: 'Retrying…',
  executing: 'Executing…',
}

/**
 * Typed as unknown so that includes() takes whatever the server sent, while satisfies still checks
 * the names against the type.
 */
const TOOL_EVENTS: readonly unknown[] = [
  'tool_started',
  'tool_progress',
  'tool_step',
  'tool_result_preview',
  'tool_completed',
  'tool_error',
  'tool_delegated',
] satisfies readonly ToolEventName[]

const JOBS: Readonly<Record<string, { readonly kind: RunJob['kind']; readonly thing: string }>> = {
  image_generating: { kind: 'image', thing: 'an image' },
  video_generating: { kind: 'video', thing: 'a video' },
  audio_generating: { kind: 'audio', thing: 'audio' },
}

const SUB_AGENT = 'sub_agent'
const OPERATION_STATUSES: readonly unknown[] = ['success', 'failed', 'cancelled'] satisfies readonly OperationStatus[]

/** Whether the line is about the run's own conversation, as far as that is known. */
const isOwn = (conversationId: unknown, state: RunFrameState) =>
  state.conversationId === null || conversationId === state.conversationId

/**
 * Only the empty string is left out. A delta of spaces or a line break belongs to the text, so
 * filled() would lose it here.
 */
const textDelta =
  (type: 'text' | 'reasoning_text'): Rule =>
  ({ text }) =>
    typeof text === 'string' && text !== '' ? told({ type, delta: text }) : undefined

function readUsage(result: unknown): RunUsage | null {
  const total = recordOf(fieldOf(result, 'total_usage'))
  const timing = recordOf(fieldOf(result, 'timing_stats'))
  const toolCallStats = recordOf(fieldOf(result, 'tool_call_stats'))
  const reason = fieldOf(result, 'finish_reason')
  const finishReason = typeof reason === 'string' ? reason : null
  // No usage is reported unless at least one of the four parts is there; the parts that are
  // missing become null in the result.
  if (!total && !timing && finishReason === null && !toolCallStats) return null
  // Seconds become whole milliseconds below, so 0.8126 turns into 813. A missing time stays null
  // and doesn't become 0.
  const firstToken = numberOf(timing?.first_token_seconds)
  return {
    total: recordOf(total?.total),
    byModel: recordOf(total?.by_model),
    timing,
    firstTokenMs: firstToken === null ? null : Math.round(firstToken * 1000),
    finishReason,
    toolCallStats,
  }
}

function readCompletion(data: ServerRecord): Read | undefined {
  const [operation, operationId] = [filled(data.operation), filled(data.operation_id)]
  // All three are required, and the status has to be a known one; this check is what makes the
  // cast on the next line hold.
  if (!operation || !operationId || !OPERATION_STATUSES.includes(data.status)) return undefined
  const status = data.status as OperationStatus
  const message = textFieldOf(data.result, 'error')
  const metadataStatus = textFieldOf(fieldOf(data.result, 'metadata'), 'status')
  const usage = readUsage(data.result)
  return {
    run: [
      {
        type: 'settled',
        operation,
        operationId,
        status,
        ...(message && { message }),
        ...(metadataStatus && { metadataStatus }),
        ...(usage && { usage }),
      },
    ],
    message: operation === SUB_AGENT ? [{ type: 'child_run', phase: 'close', operationId, status }] : [],
  }
}

function readReserved(data: ServerRecord, state: RunFrameState): Read | undefined {
  const id = filled(data.record_id)
  if (!id) return undefined
  // The first reserved request id is kept for the run. A later one, even with another id, changes
  // nothing and isn't announced again.
  if (data.table === USER_REQUEST_OPERATION) {
    return state.requestId === null
      ? { state: { requestId: id }, run: [{ type: 'accepted', requestId: id }] }
      : undefined
  }
  const isAnswer = data.table === 'message' && fieldOf(data.metadata, 'role') === 'assistant'
  if (!isAnswer || !isOwn(fieldOf(data.parent_refs, 'conversation_id'), state)) return undefined
  // The set keeps a row that is reserved twice from being listed twice; the reserved event is sent
  // both times. readUpdate later reports a save only for ids in this list.
  const assistantRows = [...new Set([...state.assistantRows, id])]
  return { state: { assistantRows }, message: [{ type: 'reserved', rowId: id }] }
}

function readUpdate(data: ServerRecord, state: RunFrameState): Read | undefined {
  const id = filled(data.record_id)
  if (!id) return undefined
  if (data.table === USER_REQUEST_OPERATION && data.status === 'failed') {
    // A failure counts while the run's request is still unknown, or when the ids match. The
    // failure of another request is ignored.
    return state.requestId === null || state.requestId === id ? ran({ type: 'request_failed' }) : undefined
  }
  const isSaved = data.table === 'message' && data.status === 'active' && state.assistantRows.includes(id)
  return isSaved ? told({ type: 'saved', rowId: id }) : undefined
}

function readRetry(data: ServerRecord): Read {
  // Discarding goes with whichever state follows, so a recovered or cancelled retry can also throw
  // away the partial output.
  const discarded: readonly TurnEvent[] = data.discard_partial_output === true ? [{ type: 'discard' }] : []
  if (data.state === 'recovered') return { run: [{ type: 'retry_over' }], message: discarded }
  if (data.state === 'cancelled') return { run: [{ type: 'retry_cancelled' }], message: discarded }
  // Without next_attempt the number follows the failed one: failed_attempt 2 gives 3, and with
  // neither field it is 1. This number also stands in for a missing max_retries.
  const attempt = numberOf(data.next_attempt) ?? (numberOf(data.failed_attempt) ?? 0) + 1
  // Multiplied by 1000 below, so 12 becomes 12000; null is kept apart because null times 1000
  // would be 0.
  const retryAt = numberOf(data.retry_at)
  const [provider, errorType] = [filled(data.provider), filled(data.error_type)]
  // Only an explicit false takes an action away. When the permission is missing, the action is
  // offered as long as it has a text.
  const actionOf = (name: string, isAllowed: unknown) =>
    isAllowed === false ? null : textFieldOf(data.actions, name) || null
  const retry: RunRetry = {
    attempt,
    maxAttempts: numberOf(data.max_retries) ?? attempt,
    message: filled(data.user_message) ?? 'The model had a problem; trying again.',
    state: stringOrEmpty(data.state) || null,
    retryAt: retryAt === null ? null : retryAt * 1000,
    actions: { cancel: actionOf('cancel', data.can_cancel), retryNow: actionOf('retry_now', data.can_retry_now) },
    ...(provider && { provider }),
    ...(errorType && { errorType }),
  }
  return { run: [{ type: 'retrying', ...retry }], message: discarded }
}

/**
 * Looked up by the code of an info line, after JOBS has been tried; a code found in neither has no
 * effect on the run or its message.
 */
const INFO_RULES: Readonly<Record<string, Rule>> = {
  suspended_awaiting_client: ({ metadata }) =>
    ran({ type: 'awaiting_client', pendingCallIds: textsOf(fieldOf(metadata, 'pending_call_ids')) }),
  delegated_hold_waiting({ metadata }) {
    const [callId, actionRequestId, holdUntil] = ['call_id', 'action_request_id', 'until'].map((name) =>
      filled(fieldOf(metadata, name)),
    )
    // A hold is shown only when it waits for a person and names its call, its request and its end;
    // a partly filled one is dropped whole.
    if (fieldOf(metadata, 'reason') !== 'person' || !callId || !actionRequestId || !holdUntil) return undefined
    const name = textFieldOf(metadata, 'tool_name') || 'ask_person'
    return told({ type: 'tool_held', callId, name, actionRequestId, holdUntil })
  },
  usage_state({ user_message: words, metadata }) {
    const message = filled(words)
    return message
      ? ran({ type: 'usage_notice', message, usage: recordOf(fieldOf(metadata, 'usage')) ?? {} })
      : undefined
  },
  turn_step: readStep,
  initial_message: readStep,
  model_swapped({ user_message: words }) {
    const text = filled(words)
    return text ? told({ type: 'model_swap', text: text.trim() }) : undefined
  },
}

function readStep({ user_message: words }: ServerRecord): Read | undefined {
  const text = filled(words)
  return text ? ran({ type: 'step', text: text.trim() }) : undefined
}

function readInfo(data: ServerRecord, state: RunFrameState): Read | undefined {
  const code = stringOrEmpty(data.code)
  const job = ownValue(JOBS, code)
  if (!job) return ownValue(INFO_RULES, code)?.(data, state)
  // The line's own model comes first, then the one that an earlier context_analysis left in the
  // state. With neither, the step text leaves out the "with" part.
  const model = (filled(fieldOf(data.metadata, 'model')) ?? state.model) || null
  const text = `Generating ${job.thing}${model ? ` with ${model}` : ''}`
  return ran({ type: 'job', job: { kind: job.kind, model } }, { type: 'step', text })
}

/** Tried in this order. */
const DATA_RULES: readonly Rule[] = [
  (data) => {
    // A payload that isn't a complete block event gives undefined here, and the rules below get
    // their turn.
    const event = readBlockEvent(data)
    return event && told(event)
  },
  ({ content_ir: value }, { frames }) => {
    const kind = isPlainRecord(value) ? filled(value.__kind) : null
    if (!kind || !isPlainRecord(value)) return undefined
    // The id takes the number of lines counted so far, this one included, so two such blocks in
    // one run don't share an id: the seventh line gives progress_content_ir_7.
    return told({ type: 'content_ir', block: { blockId: `progress_content_ir_${frames}`, kind, value } })
  },
  (data) =>
    stringOrEmpty(data.kind).startsWith('directive_apply.') && filled(data.directive)
      ? told({ type: 'directive', receipt: data })
      : undefined,
  ({ type, run_id: id, mandate_key: key, checkpoint_id: checkpoint, inputs, message }) => {
    const runId = filled(id)
    if (type !== 'mandate_input_required' || !runId) return undefined
    return ran({
      type: 'parked_for_input',
      runId,
      mandateKey: stringOrEmpty(key) || null,
      checkpointId: stringOrEmpty(checkpoint) || null,
      inputs: Array.isArray(inputs) ? inputs : [],
      message: stringOrEmpty(message) || null,
    })
  },
  (data) =>
    data.type === 'page_changes' && typeof data.nothing_changed === 'boolean'
      ? told({ type: 'page_changes', record: data })
      : undefined,
  (data) =>
    data.type === 'context_receipt' && Array.isArray(data.rows)
      ? told({ type: 'context_receipt', receipt: data })
      : undefined,
]

/**
 * Looked up with ownValue, so an event called "toString" finds no rule instead of a method
 * inherited from Object.
 */
const RULES: Readonly<Record<string, Rule>> = {
  chunk: textDelta('text'),
  reasoning_chunk: textDelta('reasoning_text'),
  // Starting to reason clears the step text with null; stopping leaves the step alone and tells
  // only the message.
  reasoning({ state }) {
    if (state !== 'started' && state !== 'stopped') return undefined
    return { run: state === 'started' ? [{ type: 'step', text: null }] : [], message: [{ type: 'reasoning', state }] }
  },
  phase(data) {
    const phase = filled(data.phase)
    if (!phase) return undefined
    // An unknown phase clears the step text, while the message still gets the phase under its raw
    // name.
    return { run: [{ type: 'step', text: ownValue(PHASE_WORDS, phase) ?? null }], message: [{ type: 'phase', phase }] }
  },
  tool_event(data) {
    const [callId, name] = [filled(data.call_id), filled(data.tool_name)]
    if (!TOOL_EVENTS.includes(data.event) || !callId || !name) return undefined
    // The timestamp is compared with null further down because 0 is a valid number, which a plain
    // truth test would drop.
    const [message, timestamp, more] = [filled(data.message), numberOf(data.timestamp), recordOf(data.data)]
    return told({
      type: 'tool',
      event: data.event as ToolEventName,
      callId,
      name,
      ...(message && { message }),
      ...(timestamp !== null && { timestamp }),
      ...(more && { data: more }),
    })
  },
  resource_changed(data) {
    const carried = receiptOfStep(data)
    return carried ? told({ type: 'tool_receipt', callId: carried.callId, receipt: carried.receipt }) : undefined
  },
  init(data) {
    const [operation, operationId] = [filled(data.operation), filled(data.operation_id)]
    if (!operation || !operationId) return undefined
    const run = [{ type: 'operation', operation, operationId }] as const
    // A sub-agent also opens a child run in the message; readCompletion closes it under the same
    // operationId.
    if (operation !== SUB_AGENT) return { run }
    const label = textFieldOf(data.metadata, 'label') || null
    const childConversationId = textFieldOf(data.metadata, 'conversation_id') || null
    return { run, message: [{ type: 'child_run', phase: 'open', operationId, label, childConversationId }] }
  },
  completion: readCompletion,
  end(data) {
    const reason = filled(data.reason)
    return ran({ type: 'ended', ...(reason && { reason }) })
  },
  error(data) {
    // Since typeof null is "object", null is ruled out separately below, and the event then has no
    // details field.
    const { details } = data
    return ran({
      type: 'error',
      kind: filled(data.error_type) ?? filled(data.code) ?? 'server_error',
      message: filled(data.user_message) ?? filled(data.message) ?? 'The server could not finish the reply.',
      ...(typeof details === 'object' && details !== null && { details }),
      midStream: true,
    })
  },
  record_reserved: readReserved,
  record_update: readUpdate,
  warning: (data) => (filled(data.code) ? told({ type: 'warning', warning: data }) : undefined),
  context_analysis({ model: named }, state) {
    const model = filled(named)
    // Naming the same model again changes nothing. A new one is only stored, for readInfo to use,
    // and sends no event.
    return model && model !== state.model ? { state: { model } } : undefined
  },
  info: readInfo,
  injection_consumed(data, state) {
    if (!isOwn(data.conversation_id, state) || !Array.isArray(data.items)) return undefined
    // One line can deliver several messages. Hidden items, other kinds and items without text each
    // give an empty list, which flatMap removes; visibility is assumed unless it is explicitly
    // false.
    return told(
      ...data.items.flatMap((item: unknown): TurnEvent[] => {
        const text = filled(fieldOf(item, 'text'))
        const isVisible = fieldOf(item, 'is_visible_to_user') !== false
        if (!isPlainRecord(item) || !isVisible || item.kind !== 'user_message' || !text) return []
        return [{ type: 'delivered', text, messageId: textFieldOf(item, 'message_id') || null }]
      }),
    )
  },
  data(data, state) {
    for (const rule of DATA_RULES) {
      const read = rule(data, state)
      if (read) return read
    }
    return undefined
  },
  // isOwn accepts anything while the run's conversation is unknown, so the string check is needed
  // to turn away lines that name no conversation.
  context_state: (data, state) =>
    typeof data.conversation_id === 'string' && isOwn(data.conversation_id, state)
      ? told({ type: 'context_state', state: data })
      : undefined,
  context_trimmed: (data, state) =>
    typeof data.conversation_id === 'string' && isOwn(data.conversation_id, state)
      ? told({ type: 'context_trimmed', trim: data })
      : undefined,
  citation({ citation, block_index: index }) {
    return isPlainRecord(citation) ? told({ type: 'citation', citation, blockIndex: numberOf(index) }) : undefined
  },
  provider_retry: readRetry,
}

/** When one of these follows an error, the answer has gone on. */
const OUTPUT = new Set<TurnEvent['type']>([
  'text',
  'tool',
  'reasoning',
  'reasoning_text',
  'block_open',
  'block_grow',
  'reasoning_open',
  'reasoning_grow',
  'content_ir',
  'delivered',
])

export function initialFrameState(conversationId: string | null, requestId: string | null = null): RunFrameState {
  return { conversationId, requestId, assistantRows: [], applied: new Map(), frames: 0 }
}

/** The state after the line's number was noted; undefined when the line has come before. */
function counted(state: RunFrameState, { stream_id: id, stream_seq: seq }: RunStreamEnvelope) {
  const frames = state.frames + 1
  // Lines without both stream fields can't be compared, so they are counted and let through each
  // time.
  if (id === undefined || seq === undefined) return { ...state, frames }
  const last = state.applied.get(id)
  // Numbers have to rise within one stream but may skip: after 5, another 5 or a 4 is dropped and
  // 7 is taken. Other streams have their own last number.
  if (last !== undefined && seq <= last) return undefined
  // The map is copied, so a state that the caller still holds keeps its own numbers.
  return { ...state, frames, applied: new Map(state.applied).set(id, seq) }
}

/** Reads one line of a run's stream. Whatever the line holds, nothing here throws. */
export function applyRunFrame(state: RunFrameState, envelope: RunStreamEnvelope): FrameResult {
  const noted = counted(state, envelope)
  // The very same state object comes back, so a repeated line doesn't even raise the frame count.
  if (!noted) return { state, run: [], message: [], side: [] }
  // The rule sees the state after counting. Data that isn't a plain record is read as an empty
  // one, and an event without a rule yields no changes.
  const {
    state: changes,
    run = [],
    message = [],
  } = ownValue(RULES, envelope.event)?.(recordOf(envelope.data) ?? {}, noted) ?? {}
  const next = { ...noted, ...changes }
  const side = sideEventsOf(envelope, next.conversationId)
  // The error is held until output follows. This return comes first, so a line that carries an
  // error is never itself taken for the sign that the answer went on.
  if (run.some(({ type }) => type === 'error')) return { state: { ...next, errorHeld: true }, run, message, side }
  if (!next.errorHeld || !message.some(({ type }) => OUTPUT.has(type))) return { state: next, run, message, side }
  // "output" goes ahead of the line's own run events and clears the mark, so further output after
  // the same error doesn't repeat it.
  return { state: { ...next, errorHeld: false }, run: [{ type: 'output' }, ...run], message, side }
}
