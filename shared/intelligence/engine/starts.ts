/*
 * Lends the lazily loaded starters one shared host, whose calls to send, stop, retry and answer
 * lead back into the engine core. Starts and dry runs pass through the optional shapeStart before
 * they reach the loaded code. An answer is posted to the run that asked, and whichever run goes on
 * is then adopted. Where a backend option is set, the core's verdict on the conversation chooses
 * the transport or refuses the call.
 */
import { apiOverTransport, type BackendApi } from '@quendal/backend'
import { OrvekApiError } from '@quendal/backend/wire'
import { nap } from '@quendal/kit/nap'
import { loadedOnce } from '../loaded-once'
import { operationsByLink } from '../operations'
import type { QueueBackend } from '../queue/start-queued'
import { RunRefused } from '../refusals'
import { transportForOrganization } from '../requests'
import type { AnswerRequest, HandleHost, RunHandle } from '../run'
import type { AdoptedRun, AdoptRequest } from '../start/adopt'
import type { StartHost } from '../start/host'
import type { StartRequest } from '../start/request'
import type { DryRunOptions } from '../start/turn'
import type { RunStreamEnvelope } from '../streams'
import { encodePathSegment, postAndOpenStream } from '../streams'
import type { AdoptWorkflowRequest } from '../workflow/start'
import type { BackendDoor } from './backend'
import type { EngineCore } from './core'
import { rejoinRun } from './rejoin'
import { routingOf } from './routing'
import { sendTurn } from './send'
import { cancelRetry, retryNow, stopRun, takeBackRun } from './stop'

/**
 * The looks come about 1, 3, 7 and 15 seconds after the post failed, plus the time that the looks
 * themselves take.
 */
const ANSWER_LOOK_WAITS_MS: readonly number[] = [1000, 2000, 4000, 8000]
/** It may pass: by this kind of refusal the question stays open, with all that was typed there. */
const NOT_REACHED = 'unavailable'

/** The answer to a run that asks the person something. */
export interface EngineAnswer extends AnswerRequest {
  readonly onEnvelope?: (envelope: RunStreamEnvelope) => void
}

/** Starts, answers and adopts runs. The code for it loads on the first use. */
export class EngineStarts {
  /**
   * The four starters below share this one load.
   */
  readonly #load = loadedOnce(() => import('../start'))
  readonly #host: StartHost
  /**
   * This initializer runs before the constructor body has set #host. That works because the
   * builder reads this.#host only when the first start calls it; reading it right here would give
   * undefined.
   */
  readonly #start = this.#builtOnce(({ createStart }) => createStart(this.#host))
  readonly #dryRun = this.#builtOnce(({ createDryRun }) => createDryRun(this.#host))
  readonly #adoptWorkflow = this.#builtOnce(({ createAdoptWorkflow }) => createAdoptWorkflow(this.#host))
  readonly #adopt = this.#builtOnce(({ createAdopt, handleHostOf }) =>
    createAdopt({
      ...handleHostOf(this.#host),
      context: this.#host.context,
      // An adopted run is followed by the engine's own rejoin, so it ends up under the same core
      // as a run that was sent.
      rejoin: (request) => rejoinRun(this.core, request),
    }),
  )

  constructor(private readonly core: EngineCore) {
    const { transport, context, app, shortcuts, runTier, turnDefaults, api, backend } = core.options
    const recordOf = (run: Parameters<HandleHost['stop']>[0]) => core.recordOf(run)
    this.#host = {
      transport,
      context,
      app,
      shortcuts,
      runTier,
      turnDefaults,
      api,
      ...(backend && { queueBackendOf: (id: string) => this.#queueBackendOf(id) }),
      send: (request) => sendTurn(core, request),
      stop: (run) => stopRun(core, run),
      takeBack: (run) => takeBackRun(core, run),
      retryNow: (run) => retryNow(core, run),
      cancelRetry: (run) => cancelRetry(core, run),
      // A handle's answer takes the same way as a direct call to the engine, with the backend
      // check and the search for the newer run.
      answer: (request) => this.answer(request),
      meterOf: (run) => recordOf(run).meter ?? null,
      backendOf: (run) => recordOf(run).backend ?? null,
      sentRequestOf: (run) => recordOf(run).sentRequest ?? null,
      // Inside the body, routingOf is the imported function and not this method, since a method's
      // name isn't in scope there. Without a sent request there is no routing to tell, and the
      // result is null.
      routingOf(run) {
        const { sentRequest, backend: facts = null, sentAt, resume } = recordOf(run)
        const { problem } = run.getSnapshot()
        return sentRequest ? routingOf(sentRequest, facts, { agentId: resume?.agentId ?? null, sentAt, problem }) : null
      },
      systemPromptOf: (run) => recordOf(run).systemInstruction ?? null,
      runs: core.runs,
    }
  }

  /**
   * Makes a getter that builds its starter at the first call and gives the same one afterwards.
   * The value sits in a box so that even an undefined result counts as built. No await stands
   * between the check and the assignment, so two callers that wait for the same load still share
   * one build. If build throws, the box stays empty and the next call tries again.
   */
  #builtOnce<Built>(build: (starters: typeof import('../start')) => Built): () => Promise<Built> {
    let built: { readonly value: Built } | undefined
    return async () => {
      const starters = await this.#load()
      built ??= { value: build(starters) }
      return built.value
    }
  }

  /**
   * An allowed verdict is flattened into its facts plus the transport; a refused one is handed on
   * whole, for the queue to deal with.
   */
  async #queueBackendOf(conversationId: string): Promise<QueueBackend> {
    const verdict = await this.core.resolveBackend(conversationId, 'send')
    return verdict.allowed ? { ...verdict.facts, transport: verdict.transport } : verdict
  }

  async start(request: StartRequest) {
    const { shapeStart } = this.core.options
    return (await this.#start())(shapeStart ? shapeStart(request) : request)
  }

  /**
   * Uses the same shaping as start, so that a dry run works from the request that a real start
   * would use.
   */
  async dryRun(request: StartRequest, options?: DryRunOptions) {
    const { shapeStart } = this.core.options
    return (await this.#dryRun())(shapeStart ? shapeStart(request) : request, options)
  }

  /**
   * An arrow property keeps its this, so it can be handed around without the instance.
   */
  adoptWorkflow = async (request: AdoptWorkflowRequest): Promise<RunHandle> => (await this.#adoptWorkflow())(request)

  adopt = async (request: AdoptRequest): Promise<AdoptedRun> => (await this.#adopt())(request)

  /** Answers what a run asks the person, and follows the run that goes on. */
  async answer(request: EngineAnswer): Promise<AdoptedRun> {
    const { requestId, conversationId, organizationId, mandateKey, values, initiation, onEnvelope } = request
    let { transport } = this.core.options
    // Without a conversation there is nothing to resolve a backend by, so the answer goes over the
    // engine's own transport.
    if (this.core.options.backend && conversationId !== null) {
      const verdict = await this.core.resolveBackend(conversationId, 'answer')
      if (!verdict.allowed) throw new RunRefused(verdict.code, verdict.userMessage)
      transport = verdict.transport
      this.core.rememberTransport(conversationId, transport)
    }
    // Wrapped only now, because the verdict above may have replaced the transport. The later look
    // for a newer run uses this one too.
    const own = transportForOrganization(transport, organizationId)
    const path = `/mandates/runs/${encodePathSegment(requestId)}/answer`
    // The signal goes into the post, and the controller travels with the open stream to adopt, so
    // that whoever follows the run can also end its connection.
    const wire = new AbortController()
    const post = postAndOpenStream(own, path, { body: { values, initiation }, signal: wire.signal })
    // An OrvekApiError goes to the caller as it is. Any other failure leaves open whether the
    // answer was taken; null then starts the search in the conversation, which is possible only if
    // there is one.
    const stream = await post.catch((failure: unknown) => {
      if (failure instanceof OrvekApiError || conversationId === null) throw failure
      return null
    })
    // If r1 is answered and the stream names r2, r2 is adopted with r1 as its parent. If the
    // stream names no run, r1 itself goes on, and the parent is left out because a run can't be
    // its own.
    const nextId = stream ? (stream.requestId ?? requestId) : await this.#runAfter(request, own)
    const parentRunId = request.parentRunId || requestId
    return this.adopt({
      requestId: nextId,
      conversationId: stream?.conversationId ?? conversationId ?? nextId,
      viewerId: `answer:${nextId}`,
      organizationId,
      mandateKey,
      ...(stream && { stream: { events: stream.events, wire } }),
      onEnvelope,
      ...(parentRunId !== nextId && { parentRunId }),
    })
  }

  /** No response came to the person's answer. When the service has taken it, the conversation has a newer run. */
  async #runAfter({ requestId, conversationId }: EngineAnswer, transport: StartHost['transport']): Promise<string> {
    for (const wait of ANSWER_LOOK_WAITS_MS) {
      await nap(wait)
      // The next look may succeed.
      const found = await operationsByLink(transport, 'conversation', conversationId ?? '').catch(() => undefined)
      // Undefined means that the look failed, and the next wait follows. The first look that
      // succeeds decides, even if it finds no runs.
      if (found === undefined) continue
      const [newest] = found?.operations ?? []
      // A different id at the head of the list is the run that took the answer. The same id or an
      // empty list means that the answer wasn't taken, and the person may send it again.
      if (newest?.request_id && newest.request_id !== requestId) return newest.request_id
      throw new RunRefused(NOT_REACHED, "Your answer didn't reach the agent. Send it again.")
    }
    const unknown = "We couldn't see whether your answer reached the agent. Look again once you're connected."
    throw new RunRefused(NOT_REACHED, unknown)
  }

  /** The services of the conversation's server; null when it doesn't offer this door. */
  async backendApi(conversationId: string, door: string): Promise<BackendApi | null> {
    if (!this.core.options.backend) return null
    const verdict = await this.core.resolveBackend(conversationId, 'rejoin' satisfies BackendDoor)
    if (!verdict.allowed) {
      // An unknown backend is thrown, since it says nothing about the door. Other refusals count
      // as a door that isn't offered.
      if (verdict.code === 'conversation_backend_unknown') throw new RunRefused(verdict.code, verdict.userMessage)
      return null
    }
    if (!verdict.facts.doors?.includes(door)) return null
    return apiOverTransport(verdict.transport, (await this.core.options.context()).organizationId ?? null)
  }
}
