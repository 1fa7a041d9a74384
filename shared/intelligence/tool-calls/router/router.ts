/*
 * Takes a delegated tool call from its arrival to the delivery of its answer, and sees to it that
 * repeated routing in one page joins the work under way. `route` finds or creates the shared route
 * of a call, and `settle` decides whether the call is over, belongs to another runner, needs a
 * claim or may run without one. `runCall` then runs the tool while the claim is kept alive, and
 * hands the outcome to `deliver`. Calls at work are also registered in `running`, so that they can
 * be released or handed off when the page goes.
 */
import type { OrvekTransport } from '@quendal/backend/transport'
import { withSignals } from '@quendal/kit/joined-signals'
import { startedHere, startedHereTabId } from '../../own-runs'
import { isLocalToolName } from '../client-tools'
import type { ClaimedCall, DelegatedCall, ExecutorSlot, ToolExecutor } from '../delegated-call'
import { type Claim, ClaimKeeper } from './claims'
import { deliver } from './deliver'
import { answeredElsewhere } from './outcomes'
import { rememberAnswer } from './page-leave'
import { arrivalOf, runTool } from './run-tool'
import { RunningCalls } from './running-calls'
import { CallService } from './service'
import { type RouteContext, SharedRoute } from './shared-route'
import { DELEGATED_CALL_TIMING, type DelegatedCallTiming } from './timing'
import { isSame, RECONNECTING, type Routed, waitForClaim, waitForHoldToLapse, watchForeignCall } from './waits'

export interface DelegatedCallRouterOptions {
  readonly transport: OrvekTransport
  /** The way to the server on which a conversation lives. */
  readonly transportFor?: (conversationId: string) => Promise<OrvekTransport>
  readonly slot: Pick<ExecutorSlot, 'ownerOf'>
  readonly timing?: Partial<DelegatedCallTiming>
  /** Tools that another runner executes. */
  readonly foreign?: (toolName: string) => boolean
  readonly instanceId?: () => Promise<string> | string
  /** Whether this window has started the run. */
  readonly startedHere?: (requestId: string) => boolean
}

export interface DelegatedCallRouter {
  /** Ends when nothing is left to do for the call. */
  route(call: DelegatedCall, context: RouteContext): Promise<void>
  /** The calls that a conversation still waits for. */
  pending(conversationId: string, signal?: AbortSignal): Promise<DelegatedCall[]>
}

export function createDelegatedCallRouter(options: DelegatedCallRouterOptions): DelegatedCallRouter {
  const { transport, transportFor, slot, foreign = isLocalToolName } = options
  const isStartedHere = options.startedHere ?? startedHere
  const instanceIdOf = options.instanceId ?? startedHereTabId
  const timing = { ...DELEGATED_CALL_TIMING, ...options.timing }

  // Settled routes stay in the map, so a call that is told again later hears its ending instead of
  // running twice.
  const routes = new Map<string, SharedRoute>()
  const running = new RunningCalls()

  const serviceFor = (conversationId: string) =>
    new CallService(conversationId, () => transportFor?.(conversationId) ?? transport)

  async function runCall(
    routed: Routed,
    owner: ToolExecutor | undefined,
    claim: Claim | undefined,
    endArrival: () => void,
  ): Promise<void> {
    const { call, service, context } = routed
    const since = Date.now()
    const remember = () => rememberAnswer({ service, call, instanceId: claim?.instanceId, since })
    const endHandOff = owner?.handOff && running.addHandedOff(owner, call)
    // An unstored call is noted before it runs, so that a page leaving midway still owes an
    // answer. A stored one is noted further down, once there is an outcome; until then its claim
    // can be released to another page.
    if (!endHandOff && call.unstored) remember()
    const endClaim = claim && running.addClaimed({ service, call, instanceId: claim.instanceId })
    const onReconnecting = () => context.waiting(call, RECONNECTING)
    const keeper = claim && new ClaimKeeper(service, call, claim, timing, onReconnecting)

    const asked: ClaimedCall = keeper ? { ...call, confirmRun: keeper.confirm } : call
    const outcome = await withSignals([context.signal, keeper?.lost], (signal) => runTool(owner, asked, signal))
    keeper?.stop()
    endClaim?.()
    endArrival()

    // A lost claim outweighs whatever the tool returned: nothing is delivered, since another page
    // may answer. If the context was stopped as well, the normal path goes on with the outcome.
    if (keeper?.lost.aborted && !context.signal.aborted) {
      context.draw(call, answeredElsewhere(call.toolName))
      return context.ownerContinued(call.requestId)
    }
    // False means that the page leave has already emptied the set and passed the call to its
    // executor, so this page must neither draw nor deliver it.
    if (endHandOff?.() === false) return
    if (endHandOff || !call.unstored) remember()
    context.draw(call, outcome)
    await deliver(routed, outcome, Date.now() - since, claim?.instanceId)
  }

  async function settle(routed: Routed): Promise<void> {
    const { call, service, context } = routed
    const { source, requestId, toolName } = call
    // A replayed call may have been answered long ago. If the list can't be read, it counts as
    // pending, so that a call still waited for isn't dropped.
    if (source === 'replayed') {
      const isPending = await service.pending(context.signal).then(
        (pending) => pending.some(isSame(call)),
        (failure) => {
          console.error('intelligence tools: could not read the pending calls; running the replayed call', failure)
          return true
        },
      )
      if (!isPending) return context.done(call.callId)
    }
    if (foreign(toolName)) return watchForeignCall(routed)

    const owner = slot.ownerOf(call)
    // A call marked 'pending' whose run started in this window counts as its own; without a
    // request id that can't be told, and it counts as foreign.
    const isFromElsewhere = source !== 'live' && !(requestId && isStartedHere(requestId))
    if (!call.unstored && !owner?.handOff) {
      // A call of this page is announced to its executor before the wait for the claim. One from
      // elsewhere is announced only once the claim is settled, as another page may still run it.
      // When the claim comes back null, an early announcement is withdrawn.
      const arrival = isFromElsewhere ? undefined : arrivalOf(owner, call)
      const claim = await waitForClaim(routed, await instanceIdOf(), isFromElsewhere)
      if (claim === null) return arrival?.()
      return runCall(routed, owner, claim, arrival ?? arrivalOf(owner, call))
    }
    if (isFromElsewhere && call.holdUntil && requestId && !(await waitForHoldToLapse(routed))) return
    return runCall(routed, owner, undefined, arrivalOf(owner, call))
  }

  return {
    async route(call, context) {
      const { conversationId, requestId, callId } = call
      const key = [conversationId, requestId ?? '', callId].join('|')
      const known = routes.get(key)
      if (known) return known.join(context)
      const shared = new SharedRoute(callId)
      // Stored before anything is awaited, so a second `route` for the same key finds it even if
      // it comes at once.
      routes.set(key, shared)
      shared.join(context)
      try {
        await settle({ call, service: serviceFor(conversationId), context: shared, timing })
      } finally {
        if (!shared.isSettled) {
          // Stopped before it ran. Whoever routes it again begins anew.
          routes.delete(key)
          shared.abandon()
        }
      }
    },
    pending: (conversationId, signal) => serviceFor(conversationId).pending(signal),
  }
}
