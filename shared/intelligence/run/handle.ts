/*
 * Gives whoever started a run one object to read, follow and steer it, built over the stores that
 * the run's events are applied to. Reads go to the stores at the moment of asking, while stopping,
 * retrying, answering and continuing are checked against the run's state where needed and passed
 * to the host. The final result waits for the send to settle and is then worked out from what the
 * stores hold. A registry can keep the handle under its run id, marks it ended after the same
 * settling, and drops surplus ended runs.
 */
import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import type { ScopedRequest } from '../context/page-scope/scope-request'
import type { ManualDefinition, SealedChat, StartOptions, UnsavedChat } from '../engine/send-request'
import { CONTINUE_AFTER_LIMIT_TEXT } from '../outcome/limit-stop'
import type { ResultOptions, RunOutcome } from '../outcome/run-outcome'
import { NOT_CONTINUABLE, NOT_LIMIT_STOPPED, NOT_WAITING, RunRefused } from '../refusals'
import type { RunRegistry } from '../registry/registry'
import type { ServerRecord } from '../turn/state'
import type { TurnStore } from '../turn/store'
import { turnVisibleText } from '../turn/visible-text'
import type { LoggedSideEvent, SideLog, SideWatcher } from './side-log'
import type { RunState } from './state'
import type { RunStore } from './store'

export type RunKind = 'conversation' | 'agent' | 'mandate' | 'manual' | 'adopted' | 'workflow'

export type Initiation = 'user' | 'auto'

/** Where a run stands, with what can be read of its answer. */
export interface RunView
  extends Pick<
    RunState,
    | 'phase'
    | 'problem'
    | 'requestId'
    | 'conversationId'
    | 'limitStop'
    | 'retry'
    | 'parkedForInput'
    | 'step'
    | 'firstJoin'
    | 'job'
  > {
  readonly text: string
}

/** A next message in the run's conversation. */
export interface ContinueRequest extends Pick<ScopedRequest, 'applicationScope' | 'readScope'> {
  readonly text?: string
  readonly initiation?: Initiation
  /** A definition of its own, for a manual run. */
  readonly manual?: unknown
  readonly [field: string]: unknown
}

/** A run as whoever started it holds it. */
export interface RunHandle {
  readonly kind: RunKind
  /** The request id when the handle was made. */
  readonly runId: string
  /**
   * In a handle made by storeHandle this equals `runId` and stays fixed. The id of a later request
   * of the same run shows in `getState().requestId`.
   */
  readonly requestId: string
  /** The start repeated a run that was already going. Only workflows tell. */
  readonly duplicate: boolean
  /** Null for a run that isn't kept. */
  readonly conversationId: string | null
  readonly mandateKey: string | null
  readonly organizationId: string
  readonly client: ServerRecord | null
  readonly message: TurnStore | null
  /**
   * Reading only: `apply` is left out, so a holder of the handle can't feed events to the run.
   */
  readonly run: Pick<RunStore, 'getSnapshot' | 'subscribe'> | null
  readonly startedAt: number
  /** The same record as before while nothing in it has changed. */
  getState(): RunView
  /**
   * Told of changes in the run and in the message. A call doesn't promise a new view: compare what
   * `getState` returns.
   */
  subscribe(listener: () => void): () => void
  watchSide?(watcher: SideWatcher): () => void
  result(options?: ResultOptions): Promise<RunOutcome>
  stop(): Promise<void>
  retryNow(): Promise<boolean>
  cancelRetry(): Promise<boolean>
  /**
   * Present only when the host can take a run back.
   */
  takeBack?(): Promise<TakenBack>
  /** Answers what the run asks the person, and returns the run that goes on. */
  answer(values: ServerRecord, options?: { readonly initiation?: Initiation }): Promise<RunHandle>
  continue(request: ContinueRequest): Promise<RunHandle>
  dryRun?(request: ContinueRequest, options?: ServerRecord): Promise<unknown>
  continueAfterLimit(): Promise<RunHandle>
  backend(): unknown
  clientMetrics?(): unknown
  sentRequest?(): unknown
  routing?(): unknown
  systemPrompt?(): unknown
}

export type TakenBack = 'taken_back' | 'stands' | 'unknown'

/**
 * Carries two ids of the run: `requestId` is the current one, which asked the question, and
 * `parentRunId` is the one the handle was made with.
 */
export interface AnswerRequest {
  readonly requestId: string
  readonly conversationId: string | null
  readonly organizationId: string
  readonly mandateKey: string | null
  readonly values: ServerRecord
  readonly initiation: Initiation
  readonly parentRunId: string
}

/** What is known of a run's start. A later start in its conversation uses it. */
export interface StartFacts {
  readonly surfaceName?: string | null
  readonly mandate?: string
  readonly shortcutId?: string
  readonly resultOnly?: boolean
  readonly noPerson?: boolean
  readonly withoutInterface?: boolean
  readonly holdsAsksInStream?: boolean
  readonly agentId?: string
  readonly agentVersionId?: string
  readonly [fact: string]: unknown
}

export interface HandleFacts {
  readonly kind: Exclude<RunKind, 'workflow'>
  readonly mandateKey: string | null
  readonly organizationId: string
  readonly client: ServerRecord | null
  readonly ephemeral: boolean
  readonly provenance: StartOptions
  readonly manual?: ManualDefinition
  readonly facts?: StartFacts
  /**
   * Its id is where a next message goes, and its presence makes the handle's `conversationId`
   * null.
   */
  readonly unsaved?: UnsavedChat
  readonly sealed?: SealedChat
  readonly agent?: string
}

export interface NextTurn {
  readonly conversationId: string
  readonly run: HandleFacts
  readonly request: ContinueRequest
}

export interface HandleHost {
  readonly runs?: RunRegistry
  stop(run: RunStore): Promise<void>
  takeBack?(run: RunStore): Promise<TakenBack>
  retryNow(run: RunStore): Promise<boolean>
  cancelRetry(run: RunStore): Promise<boolean>
  answer(request: AnswerRequest): Promise<RunHandle>
  /** Sends a next message in the conversation of a run. */
  continueRun(next: NextTurn): Promise<RunHandle>
  dryRunNext(next: NextTurn, options: ServerRecord): Promise<unknown>
  meterOf?(run: RunStore): { read(visibleText: string, reasoningText: string): unknown } | null
  backendOf?(run: RunStore): unknown
  sentRequestOf?(run: RunStore): unknown
  routingOf?(run: RunStore): unknown
  systemPromptOf?(run: RunStore): unknown
}

export interface HandleStores {
  readonly run: RunStore
  readonly message: TurnStore
  readonly side: SideLog
  /** Filled in when the service names the conversation. */
  readonly named?: { readonly conversationId?: string | null }
  readonly startedAt: number
}

/**
 * The fields that decide whether a view is new. The type check refuses a wrong name but not a
 * forgotten one: a field added to RunView and not listed here could change without a new record.
 */
const VIEW_FIELDS = [
  'phase',
  'text',
  'problem',
  'requestId',
  'conversationId',
  'limitStop',
  'retry',
  'parkedForInput',
  'step',
  'firstJoin',
  'job',
] as const satisfies readonly (keyof RunView)[]

/** Returns the record before while the new one holds the same, so that screens only see real changes. */
export function memoRunState(read: () => RunView): () => RunView {
  let last: RunView | undefined
  return () => {
    const now = read()
    const before = last
    // Fields are compared by identity, so an object that was rebuilt with equal content counts as
    // a change. An optional field that is left out reads as undefined on both sides and counts as
    // the same.
    if (!before || VIEW_FIELDS.some((field) => before[field] !== now[field])) last = now
    return last ?? now
  }
}

/**
 * Held weakly, so remembering the facts doesn't keep a handle alive.
 */
const startFacts = new WeakMap<RunHandle, StartFacts>()

/**
 * Takes anything. A value that is no object, or a handle without recorded facts, gives undefined.
 */
export const startFactsOf = (handle: unknown): StartFacts | undefined =>
  typeof handle === 'object' && handle !== null ? startFacts.get(handle as RunHandle) : undefined

/**
 * Keeps the order of the log, even when several kinds are asked for together.
 */
const dataOf = (events: readonly LoggedSideEvent[], ...kinds: readonly string[]) =>
  events.filter(({ kind }) => kinds.includes(kind)).map(({ data }) => data)

/**
 * The handle of a run that lives in these stores. `settled` ends with the run's send. `timedOut` and `aborted` are asked
 * when the result is read.
 */
export function storeHandle(
  host: HandleHost,
  { run, message, side, named, startedAt }: HandleStores,
  facts: HandleFacts,
  settled: Promise<unknown>,
  timedOut: () => boolean,
  aborted: () => boolean = () => false,
): RunHandle {
  const { kind, mandateKey, organizationId, client, ephemeral, unsaved, sealed } = facts
  // Read once, so the run has to be accepted before its handle is made. Otherwise the id is an
  // empty string for good.
  const runId = run.getSnapshot().requestId ?? ''
  // Asked anew each time, because the service may name the conversation after the handle exists.
  // That name goes before the id in the run store.
  const conversationId = () =>
    ephemeral || unsaved ? null : (named?.conversationId ?? run.getSnapshot().conversationId)

  // Picks the conversation for a next message: the unsaved chat's id first, then the sealed one's,
  // then the store's. An ephemeral run can go on only with an unsaved chat. It throws directly, so
  // the async methods that call it turn the refusal into a rejected promise.
  function next(request: ContinueRequest): NextTurn {
    const id = unsaved?.id ?? sealed?.conversationId ?? run.getSnapshot().conversationId
    if (!id || (ephemeral && !unsaved)) throw new RunRefused('not_continuable', NOT_CONTINUABLE)
    if (request.manual !== undefined && kind !== 'manual') {
      throw new RunRefused('not_continuable', 'This is not a manual run: it takes no definition of its own.')
    }
    return { conversationId: id, run: facts, request }
  }

  // The conversation id here comes straight from the run store. For an ephemeral or unsaved run it
  // can be set while `handle.conversationId` is null.
  const getState = memoRunState(() => {
    const { phase, problem, requestId, limitStop, retry, parkedForInput, step, firstJoin, job } = run.getSnapshot()
    return {
      phase,
      text: turnVisibleText(message.getSnapshot()),
      problem,
      requestId,
      conversationId: run.getSnapshot().conversationId,
      limitStop,
      retry,
      parkedForInput,
      ...(step !== undefined && { step }),
      ...(firstJoin && { firstJoin }),
      ...(job && { job }),
    }
  })

  const handle: RunHandle = {
    kind,
    runId,
    requestId: runId,
    duplicate: false,
    // A getter, since a plain property would freeze the id at the time the handle was made.
    get conversationId() {
      return conversationId()
    },
    mandateKey,
    organizationId,
    client,
    message,
    run: { getSnapshot: run.getSnapshot, subscribe: run.subscribe },
    startedAt,
    getState,
    subscribe(listener) {
      const leave = [run.subscribe(listener), message.subscribe(listener)]
      return () => {
        for (const stop of leave) stop()
      }
    },
    watchSide: side.watch,
    // Can be called at any time and more than once: each call reads the stores again with its own
    // options.
    async result(options) {
      // How the send ended stands in the stores.
      await settled.catch(() => {})
      // Loaded only when a result is asked for.
      const { readRunOutcome } = await loadWithRecovery(() => import('../outcome/read-outcome'))
      // The snapshot is taken after both waits, so it holds what arrived during them.
      const { phase, requestId, problem, limitStop, usage, awaitingClient, parkedForInput } = run.getSnapshot()
      const outcome = readRunOutcome(
        {
          phase,
          fullResponse: turnVisibleText(message.getSnapshot()),
          structured: dataOf(side.events, 'structured_output'),
          media: dataOf(side.events, 'media_block', 'image_output'),
          problem,
          limitStop,
          usage,
          timedOut: timedOut(),
          ...(aborted() && { aborted: true }),
          ...((awaitingClient || parkedForInput) && { awaitingPerson: true }),
        },
        options,
        { requestId: requestId ?? runId, conversationId: conversationId(), mandateKey },
      )
      if (outcome.flattening) console.error(outcome.flattening.message)
      return outcome
    },
    stop: () => host.stop(run),
    retryNow: () => host.retryNow(run),
    cancelRetry: () => host.cancelRetry(run),
    ...(host.takeBack && { takeBack: async () => (await host.takeBack?.(run)) ?? 'unknown' }),
    // Refused unless the run has been accepted and is parked for input. The snapshot is read at
    // the call, so the answer goes to the latest request of the run.
    async answer(values, { initiation = 'user' } = {}) {
      const { requestId, parkedForInput, conversationId: id } = run.getSnapshot()
      if (!requestId || !parkedForInput) throw new RunRefused('not_waiting', NOT_WAITING)
      const asked = { requestId, conversationId: id, organizationId, mandateKey }
      return host.answer({ ...asked, values, initiation, parentRunId: runId })
    },
    // `async` matters: a refusal thrown by `next` reaches the caller as a rejection, not as an
    // exception at the call.
    continue: async (request) => host.continueRun(next(request)),
    dryRun: async (request, options = {}) => host.dryRunNext(next(request), options),
    async continueAfterLimit() {
      if (!run.getSnapshot().limitStop) throw new RunRefused('not_limit_stopped', NOT_LIMIT_STOPPED)
      // Goes through `continue`, so a run that can't be continued is refused here too, even when a
      // limit stopped it.
      return handle.continue({ text: CONTINUE_AFTER_LIMIT_TEXT })
    },
    // This and the readers below give null when the host doesn't offer the method or has nothing
    // for the run.
    backend: () => host.backendOf?.(run) ?? null,
    clientMetrics() {
      const turn = message.getSnapshot()
      return host.meterOf?.(run)?.read(turnVisibleText(turn), turn.reasoning.text) ?? null
    },
    sentRequest: () => host.sentRequestOf?.(run) ?? null,
    routing: () => host.routingOf?.(run) ?? null,
    systemPrompt: () => host.systemPromptOf?.(run) ?? null,
  }
  if (facts.facts) startFacts.set(handle, facts.facts)
  return handle
}

export const ENDED_ENGINE_RUNS_KEPT = 100

/** Keeps the handle in the registry while the run goes on, and for a while after its end. */
export function trackRun(
  { runs }: Pick<HandleHost, 'runs'>,
  handle: RunHandle,
  settled: Promise<unknown>,
  parentRunId: string | null = null,
): void {
  const { runId, conversationId, requestId } = handle
  const known = runs?.getRun(runId)
  // Without a registry there is nothing to do. A live run under the same id keeps its first
  // handle, and the second gets no end callback either. An ended run may be replaced.
  if (!runs || (known && !known.ended && known.value !== handle)) return
  runs.add(runId, { conversationId, requestId: requestId || null, parentRunId, value: handle })

  function end(registry: RunRegistry) {
    registry.batch(() => {
      // By now the id may belong to another handle, whose run must not be ended by this one.
      if (registry.getRun(runId)?.value === handle) {
        // The id is given again because the conversation may have been named only during the run.
        registry.end(runId, { conversationId: handle.getState().conversationId ?? handle.conversationId })
      }
      const ended = registry.all().filter((entry) => entry.ended)
      // Cuts from the front of the registry's order and keeps the last 100: with 101 ended runs
      // one is removed, with 100 or fewer the slice is empty. Live runs aren't counted.
      for (const entry of ended.slice(0, -ENDED_ENGINE_RUNS_KEPT)) registry.remove(entry.runId)
    })
  }
  const whenSettled = () => end(runs)
  // A send that fails ends the run just as one that succeeds. Handling both also keeps the
  // rejection from going unhandled here.
  settled.then(whenSettled, whenSettled)
}
