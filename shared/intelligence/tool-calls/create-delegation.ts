/*
 * Connects a run's answer stream with the code that answers tool calls in the page. Each frame is
 * searched for a delegated call, which is noted on the run's record and handed to a router that is
 * loaded on demand. While calls are outstanding or a continuation is known, the events that would
 * end the run are held on that record, and `carry` later takes the run on from there. Runs that
 * another page owns are only watched: their calls are not routed here, but their end is held back
 * as well.
 */
import type { OrvekTransport } from '@quendal/backend/transport'
import { isPlainRecord, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { HOLD_READS, holdUntilOf } from '../client-facts'
import type { RunFrameState } from '../frames/state'
import { loadedOnce } from '../loaded-once'
import type { RunEvent } from '../run/events'
import type { RunStore } from '../run/store'
import type { RunStreamEnvelope } from '../streams/envelope'
import type { TurnStore } from '../turn/store'
import type { DelegatedCall, ExecutorSlot, ToolOutcome } from './delegated-call'
import type { ToolDelegation } from './delegation'
import { type DelegationInternals, DelegationRecord } from './delegation-record'
import { reportReasoningLeak } from './reasoning-leak'
import type { DelegatedCallRouter, RouteContext } from './router'

const PENDING_ACTION_STEP = 'Finishing the agent’s pending tool action…'
const NO_ANSWER_STEP = 'No answer is needed — continuing the agent now.'

const isEnd = ({ type }: RunEvent) => type === 'settled' || type === 'ended'

/** The call that a line of the stream hands to the page. */
function delegatedCallOf({
  event,
  data,
}: RunStreamEnvelope): Pick<
  DelegatedCall,
  'callId' | 'toolName' | 'arguments' | 'executionAuthorization' | 'holdUntil'
> | null {
  // Two names must match: the line's own event, and the one inside its data. A call without a
  // string id and tool name is skipped, whereas unusable arguments become an empty object and an
  // unusable authorization becomes null.
  if (event !== 'tool_event' || textFieldOf(data, 'event') !== 'tool_delegated' || !isRecord(data)) return null
  const { call_id: callId, tool_name: toolName } = data
  if (typeof callId !== 'string' || typeof toolName !== 'string') return null
  const inner = isRecord(data.data) ? data.data : {}
  const { arguments: given, execution_authorization: authorization } = inner
  return {
    callId,
    toolName,
    arguments: isRecord(given) ? given : {},
    executionAuthorization: isPlainRecord(authorization) ? authorization : null,
    holdUntil: holdUntilOf(inner),
  }
}

function drawOutcome(message: TurnStore, { callId, toolName: name }: DelegatedCall, outcome: ToolOutcome): void {
  const { output, error, changeReceipts = [] } = outcome
  message.apply({
    type: 'tool',
    event: error ? 'tool_error' : 'tool_completed',
    callId,
    name,
    message: error?.message ?? 'Answered in this app',
    timestamp: Date.now() / 1000,
    data: {
      result: output,
      ...(error && { error_type: error.type, error_message: error.message }),
      answered_by: 'client',
    },
  })
  // Receipts stand for changes that were made, so a failed call draws none, even if its outcome
  // carries some.
  if (error) return
  for (const receipt of changeReceipts) message.apply({ type: 'tool_receipt', callId, receipt: { ...receipt } })
}

/**
 * The engine's half of the tool calls that agents hand to the page. Without `executors` it runs none, and lets every run
 * end as it comes.
 */
export function createToolDelegation(
  transport: OrvekTransport,
  executors: ExecutorSlot | undefined,
  transportFor?: (conversationId: string) => Promise<OrvekTransport>,
): ToolDelegation {
  // Keyed weakly by the run's store, so that a run which is dropped without `forget` does not keep
  // its record alive.
  const records = new WeakMap<RunStore, DelegationRecord>()
  /** Runs that were found again through the service's list of pending calls. */
  const replayed = new WeakSet<RunStore>()
  // Runs marked through `unstored`; their calls carry the mark on to the router.
  const unstored = new WeakSet<RunStore>()
  // Runs that another page owns. Membership decides in `frame` and `carry` that nothing is
  // executed or continued here.
  const observed = new WeakSet<RunStore>()
  /** Runs that have gone on after tool calls, and so in another stream than the one that their send has opened. */
  const continued = new WeakSet<RunStore>()

  const loadResume = loadedOnce(() => import('./resume'))
  const loadRouter = loadedOnce(async (): Promise<DelegatedCallRouter> => {
    const { createDelegatedCallRouter } = await import('./router')
    // Without executors no tool has an owner, yet the router can still be built.
    const slot = executors ?? { ownerOf: () => undefined }
    return createDelegatedCallRouter({ transport, slot, ...(transportFor && { transportFor }) })
  })

  const internals: DelegationInternals = {
    transportFor: transportFor ?? (() => transport),
    recordOf: (run) => records.get(run),
    openRecord(run, conversationId) {
      const known = records.get(run)
      // A record belongs to one conversation. If the run has moved to another, a new record
      // replaces the old one, and calls already routed keep the old one through their context.
      if (known?.conversationId === conversationId) return known
      const record = new DelegationRecord(conversationId)
      records.set(run, record)
      return record
    },
    route(record, message, call) {
      // Noted before the router has loaded. The run's end may arrive in the meantime, and it is
      // held back only if the call already counts as outstanding.
      record.outstanding.add(call.callId)
      const context = contextOf(record, message, call)
      loadRouter()
        .then((router) => router.route(call, context))
        .catch((failure) => {
          const which = `${call.toolName} (${call.callId})`
          console.error(`intelligence: the delegated call ${which} could not be routed`, failure)
          // A call that could not be routed is still settled, or the run would wait for it without
          // end.
          context.done(call.callId)
        })
    },
  }

  function contextOf(record: DelegationRecord, message: TurnStore, call: DelegatedCall): RouteContext {
    // The call is removed before the wake-up, so whoever is woken sees the current set. Callers
    // that know of a continuation store it in `resume` first, for the same reason.
    function settle(callId: string) {
      record.outstanding.delete(callId)
      record.wake?.()
    }
    return {
      signal: record.controller.signal,
      continueTurn(requestId) {
        // This page's own continuation replaces one by the owner, but not an earlier one of its
        // own. After owner `r1`, self `r2` and self `r3`, the record holds `r2`.
        if (record.resume?.by !== 'self') record.resume = { requestId, by: 'self' }
        settle(call.callId)
      },
      ownerContinued(requestId) {
        // Fills the place only if it is empty, so it never displaces a continuation of this page.
        record.resume ??= { requestId, by: 'owner' }
        settle(call.callId)
      },
      done: settle,
      draw: (_call, outcome) => drawOutcome(message, call, outcome),
      waiting({ callId, toolName: name }, text) {
        const timestamp = Date.now() / 1000
        message.apply({ type: 'tool', event: 'tool_progress', callId, name, message: text, timestamp })
      },
    }
  }

  /**
   * Holds back the events that end the run, as long as it waits for tool calls and `mayGoOn` says that it may continue.
   */
  function withoutEnd(record: DelegationRecord, events: readonly RunEvent[], mayGoOn: () => boolean) {
    // The order of events matters, since `awaiting_client` has to set `parkedOn` before an end is
    // looked at. With call `a` outstanding, `[awaiting_client, settled]` lets the first through
    // and holds `settled`. A run that was never parked keeps its end.
    return events.filter((event) => {
      if (event.type === 'awaiting_client') record.parkedOn = event.pendingCallIds
      if (!isEnd(event) || record.parkedOn === null || !mayGoOn()) return true
      record.held.push(event)
      record.ended ||= event.type === 'ended'
      return false
    })
  }

  /** Another page owns the run. Its end is kept back while it is parked, since that page may still go on with it. */
  function watchedEvents(run: RunStore, events: readonly RunEvent[], state: RunFrameState): readonly RunEvent[] {
    const known = records.get(run)
    // A frame that comes after a held `ended` shows that the other page went on with the run. The
    // held events are taken off the record without being emitted, and the run is marked as
    // resumed.
    if (known?.ended) {
      known.release()
      known.parkedOn = null
      run.apply({ type: 'resumed' })
    }
    // As long as the run has not been parked, its events pass through untouched and no record is
    // opened.
    if (!known?.parkedOn && !events.some(({ type }) => type === 'awaiting_client')) return events
    const conversationId = state.conversationId ?? run.getSnapshot().conversationId ?? ''
    const record = internals.openRecord(run, conversationId)
    // This page cannot know whether the owner will continue, so every end of a parked run is held
    // until `carry` emits it or a later frame overtakes it.
    return withoutEnd(record, events, () => true)
  }

  return {
    active: executors !== undefined,
    facts() {
      const capabilities = executors?.capabilities?.() ?? []
      return { reads: HOLD_READS, ...(capabilities.length > 0 && { capabilities }) }
    },
    frame(run, message, envelope, reduced, source, state) {
      reportReasoningLeak(run, message, reduced.run, state)
      // Leaves before the envelope is searched for a call. Otherwise this page would answer the
      // same call as the page that owns the run.
      if (observed.has(run)) return watchedEvents(run, reduced.run, state)
      const { conversationId, requestId } = state
      if (!executors || conversationId === null) return reduced.run
      const call = delegatedCallOf(envelope)
      if (call) {
        const record = internals.openRecord(run, conversationId)
        internals.route(record, message, {
          ...call,
          conversationId,
          requestId,
          source: source === 'first' && !continued.has(run) ? 'live' : 'replayed',
          ...(unstored.has(run) && { unstored: true }),
        })
      }
      // Looked up again because the record may come from an earlier frame, when this one brought
      // no call.
      const record = records.get(run)
      if (!record) return reduced.run
      // The page owes an answer, or is about to go on with the turn.
      return withoutEnd(record, reduced.run, () => record.outstanding.size > 0 || record.resume !== null)
    },
    heldEnded: (run) => records.get(run)?.ended === true,
    async carry(run, _message, follow, emit, extras) {
      const record = records.get(run)
      // Nothing was held back, so the run has ended normally and the code for resuming need not be
      // loaded.
      if (!record || record.held.length === 0) return
      if (observed.has(run)) {
        // Takes the held events out before emitting them, so the end that was kept back now
        // reaches the run.
        const held = record.release()
        record.parkedOn = null
        for (const event of held) emit(event)
        return
      }
      const { carry } = await loadResume()
      await carry(internals, {
        run,
        emit,
        extras,
        follow(first) {
          // Marked before the new stream is followed, since its very first frame may already bring
          // a call.
          continued.add(run)
          if (replayed.has(run)) run.apply({ type: 'step', text: NO_ANSWER_STEP })
          return follow(first)
        },
      })
    },
    stop: (run) => records.get(run)?.controller.abort(),
    forget(run) {
      // Aborting has to come first: once the record is deleted, its controller can no longer be
      // reached, and executors still at work would not hear of it.
      records.get(run)?.controller.abort()
      records.delete(run)
      for (const runs of [replayed, unstored, observed, continued]) runs.delete(run)
    },
    unstored: (run) => void unstored.add(run),
    observe: (run) => void observed.add(run),
    watched: (run) => observed.has(run),
    async replay(conversationId, open, signal, resume) {
      if (!executors) return null
      // Both modules are loaded side by side, as the replay needs the router for the calls it
      // finds.
      const [{ replay }, router] = await Promise.all([loadResume(), loadRouter()])
      const stores = await replay(internals, router, { conversationId, open, signal, resume })
      if (!stores) return null
      const { run } = stores
      replayed.add(run)
      const awaitsAnswers = (run.getSnapshot().awaitingClient ?? []).length > 0
      // The text says that no answer is needed only if `resume` is set and the run lists no
      // awaited calls. Any other case announces a pending action.
      run.apply({ type: 'step', text: resume && !awaitsAnswers ? NO_ANSWER_STEP : PENDING_ACTION_STEP })
      return stores
    },
  }
}
