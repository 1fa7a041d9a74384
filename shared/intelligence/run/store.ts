/*
 * Turns the events of one run into a single immutable state and tells listeners when that state is
 * replaced. Each event passes a gate first: only a start is heard while no run is going, and an
 * error held from the middle of the stream may decide the outcome before the event itself is
 * looked at. What passes is reduced to a new state, or to the same object when nothing visible
 * changes. A second, private record remembers what later events depend on, such as the phase
 * before a drop.
 */
import { createListeners } from '@quendal/kit/listeners'
import { fieldOf } from '@quendal/kit/unknown-value'
import { readLimitStop } from '../outcome/limit-stop'
import { type OperationSettled, type RunEvent, USER_REQUEST_OPERATION } from './events'
import {
  INITIAL_RUN_STATE,
  isTerminalPhase,
  type RunPhase,
  type RunProblem,
  type RunState,
  SIGNED_OUT_KIND,
  TASK_CANCELLED_KIND,
} from './state'

/** Where one run stands. Screens listen to it. */
export interface RunStore {
  subscribe(listener: () => void): () => void
  /**
   * The same object until something changes, so snapshots can be compared by identity.
   */
  getSnapshot(): RunState
  apply(event: RunEvent): void
  /** Whether this run ever had the request id. */
  isOwnRequest(requestId: string): boolean
}

/** These problems are refusals: nothing failed, but the service doesn't do it, or not now. */
const REFUSAL_KINDS: ReadonlySet<string> = new Set([
  'guest_ai_allowance_used',
  'usage_limit_reached',
  'out_of_credits',
  'guest_blocked',
  'guest_identity_rate_limited',
  'rate_limited',
  'unavailable',
  'confidential_thread_cloud_target_refused',
  'sealed_content_not_here',
  'sealed_content_not_answering',
  'sealed_message_cannot_wait',
  'blocked_by_organization',
  'conversation_home_unknown',
  'conversation_backend_unknown',
  SIGNED_OUT_KIND,
])

const NOT_FINISHED = 'The server could not finish the reply.'
const LOST_BEFORE_START = 'The connection dropped before the server took the request.'
/** A retry in one of these states can still be seen when the run has ended. */
const LASTING_RETRIES: readonly unknown[] = ['suspended', 'cancelled']

/**
 * The service can also mark a kind not listed here as a refusal, through `caller_refusal` in the
 * details. Only a literal true counts.
 */
const isRefusal = ({ kind, details }: RunProblem) =>
  REFUSAL_KINDS.has(kind) || fieldOf(details, 'caller_refusal') === true

const problemOf = (kind: string, message: string, details?: unknown): RunProblem => ({
  kind,
  message,
  ...(details !== undefined && { details }),
})

/**
 * The one place that chooses between 'refused' and 'failed'.
 */
const failed = (state: RunState, problem: RunProblem): RunState => ({
  ...state,
  phase: isRefusal(problem) ? 'refused' : 'failed',
  problem,
})

/** What the store has to remember, but doesn't show. */
interface Private {
  readonly phaseBeforeDrop: RunPhase
  /** The answer was finished while the run was being stopped. */
  readonly settledWhileStopping: boolean
  /**
   * Makes a later end a failure even when its reason is 'complete'.
   */
  readonly requestFailed: boolean
  /** An error in the middle of the stream, which ends the run unless more of the answer comes. */
  readonly heldError: RunProblem | null
}

const NOTHING_KNOWN: Private = {
  phaseBeforeDrop: 'running',
  settledWhileStopping: false,
  requestFailed: false,
  heldError: null,
}

export function createRunStore(): RunStore {
  const { subscribe, tell } = createListeners('intelligence: a run store listener threw; the others were still told')
  // Not emptied by a new start, so ids of earlier runs in this store still count as own.
  const ownRequests = new Set<string>()
  let state = INITIAL_RUN_STATE
  let known = NOTHING_KNOWN

  // Before an operation is known, any user request counts as the run's own. After that only the
  // same id does: with 'o' known, a settling of 'x' is ignored.
  const isOwn = ({ operation, operationId }: Pick<OperationSettled, 'operation' | 'operationId'>) =>
    operation === USER_REQUEST_OPERATION && (state.operationId ?? operationId) === operationId

  /** Whether the event makes it certain that nothing more comes after the held error. */
  function releasesError(event: RunEvent): boolean {
    switch (event.type) {
      case 'settled':
        // A cancelled operation was stopped, so the held error must not turn it into a failure.
        return isOwn(event) && event.status !== 'cancelled'
      case 'ended':
        // While the run is being stopped, its end is what was asked for and not a sign that the
        // error was fatal.
        return event.reason !== 'cancelled' && state.phase !== 'stopping'
      case 'disconnected':
      case 'rejoin_failed':
        return true
      default:
        return false
    }
  }

  function settle(event: OperationSettled): RunState {
    if (!isOwn(event)) return state
    const { status, usage, metadataStatus, message } = event
    // Usage is kept whatever the status, so cancelled and failed runs show it too.
    const counted = usage ? { ...state, usage } : state
    if (status === 'cancelled') return { ...counted, phase: 'stopped' }
    const limitStop = readLimitStop({ stopStatus: metadataStatus ?? null, error: message })
    // A limit goes before a failure: a failed status that carries a limit stop is treated like a
    // finished answer. An empty message gets the general text.
    if (status === 'failed' && !limitStop) return failed(counted, problemOf('server_error', message || NOT_FINISHED))
    if (state.phase !== 'stopping') return { ...counted, phase: 'complete', limitStop }
    // The stop is still under way, so the phase stays 'stopping' and only the fact is remembered.
    // The end, or a drop, then completes the run.
    known = { ...known, settledWhileStopping: true }
    return { ...counted, limitStop }
  }

  // The order of the checks decides. An answer that finished during a stop goes before 'stopped',
  // and a failed request goes before the reason 'complete'. A reason that matches nothing, or none
  // at all, is a failure.
  function end(reason: string | undefined): RunState {
    if (reason === 'cancelled') return { ...state, phase: 'stopped' }
    if (known.settledWhileStopping) return { ...state, phase: 'complete' }
    if (state.phase === 'stopping') return { ...state, phase: 'stopped' }
    if (known.requestFailed) return failed(state, problemOf('server_error', NOT_FINISHED))
    if (reason === 'complete') return { ...state, phase: 'complete' }
    // The run completes although tool calls are owed. The list is made empty if none was
    // announced, so that it isn't null and still shows the debt.
    if (reason === 'waiting_input') return { ...state, phase: 'complete', awaitingClient: state.awaitingClient ?? [] }
    if (reason === 'error') {
      return failed(state, problemOf('server_error', 'The server ended the reply with an error.'))
    }
    return failed(state, problemOf('ended_without_result', 'The reply stopped before the server finished it.'))
  }

  function disconnect({ firstJoin, notSent, lost }: Extract<RunEvent, { type: 'disconnected' }>): RunState {
    // A second drop must not overwrite the remembered phase with 'reconnecting', or there would be
    // no phase to go back to.
    if (state.phase === 'reconnecting') return state
    // No request was accepted, so there is nothing to rejoin and the run fails at once.
    if (state.requestId === null) {
      const loss = notSent ?? lost
      return failed(state, problemOf('lost_before_start', loss?.message ?? LOST_BEFORE_START, loss?.details))
    }
    if (known.settledWhileStopping) return { ...state, phase: 'complete' }
    // An accepted run that drops while 'starting' comes back as 'running'. A run that was being
    // stopped comes back as 'stopping'.
    known = { ...known, phaseBeforeDrop: state.phase === 'starting' ? 'running' : state.phase }
    return { ...state, phase: 'reconnecting', firstJoin: firstJoin === true }
  }

  function fail({ kind, message, details, midStream }: Extract<RunEvent, { type: 'error' }>): RunState {
    // A cancelled task is a stop and leaves no problem behind.
    if (kind === TASK_CANCELLED_KIND) return { ...state, phase: 'stopped' }
    const problem = problemOf(kind, message, details)
    if (!midStream || state.phase === 'stopping' || isRefusal(problem)) return failed(state, problem)
    // More of the answer may still come, so the state stays as it is and listeners aren't told
    // yet.
    known = { ...known, heldError: problem }
    return state
  }

  const back = (): RunPhase => (state.phase === 'reconnecting' ? known.phaseBeforeDrop : state.phase)

  function reduce(event: RunEvent): RunState {
    switch (event.type) {
      case 'accepted':
        ownRequests.add(event.requestId)
        return { ...state, requestId: event.requestId }
      case 'operation': {
        // The first user request operation is kept, and later ones don't replace it. The phase
        // moves only from 'starting', so an operation that arrives during a stop doesn't undo it.
        if (event.operation !== USER_REQUEST_OPERATION || state.operationId !== null) return state
        return { ...state, operationId: event.operationId, phase: state.phase === 'starting' ? 'running' : state.phase }
      }
      case 'stop':
        return { ...state, phase: 'stopping' }
      case 'error':
        return fail(event)
      case 'output': {
        const { heldError } = known
        // Output shows that a held error wasn't the end. The error moves to `midTurnErrors` and
        // can no longer fail the run.
        if (!heldError) return state
        known = { ...known, heldError: null }
        return { ...state, midTurnErrors: [...(state.midTurnErrors ?? []), heldError] }
      }
      case 'settled':
        return settle(event)
      case 'ended':
        return end(event.reason)
      case 'disconnected':
        return disconnect(event)
      case 'rejoined':
        return state.phase === 'reconnecting' ? { ...state, phase: back(), firstJoin: false } : state
      case 'rejoin_failed':
        return failed(state, problemOf('rejoin_failed', event.message))
      case 'retrying': {
        const { type: _, ...retry } = event
        return { ...state, retry }
      }
      case 'retry_cancelled': {
        const { retry } = state
        return retry
          ? { ...state, retry: { ...retry, state: 'cancelled', actions: { cancel: null, retryNow: null } } }
          : state
      }
      case 'retry_over':
        return state.retry ? { ...state, retry: null } : state
      case 'usage_notice':
        return { ...state, usageNotice: { message: event.message, usage: event.usage } }
      case 'step':
        // Returning the same object for the same text spares listeners a call.
        return state.step === event.text ? state : { ...state, step: event.text }
      case 'job':
        return { ...state, job: event.job }
      case 'parked_for_input': {
        const { type: _, ...parkedForInput } = event
        return { ...state, parkedForInput }
      }
      case 'awaiting_client':
        return { ...state, awaitingClient: event.pendingCallIds }
      case 'request_failed':
        // Changes only the private record, so no listener is told.
        known = { ...known, requestFailed: true }
        return state
      // The operation id is cleared so that the next user request operation is taken as the run's
      // own. With the old id in place, its settling would be ignored.
      case 'resumed':
        return {
          ...state,
          phase: back(),
          firstJoin: false,
          operationId: null,
          awaitingClient: null,
          parkedForInput: null,
        }
      default:
        return state
    }
  }

  function next(event: RunEvent): RunState {
    // 'idle' counts as over, so events before the first start are dropped, as are late ones after
    // an end.
    const isOver = state.phase === 'idle' || isTerminalPhase(state.phase)
    if (event.type === 'start') {
      if (!isOver) return state
      // Without this, a held error or a failed request of the run before would decide the new one.
      known = NOTHING_KNOWN
      return { ...INITIAL_RUN_STATE, phase: 'starting', conversationId: event.conversationId }
    }
    if (isOver) return state
    const { heldError } = known
    if (!heldError || !releasesError(event)) return reduce(event)
    known = { ...known, heldError: null }
    // The event that releases the error isn't reduced any more, so its usage has to be carried
    // over here.
    return failed(event.type === 'settled' && event.usage ? { ...state, usage: event.usage } : state, heldError)
  }

  return {
    subscribe,
    getSnapshot: () => state,
    isOwnRequest: (requestId) => ownRequests.has(requestId),
    apply(event) {
      const reduced = next(event)
      // A retry that is still waiting makes no sense once the run has ended, so it is cleared in
      // the same step and no listener sees the two together.
      const isRetryOver =
        reduced.retry !== null && isTerminalPhase(reduced.phase) && !LASTING_RETRIES.includes(reduced.retry.state)
      const changed = isRetryOver ? { ...reduced, retry: null } : reduced
      if (changed === state) return
      // Set before telling, so that a listener that reads the snapshot gets the new state.
      state = changed
      tell()
    },
  }
}
