/*
 * Decides what a start request becomes: a queued message, a workflow run or a single turn. `route`
 * checks the provenance and hands the request to `routePlain`, which resolves a shortcut or a page
 * scope and sends the result through `route` again until a plain request is left. Failures on that
 * path leave as a `RunRefused` that names the surface. `start` also records the unsettled starts
 * of a conversation, so that the queue can see them; a dry run takes the same route without being
 * recorded.
 */
import { classifyTransportError } from '@quendal/backend'
import { OrvekApiError } from '@quendal/backend/wire'
import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import type { DryRunAnswer, StartOptions } from '../engine/send-request'
import type { QueuedSend } from '../queue'
import { MISSING_PROVENANCE, RunRefused } from '../refusals'
import type { RunHandle } from '../run'
import { organizationOfRun, startWorkflowRun } from '../workflow/start'
import { clientOfStart, factsOfStart, lastRunFacts } from './facts'
import type { StartHost } from './host'
import { manualDefinitionWire } from './manual'
import { hasPageScope, readScopeFirst, withDeclarationsOf, withPageScope } from './page-scope'
import { provenanceOf } from './provenance'
import type { StartRequest } from './request'
import { resolveShortcutStart } from './shortcut'
import { type DryRunOptions, runTurn } from './turn'
import type { TurnTarget } from './turn-wire'

export type Started = RunHandle | QueuedSend

function refuseLateSystemPrompt({ systemInstruction, manual, conversationId }: StartRequest): void {
  // Only undefined counts as absent, so an empty prompt is refused too. A start with just a
  // `newConversationId` passes, as it has no earlier turn.
  if (systemInstruction === undefined) return
  if (manual) {
    const where = 'names its system prompt in its definition (manual.systemInstruction), not on the start.'
    throw new RunRefused('not_carried', `A manual run ${where}`)
  }
  if (conversationId) {
    const late = 'a turn of an existing conversation cannot change it.'
    throw new RunRefused('not_carried', `A conversation's system prompt is set on its first turn; ${late}`)
  }
}

/**
 * Null counts as present here.
 */
const isPresent = (request: StartRequest, name: keyof StartRequest) => request[name] !== undefined

/**
 * The order of the cases decides: mandate, manual, agent, then conversation. A request with both
 * an agent and a conversation id becomes an agent start whose target has no conversation.
 */
function targetOf(host: StartHost, request: StartRequest): TurnTarget {
  const { mandate, manual, agentId, agentVersionId, conversationId = null } = request
  const common = { client: clientOfStart(request), facts: factsOfStart(request) }
  if (mandate !== undefined) {
    const target = { kind: 'mandate', mandateKey: mandate, agent: `mandate:${mandate}`, conversationId: null } as const
    return { ...common, ...target }
  }
  if (manual) {
    const definition = manualDefinitionWire(manual)
    return { ...common, kind: 'manual', mandateKey: null, conversationId, manual: definition }
  }
  if (agentId !== undefined) {
    return { ...common, kind: 'agent', mandateKey: null, agent: agentVersionId || agentId, conversationId: null }
  }
  // The facts of this start go last, so they win over those of the last run, and the ones it
  // leaves out are inherited.
  const facts = { ...lastRunFacts(host.runs, conversationId ?? ''), ...common.facts }
  return { ...common, facts, kind: 'conversation', mandateKey: null, conversationId, retry: request.retry === true }
}

function refusalOf(failure: unknown): RunRefused {
  // An existing refusal is passed on as the same object, with its code kept. A service error
  // without a code is named by its status, so 404 gives "http_404".
  if (failure instanceof RunRefused) return failure
  const { message, code, type, status, serverDetail } = classifyTransportError(failure)
  if (failure instanceof OrvekApiError) return new RunRefused(code ?? `http_${status}`, message, serverDetail)
  return new RunRefused(code ?? type, message)
}

function createStartRouter(host: StartHost) {
  // The unsettled starts by conversation. An id is present only while its set holds at least one.
  const starting = new Map<string, Set<Promise<unknown>>>()
  const startingIn = (conversationId: string) => [...(starting.get(conversationId) ?? [])]

  async function routePlain(request: StartRequest, provenance: StartOptions, dryRun: DryRunOptions | undefined) {
    if (isPresent(request, 'shortcutId')) {
      const { surfaceValues } = request
      const known = { scope: surfaceValues ?? {}, request }
      // Given surface values spare the reading of the page.
      const read = hasPageScope(request) && !surfaceValues ? await readScopeFirst(request) : known
      // The resolved start passes the checks again. It must no longer carry a `shortcutId`, or it
      // would come back here without end; the same goes for the page scope in the next branch.
      return route(await resolveShortcutStart(host.shortcuts, read.request, read.scope), dryRun)
    }
    if (hasPageScope(request) && !isPresent(request, 'workflowId')) {
      const { conversationId, agentId, mandate, manual } = request
      // Only a plain turn of a conversation takes the agent's declarations from the last run; a
      // start that names its own target doesn't.
      const isTurn = conversationId && !agentId && !mandate && !manual
      const facts = isTurn ? lastRunFacts(host.runs, conversationId) : undefined
      return route(await withPageScope(host, withDeclarationsOf(request, facts)), dryRun)
    }
    // A mandate with a subject runs as a workflow. A null subject makes it an ordinary turn, while
    // 0 or an empty string still counts as a subject.
    const isWork = request.mandate !== undefined && request.subject !== undefined && request.subject !== null
    if (isPresent(request, 'workflowId') || isWork) {
      if (dryRun) throw new RunRefused('dry_run_not_supported', 'A workflow has no dry run: it is not one turn.')
      return startWorkflowRun(host, request, organizationOfRun(request.organizationId, await host.context()))
    }
    const target = targetOf(host, request)
    const { startOnly: _, ...later } = provenance
    // A conversation has had its first turn, so what only that turn carries is left out.
    const own = target.kind === 'conversation' ? later : provenance
    return dryRun ? runTurn(host, target, request, own, dryRun) : runTurn(host, target, request, own)
  }

  async function queueStart(request: StartRequest): Promise<Started> {
    const { startQueued } = await loadWithRecovery(() => import('../queue'))
    const { transport, context, api, queueBackendOf: backendOf, runs } = host
    const liveRunsOf = (id: string) =>
      runs
        .runsOf(id)
        .filter(({ ended }) => !ended)
        .map(({ value }) => value as RunHandle)
    // Goes through `start` and not `route`, so that a start made by the queue is recorded as well,
    // provided that its `queue` is "now" or unset.
    const startNow = async (now: StartRequest) => (await start(now)) as RunHandle
    return startQueued({ transport, context, api, backendOf, liveRunsOf, startingIn, startNow }, request)
  }

  async function route(request: StartRequest, dryRun?: DryRunOptions): Promise<Started | DryRunAnswer> {
    const { initiation, surfaceKey, queue = 'now' } = request
    if (!['user', 'auto'].includes(initiation) || !surfaceKey) {
      throw new RunRefused('missing_provenance', MISSING_PROVENANCE)
    }
    // Stands outside the `try`, so failures of the queue are passed on as they are. Manual runs,
    // dry runs and starts without an existing conversation skip the queue.
    if (request.conversationId && !request.manual && queue !== 'now' && !dryRun) return queueStart(request)
    try {
      refuseLateSystemPrompt(request)
      // The `await` is needed: without it a rejection would leave this function before the `catch`
      // could turn it into a refusal.
      return await routePlain(request, provenanceOf(request), dryRun)
    } catch (failure) {
      const refusal = refusalOf(failure)
      // After a shortcut or page scope the inner pass sets its key first, and the outermost
      // request's key is the one that stays.
      refusal.surfaceKey = surfaceKey
      throw refusal
    }
  }

  function start(request: StartRequest): Promise<Started> {
    const started = route(request) as Promise<Started>
    const conversationId = request.conversationId ?? request.newConversationId
    // A start that waits in the queue isn't recorded, since it would otherwise find itself among
    // the starts in progress.
    if (!conversationId || (request.queue ?? 'now') !== 'now') return started
    const own = starting.get(conversationId) ?? new Set()
    starting.set(conversationId, own.add(started))
    const leave = () => {
      own.delete(started)
      if (own.size === 0) starting.delete(conversationId)
    }
    // Leaves on success and on failure. Handling the rejection here only covers this branch; the
    // caller still gets it from `started`.
    started.then(leave, leave)
    return started
  }

  return { start, route, startingIn }
}

export const createStart = (host: StartHost) => createStartRouter(host).start

/**
 * `queue` is taken off because a dry run doesn't wait. The default options are an empty object and
 * not undefined, as `routePlain` tells a dry run by their presence.
 */
export function createDryRun(host: StartHost) {
  const { route } = createStartRouter(host)
  return async ({ queue: _, ...request }: StartRequest, options: DryRunOptions = {}) =>
    (await route(request as StartRequest, options)) as DryRunAnswer
}
