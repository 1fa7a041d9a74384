/*
 * Builds the object through which a page sends, starts, rejoins and stops runs. One `EngineCore`
 * is made per engine and handed to each part, so a stop or a retry finds the record that a send
 * has left there, and a change of the person reaches them all. The methods are thin: they bind
 * that core to functions from the neighbouring modules, and differ mainly in how long they wait,
 * from `warmSend`, which waits for nothing, to `send` and `runToResult`, which last as long as the
 * run.
 */
import type { BackendApi } from '@quendal/backend'
import type { PreviewTools } from '../context/turn-defaults'
import type { TurnContribution } from '../context/turn-sources'
import { loadedOnce } from '../loaded-once'
import type { RunHandle, RunStore } from '../run'
import type { AdoptedRun, AdoptRequest } from '../start/adopt'
import type { StartRequest } from '../start/request'
import type { Started } from '../start/router'
import type { DryRunOptions } from '../start/turn'
import type { ServerRecord } from '../turn'
import type { AdoptWorkflowRequest } from '../workflow'
import { EngineCore } from './core'
import type { RunEngineOptions } from './options'
import { type RejoinRequest, type ReplayRequest, rejoinRun, replayPending } from './rejoin'
import { ResultRunner, type RunResult, type RunToResultRequest } from './run-to-result'
import { sendTurn } from './send'
import type { DryRunAnswer, SendOutcome, SendRequest } from './send-request'
import { type EngineAnswer, EngineStarts } from './starts'
import { cancelRetry, retryNow, stopRun } from './stop'

/** Through this a page talks to agents. */
export interface RunEngine {
  /** Sends a message, and ends when its run does. It never rejects: what went wrong stands in the run's store. */
  send(request: SendRequest): Promise<SendOutcome>
  stop(run: RunStore, options?: { readonly mode?: 'cancel' | 'interrupt' }): Promise<void>
  retryNow(run: RunStore): Promise<boolean>
  cancelRetry(run: RunStore): Promise<boolean>
  rejoin(request: RejoinRequest): Promise<void>
  /** Prepares whatever the next send will ask the host. */
  warmSend(): void
  pageToolsForPreview(facts: ServerRecord): Promise<PreviewTools>
  /**
   * Null when the host has no turn sources.
   */
  previewTurn(about: {
    readonly conversationId: string | null
    readonly agentId?: string
  }): Promise<TurnContribution | null>
  replayPending(request: ReplayRequest): ReturnType<typeof replayPending>
  backendApi(conversationId: string, door: string): Promise<BackendApi | null>
  /** Starts a run, and returns as soon as the service has it. */
  start(request: StartRequest): Promise<Started>
  dryRun(request: StartRequest, options?: DryRunOptions): Promise<DryRunAnswer>
  adopt(request: AdoptRequest): Promise<AdoptedRun>
  adoptWorkflow(request: AdoptWorkflowRequest): Promise<RunHandle>
  answer(request: EngineAnswer): Promise<AdoptedRun>
  /** Starts a run and waits for what comes of it. It never rejects. */
  runToResult(request: RunToResultRequest): Promise<RunResult>
}

/**
 * Each call makes a separate core, so two engines don't share remembered transports or records.
 */
export function createRunEngine(options: RunEngineOptions): RunEngine {
  const core = new EngineCore(options)
  const starts = new EngineStarts(core)
  // Gets the same `starts` as the methods below, so both ways of starting a run work on one
  // instance.
  const results = new ResultRunner(core, starts)
  // The module is fetched when `pageToolsForPreview` is first called, not when the engine is made.
  const loadDefaults = loadedOnce(() => import('../context/turn-defaults'))
  return {
    send: (request) => sendTurn(core, request),
    // Despite its name, `mode` is the whole options object, such as `{ mode: 'interrupt' }`, and
    // not the string.
    stop: (run, mode) => stopRun(core, run, mode),
    retryNow: (run) => retryNow(core, run),
    cancelRetry: (run) => cancelRetry(core, run),
    rejoin: (request) => rejoinRun(core, request),
    warmSend() {
      // Nobody awaits this chain, so it must end in a catch, or a failed import would surface as
      // an unhandled rejection. A host without turn sources gives null, and nothing is warmed.
      core
        .turnSources()
        .then((sources) => sources?.reader.warm())
        .catch((failure) => {
          const late = 'could not load to warm them; the send reads them then'
          console.error(`intelligence engine: the host's turn sources ${late}`, failure)
        })
    },
    pageToolsForPreview: async (facts) => (await loadDefaults()).pageToolsForPreview(options.turnDefaults, facts),
    async previewTurn({ conversationId, agentId = null }) {
      // The reader comes from the core, so previews made here are among those forgotten when the
      // person changes.
      const sources = await core.turnSources()
      return sources ? sources.reader.preview({ conversationId, agentId }) : null
    },
    replayPending: (request) => replayPending(core, request),
    backendApi: (conversationId, door) => starts.backendApi(conversationId, door),
    start: (request) => starts.start(request),
    dryRun: (request, asked) => starts.dryRun(request, asked),
    adopt: (request) => starts.adopt(request),
    adoptWorkflow: (request) => starts.adoptWorkflow(request),
    answer: (request) => starts.answer(request),
    runToResult: (request) => results.run(request),
  }
}
