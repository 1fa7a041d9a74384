/*
 * Starts a run, waits for its result and hands back one outcome, whether the run ended, was
 * refused or never began. The outcome passes through fixed steps: pauses for the person come
 * first, then the check of a mandate's JSON answer, then the recording of a refused answer, and
 * last the reading of the save. A start that fails becomes an outcome instead of an exception, and
 * a listener that throws is only logged. Runs of the same runner share a short-lived cache of
 * mandate resolutions.
 */
import { withSignals } from '@quendal/kit/joined-signals'
import { messageOf } from '@quendal/kit/message-of'
import { nap } from '@quendal/kit/nap'
import { stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'
import type { ResultOptions, RunOutcome } from '../outcome/run-outcome'
import type { WarnedResolution } from '../outcome/warned-output'
import { RunRefused, SAVE_NOT_DECLARED } from '../refusals'
import { transportForOrganization } from '../requests'
import type { RunHandle } from '../run'
import { START_MARKS, type StartRequest } from '../start/request'
import { encodePathSegment, requestAgentJson } from '../streams'
import type { ServerRecord } from '../turn'
import type { EngineCore } from './core'
import type { EngineStarts } from './starts'

/**
 * Six hours (21,600,000 / 3,600,000), counted afresh for each pause, since the loop in
 * #awaitPerson starts a new nap every time round.
 */
const PERSON_WAIT_MS = 21_600_000
const RESOLUTION_CACHE_MS = 60_000

/** A run that waits for the person, with the way to answer it. */
export interface AwaitingPerson {
  readonly requestId: string | null
  readonly conversationId: string | null
  readonly asks: unknown
  answer(values: ServerRecord): Promise<RunHandle>
}

export interface RunToResultOptions extends ResultOptions {
  /**
   * Used only when the request has no timeoutMs of its own.
   */
  readonly timeoutMs?: number
  /**
   * Without it the run is started with noPerson set, and a pause that comes all the same is
   * returned as the outcome.
   */
  readonly onAwaitingPerson?: (waiting: AwaitingPerson) => unknown
  readonly personWaitMs?: number
  readonly onStarted?: (run: RunHandle) => unknown
  readonly onResult?: (outcome: RunResult) => unknown
}

/**
 * The states taken over from the service's answer. Any other text there becomes 'unread', so a
 * further state has to be added here before callers can see it.
 */
const SAVE_STATES = ['saved', 'pending', 'save_failed', 'not_saved'] as const

export interface SaveVerdict {
  /**
   * 'not_declared' means that the start was tried again without its save. 'unread' leaves open
   * whether the save worked.
   */
  readonly state: (typeof SAVE_STATES)[number] | 'not_declared' | 'unread'
  readonly reason: string | null
}

/** How a run has ended, or why it never began. */
export type RunResult = Omit<RunOutcome, 'requestId'> & {
  readonly requestId: string | null
  readonly save?: SaveVerdict
}

export type RunToResultRequest = StartRequest & { readonly result?: RunToResultOptions }

/**
 * Gives a failed start the same shape as a finished run, so that callers need no second path. A
 * RunRefused passes on its kind as the code, and everything else becomes 'not_started'.
 */
function refusedOutcome(failure: unknown, mandateKey: string | null): RunResult {
  const code = failure instanceof RunRefused ? failure.kind : 'not_started'
  const message = messageOf(failure)
  return {
    data: null,
    fullResponse: '',
    usage: null,
    error: message,
    errorKind: code,
    errorDetail: message,
    problem: { kind: 'refused', code, userMessage: message, fixAction: null, details: null },
    requestId: null,
    conversationId: null,
    mandateKey,
    finishedWithoutStructuredResult: false,
  }
}

/** What a listener does wrong is its own affair. */
async function tell(complaint: string, work: () => unknown): Promise<void> {
  try {
    // Awaited inside the try, so that a rejected promise is caught like a plain throw.
    await work()
  } catch (failure) {
    console.error(`intelligence: ${complaint}`, failure)
  }
}

/** Starts runs for callers that only want what comes of them. */
export class ResultRunner {
  /**
   * Holds the read itself and not its answer, so that runs which end together share one request. A
   * stale entry stays until its key is read again.
   */
  readonly #resolutions = new Map<
    string,
    { readonly read: Promise<WarnedResolution | null>; readonly staleAt: number }
  >()

  constructor(
    private readonly core: EngineCore,
    private readonly starts: EngineStarts,
  ) {}

  async run({ result = {}, ...request }: RunToResultRequest): Promise<RunResult> {
    const { surfaceKey, mandate = null } = request
    const { onResult, onStarted } = result
    // The caller's options are spread last, so a format of their own replaces 'json' and thereby
    // turns off the output check.
    const options: ResultOptions = { format: 'json', surfaceKey, ...result }
    const { run, save, failure } = await this.#start(request as StartRequest, result)
    let outcome: RunResult
    if (run) {
      // Not awaited, so a slow listener doesn't hold up the result. onResult is awaited, and run()
      // resolves only after it.
      void tell(`runToResult's onStarted threw (${surfaceKey}); the run goes on`, () => onStarted?.(run))
      outcome = await this.#awaitPerson(await run.result(options), run, request as StartRequest, result, options)
      // Follows the pauses, since each answered pause replaces the outcome, and precedes the
      // recording, which looks at the problem that the check leaves.
      outcome = await this.#checked(outcome, request as StartRequest, options)
      await this.#recordRefusal(outcome, surfaceKey)
    } else outcome = refusedOutcome(failure, mandate)
    // A verdict from the start wins, as the second start carried no save to read back.
    if (request.save) outcome = { ...outcome, save: save ?? (await this.#readSave(outcome, request as StartRequest)) }
    await tell(`runToResult's onResult threw (${surfaceKey}); the outcome stands`, () => onResult?.(outcome))
    return outcome
  }

  async #start(request: StartRequest, result: RunToResultOptions) {
    const asked: StartRequest = {
      ...request,
      timeoutMs: request.timeoutMs ?? result.timeoutMs,
      noPerson: result.onAwaitingPerson ? request.noPerson : true,
      [START_MARKS]: { ...request[START_MARKS], resultOnly: true },
    }
    try {
      return { run: (await this.starts.start(asked)) as RunHandle }
    } catch (failure) {
      const isUndeclared = failure instanceof RunRefused && failure.kind === SAVE_NOT_DECLARED
      // Only a mandate's undeclared save is worth a second start. Other failures are returned as
      // they are, and run() makes the outcome of them.
      if (!request.save || !request.mandate || !isUndeclared) return { failure }
      const save: SaveVerdict = { state: 'not_declared', reason: failure.message }
      const { save: _, ...plain } = asked
      try {
        return { run: (await this.starts.start(plain)) as RunHandle, save }
      } catch (second) {
        // The verdict goes along although the second start failed too, so the result says
        // 'not_declared' and not 'not_saved'.
        return { failure: second, save }
      }
    }
  }

  async #awaitPerson(
    first: RunOutcome,
    run: RunHandle,
    { signal, surfaceKey }: StartRequest,
    { onAwaitingPerson, personWaitMs = PERSON_WAIT_MS, onStarted }: RunToResultOptions,
    options: ResultOptions,
  ): Promise<RunOutcome> {
    let outcome = first
    let current = run
    while (outcome.awaitingPerson && onAwaitingPerson) {
      const { parkedForInput: asks } = current.getState()
      if (!asks) break
      const { requestId, conversationId } = outcome
      const answered = Promise.withResolvers<RunHandle | null>()
      // Pins the run that asks. `current` moves on to the next run, and an answer called late
      // would otherwise go to the wrong one.
      const asking = current
      const answer = async (values: ServerRecord) => {
        // When this rejects, the error goes to whoever called answer and the wait goes on, so the
        // person can try again.
        const next = await asking.answer(values)
        answered.resolve(next)
        return next
      }
      // The async wrapper turns a plain throw into a rejection. What the listener returns is
      // ignored: only answer() moves the run on, perhaps long after the listener has returned.
      const ask = async () => onAwaitingPerson({ requestId, conversationId, asks, answer })
      ask().catch((failure: unknown) => {
        console.error("intelligence: runToResult's onAwaitingPerson threw", failure)
        answered.resolve(null)
      })
      const over = new AbortController()
      // Time running out and the caller's signal both give null, which ends the loop with the
      // outcome that still awaits the person. Aborting `over` after the race ends the nap, so that
      // it doesn't outlast an early answer.
      const late = withSignals([signal, over.signal], (either) => nap(personWaitMs, either)).then(
        () => null,
        () => null,
      )
      const next = await Promise.race([answered.promise, late])
      over.abort()
      if (!next) break
      current = next
      void tell(`runToResult's onStarted threw (${surfaceKey}); the run goes on`, () => onStarted?.(next))
      outcome = await next.result(options)
    }
    return outcome
  }

  /** A mandate promises what its answer holds, and whoever was chosen for it may not know that. */
  async #checked(outcome: RunResult, request: StartRequest, { format }: ResultOptions): Promise<RunResult> {
    const { mandate } = request
    // A missing result can still be judged against the mandate, while any other problem stands as
    // it is.
    const isOpen = !outcome.problem || outcome.problem.kind === 'no_result'
    if (!mandate || format !== 'json' || !isOpen) return outcome
    const resolution = await this.#resolutionOf(mandate, request)
    if (!resolution) return outcome
    const { applyWarnedOutput } = await import('../outcome/warned-output')
    return applyWarnedOutput({ ...outcome, requestId: outcome.requestId ?? '' }, resolution)
  }

  async #transport({ organizationId }: StartRequest) {
    const { transport, context } = this.core.options
    const organization = organizationId || (await context()).organizationId || null
    return { organization, transport: transportForOrganization(transport, organization) }
  }

  async #resolutionOf(mandate: string, request: StartRequest): Promise<WarnedResolution | null> {
    const { organization, transport } = await this.#transport(request)
    // The organization is part of the key, because the read goes through that organization's
    // transport. JSON keeps the two parts apart, whatever characters they hold.
    const key = JSON.stringify([organization, mandate])
    const known = this.#resolutions.get(key)
    // A read that fails gives null here without a log, since the call that began it logs the
    // failure.
    if (known && Date.now() < known.staleAt) return known.read.catch(() => null)
    const read = (async () => {
      const { warnedResolutionOf } = await import('../outcome/warned-output')
      return warnedResolutionOf(await requestAgentJson(transport, `/mandates/${encodePathSegment(mandate)}/resolution`))
    })()
    // Stored before the read is awaited, so that calls made meanwhile find it. The minute counts
    // from the start of the read.
    this.#resolutions.set(key, { read, staleAt: Date.now() + RESOLUTION_CACHE_MS })
    try {
      return await read
    } catch (failure) {
      // Without this, the failed promise would be served for the rest of its minute and no run
      // would be checked.
      this.#resolutions.delete(key)
      console.error(`intelligence: the resolution of ${mandate} could not be read for its output check`, failure)
      return null
    }
  }

  async #recordRefusal({ problem, requestId }: RunResult, surfaceKey: string): Promise<void> {
    const { recordOutputRefused } = this.core.options
    if (problem?.kind !== 'output_refused') return
    const { reason } = problem
    if (!requestId) {
      const what = 'run refused by its caller announced no request id, so the refusal is not recorded on its row'
      console.error(`intelligence: ${what} (${surfaceKey}): ${reason}`)
      return
    }
    const complaint = `the refused answer of run ${requestId} could not be recorded on its row (${surfaceKey})`
    await tell(complaint, () => recordOutputRefused?.(requestId, reason))
  }

  async #readSave({ requestId, error }: RunResult, request: StartRequest): Promise<SaveVerdict> {
    if (!requestId) {
      return { state: 'not_saved', reason: error ?? 'The run did not start, so nothing was saved.' }
    }
    try {
      const { transport } = await this.#transport(request)
      const answer = await requestAgentJson(transport, `/mandates/runs/${encodePathSegment(requestId)}/result`)
      const said = textFieldOf(answer, 'save_state')
      const state = SAVE_STATES.find((one) => one === said)
      if (state) return { state, reason: stringOrEmpty(Object(answer).save_reason) || null }
      return { state: 'unread', reason: `The run's save has no state (${said || 'none'}).` }
    } catch (failure) {
      console.error(`intelligence: the save of run ${requestId} could not be read back`, failure)
      // A failed read doesn't fail the run. The outcome stands, and only the verdict is left open.
      return { state: 'unread', reason: messageOf(failure) }
    }
  }
}
