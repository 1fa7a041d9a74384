/*
 * Turns a workflow run into a handle that several readers on a page can share. workflowRunHandle
 * joins a following that the registry knows and that has not ended, or else makes a SharedFollow
 * with a base handle, registers it, joins it and only then starts it. A reader with a signal gets
 * a handle of its own and can leave while the others read on; the last to leave abandons the
 * following. The shared state settles once, and results and the timeout timer hang on that moment.
 */
import { forgetOnPersonChange } from '@quendal/auth/custody/person-change'
import type { OrvekTransport } from '@quendal/backend/transport'
import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { createListeners } from '@quendal/kit/listeners'
import type { ClientFacts } from '../client-facts'
import type { ResultOptions } from '../outcome/run-outcome'
import { NOT_LIMIT_STOPPED, NOT_WAITING, RunRefused } from '../refusals'
import type { RunRegistry } from '../registry'
import { isTerminalPhase, memoRunState, type RunHandle, type RunPhase, type RunProblem, trackRun } from '../run'
import type { WorkflowOutcome } from './ends'
import { followWorkflowRun, type WorkflowFollowOptions } from './follow'
import { FollowerHub } from './hub'
import { cancelWorkflowRun } from './run-events'

interface SharedState {
  readonly phase: RunPhase
  readonly text: string
  readonly value: unknown
  readonly problem: RunProblem | null
}

/**
 * The phase is "failed" for the reader alone; leaving sends no cancel to the server.
 */
const READER_ABORTED: SharedState = {
  phase: 'failed',
  text: '',
  value: null,
  problem: {
    kind: 'reader_aborted',
    message: 'Stopped following this workflow; it may still be running on the server.',
  },
}

interface WorkflowHandleOptions extends WorkflowFollowOptions {
  readonly runId: string
  readonly duplicate?: boolean
  readonly mandateKey: string | null
  readonly organizationId: string | null
  readonly client: ClientFacts | null
  readonly startedAt: number
  readonly timeoutMs?: number
  readonly parentRunId?: string | null
}

/** One following of a run, which all who look at the run share. */
class SharedFollow {
  readonly hub = new FollowerHub()
  readonly controller = new AbortController()
  readonly listeners = createListeners('intelligence: a workflow run listener threw; the others were still told')
  readonly #ended = Promise.withResolvers<void>()
  state: SharedState = { phase: 'running', text: '', value: null, problem: null }
  /**
   * A reader without a signal is counted too but can never leave, so with one of those the count
   * does not come back to zero and the following goes on to its end.
   */
  readers = 0
  timedOut = false

  constructor(
    readonly transport: OrvekTransport,
    readonly options: WorkflowHandleOptions,
  ) {}

  get ended() {
    return this.#ended.promise
  }

  get hasEnded() {
    return isTerminalPhase(this.state.phase)
  }

  start() {
    // A page can live on with another person, who must not see this run.
    forgetOnPersonChange(this, (follow) => follow.abandon())
    const { runId, reads, via, afterSeq } = this.options
    const { signal } = this.controller
    const { hand: onEvent, mode: onMode } = this.hub
    followWorkflowRun(this.transport, runId, { signal, onEvent, onMode, reads, via, afterSeq }).then((outcome) => {
      // Abandoning has settled the state already, so whatever the aborted follow still returns is
      // dropped.
      if (!signal.aborted) this.settle(stateOf(outcome))
    })
  }

  /**
   * The first end wins and later ones change nothing. The state is set before the listeners are
   * told, so one that reads it at once sees the end.
   */
  settle(state: SharedState) {
    if (this.hasEnded) return
    this.state = state
    this.hub.close()
    this.listeners.tell()
    this.#ended.resolve()
  }

  /** The last reader has left. */
  abandon() {
    this.controller.abort()
    this.settle(READER_ABORTED)
  }

  /**
   * Only asks the server to cancel. The state stays "running" until the following hears of the
   * end. As an arrow function it can be handed on without its object.
   */
  stop = () => cancelWorkflowRun(this.transport, this.options.runId, { mode: 'immediate' })
}

function stateOf(outcome: WorkflowOutcome): SharedState {
  if (outcome.phase === 'complete') return { ...outcome, problem: null }
  return { ...outcome, text: '', value: null }
}

const refuse = (kind: string, message: string) => () => Promise.reject(new RunRefused(kind, message))

/**
 * The parts in which the base handle and a reader's own handle differ; handleOver builds the rest
 * the same for both.
 */
type View = Pick<RunHandle, 'subscribe' | 'stop'> & {
  readonly state: () => SharedState
  readonly ended: () => Promise<unknown>
}

function handleOver(follow: SharedFollow, { state, subscribe, stop, ended }: View): RunHandle {
  const { runId, duplicate = false, mandateKey, organizationId, client, startedAt } = follow.options
  const nothing = { conversationId: null, limitStop: null, retry: null, parkedForInput: null }
  const readState = memoRunState(() => {
    const { phase, text, problem } = state()
    return { ...nothing, phase, text, problem, requestId: runId }
  })
  return {
    kind: 'workflow',
    runId,
    requestId: runId,
    duplicate,
    conversationId: null,
    mandateKey,
    organizationId: organizationId ?? '',
    client,
    message: null,
    run: null,
    startedAt,
    getState: readState,
    subscribe,
    async result(options?: ResultOptions) {
      await ended()
      // Loaded when a result is first wanted, so a page that only watches the state does not need
      // this module.
      const { readRunOutcome } = await loadWithRecovery(() => import('../outcome/read-outcome'))
      const { phase, text, value, problem } = state()
      const gathered = { phase, fullResponse: text, answerValue: value, problem, timedOut: follow.timedOut }
      const outcome = readRunOutcome(gathered, options, { requestId: runId, conversationId: null, mandateKey: null })
      if (outcome.flattening) console.error(outcome.flattening.message)
      return outcome
    },
    stop,
    // A workflow run has nothing to retry here, so both answer false and do not throw.
    retryNow: async () => false,
    cancelRetry: async () => false,
    answer: refuse('not_waiting', NOT_WAITING),
    continue: refuse('not_continuable', 'A workflow run has no conversation to continue.'),
    continueAfterLimit: refuse('not_limit_stopped', NOT_LIMIT_STOPPED),
    backend: () => null,
  }
}

/** A handle that reads the run until its signal aborts. */
function ownHandle(
  follow: SharedFollow,
  base: RunHandle,
  options: WorkflowFollowOptions,
  signal: AbortSignal,
): RunHandle {
  // A list of its own lets this handle tell its subscribers that it has left, without a word to
  // those of the other readers.
  const { subscribe, tell } = createListeners('intelligence: a run handle listener threw; the others were still told')
  const left = Promise.withResolvers<void>()
  let own: SharedState | undefined
  const leaveShared = follow.listeners.subscribe(tell)
  const leave = () => {
    if (follow.hasEnded) return
    own = { ...READER_ABORTED, text: follow.state.text }
    // Comes before the possible abandon below, which tells the shared listeners. Otherwise the
    // subscribers here would hear of the same leaving twice.
    leaveShared()
    follow.hub.leave(options)
    follow.readers -= 1
    if (follow.readers === 0) follow.abandon()
    left.resolve()
    tell()
  }
  follow.hub.join(options)
  follow.readers += 1
  signal.addEventListener('abort', leave, { once: true })
  void follow.ended.then(() => signal.removeEventListener('abort', leave))
  // An aborted signal fires no event. This waits until the reader has joined and been counted, so
  // that leaving takes away exactly what was added.
  if (signal.aborted) leave()
  return handleOver(follow, {
    state: () => own ?? follow.state,
    subscribe,
    // A reader that has left can no longer stop the run, which others may still be following.
    stop: async () => (own ? undefined : base.stop()),
    ended: () => Promise.race([follow.ended, left.promise]),
  })
}

/**
 * Leads from a handle in the registry back to its following. The weak key lets both go when nobody
 * holds the handle any more.
 */
const followOf = new WeakMap<RunHandle, SharedFollow>()

function joinFollow(follow: SharedFollow, base: RunHandle, options: WorkflowHandleOptions): RunHandle {
  const { signal, duplicate } = options
  // Without a signal the reader cannot leave, and after the end there is nothing to leave, so the
  // base handle itself will do.
  if (!signal || follow.hasEnded) {
    follow.hub.join(options)
    follow.readers += 1
    return duplicate && !base.duplicate ? { ...base, duplicate } : base
  }
  const handle = ownHandle(follow, base, options, signal)
  return duplicate ? { ...handle, duplicate } : handle
}

/** Follows the workflow's run, together with whoever follows it on this page already. */
export function workflowRunHandle(
  { runs }: { readonly runs?: RunRegistry },
  transport: OrvekTransport,
  options: WorkflowHandleOptions,
): RunHandle {
  const { runId, timeoutMs, parentRunId } = options
  const known = runs?.getRun(runId)
  const shared = known && !known.ended ? followOf.get(known.value as RunHandle) : undefined
  // Whoever joins returns here, so the timeout is set by the reader that began the following.
  if (shared) return joinFollow(shared, known?.value as RunHandle, options)

  const follow = new SharedFollow(transport, options)
  const base = handleOver(follow, {
    state: () => follow.state,
    subscribe: follow.listeners.subscribe,
    stop: follow.stop,
    ended: () => follow.ended,
  })
  followOf.set(base, follow)
  trackRun({ runs }, base, follow.ended, parentRunId)
  // Joins before the start, so the hub has its first reader when the first event or mode arrives.
  const handle = joinFollow(follow, base, options)
  follow.start()
  if (timeoutMs !== undefined) {
    const timer = setTimeout(() => {
      // Set before the stop is asked for, so the flag stands by the time the end arrives and
      // result() reads it.
      follow.timedOut = true
      follow
        .stop()
        .catch((failure) => console.error('intelligence: a timed-out workflow could not be stopped', failure))
    }, timeoutMs)
    // Without this the timer would ask the server to cancel a run that is already over.
    void follow.ended.then(() => clearTimeout(timer))
  }
  return handle
}
