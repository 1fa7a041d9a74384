/*
 * Holds the loops in which a call waits for another page, for the network or for its claim.
 * `waitForClaim` and `waitForHoldToLapse` end in an answer that tells whether this page may go on;
 * `watchForeignCall` only looks on. Each loop asks the service, reports to the shared route and
 * sleeps on a `WatchPace`. A pending list that was read and lacks the call means that it was
 * settled elsewhere, so the route hears `ownerContinued`.
 */
import { isFutureTime, parseTimestamp } from '../../client-facts'
import type { DelegatedCall } from '../delegated-call'
import type { Claim } from './claims'
import type { CallService } from './service'
import type { SharedRoute } from './shared-route'
import { type DelegatedCallTiming, rest, WatchPace } from './timing'

/** One call on its way through the router. */
export interface Routed {
  readonly call: DelegatedCall
  readonly service: CallService
  readonly context: SharedRoute
  readonly timing: DelegatedCallTiming
}

/**
 * These labels may be sent again in each round of a loop: `SharedRoute.waiting` passes a label on
 * only when it differs from the last one.
 */
const WAITING_FOR_STARTER = 'Waiting for the page that started this'
const ANSWERED_ELSEWHERE = 'Answered on another page'
export const RECONNECTING = 'Reconnecting'

/** The calls that are still pending; null when they could not be read. */
async function readPending({ call, service, context }: Routed, waitsFor: string) {
  try {
    return await service.pending(context.signal)
  } catch (failure) {
    if (!context.signal.aborted) {
      const what = `could not read the pending calls while ${call.toolName} waits for ${waitsFor}`
      console.error(`intelligence tools: ${what}`, failure)
    }
    // Null must stay distinct from an empty list: an empty list proves that the call is settled, a
    // failed read proves nothing and leads to another try.
    return null
  }
}

export const isSame = (call: DelegatedCall) => (other: DelegatedCall) => other.callId === call.callId

const THE_STARTER = 'the page that started it'

/** Waits until this page may run the call. Null: it never may. Undefined: the service knows no claims. */
export async function waitForClaim(
  routed: Routed,
  instanceId: string,
  takeover: boolean,
): Promise<Claim | undefined | null> {
  const { call, service, context, timing } = routed
  const { requestId, callId } = call
  const { signal } = context
  const { retryDelaysMs, watchMaxMs, outboxMs } = timing
  const pace = new WatchPace(timing)
  let errors = 0
  let wasElsewhere = false
  while (!signal.aborted) {
    if (takeover) {
      const pending = await readPending(routed, THE_STARTER)
      const own = pending?.find(isSame(call))
      if (pending && !own) {
        context.ownerContinued(requestId)
        return null
      }
      const isHeld = isFutureTime(own?.holdUntil)
      if (isHeld) context.waiting(call, WAITING_FOR_STARTER)
      // When the list could not be read, `own` is missing too, and a takeover must not claim
      // without knowing the hold.
      if (!own || isHeld) {
        // `wait` tests for undefined alone, so a null would count as the time 0 and always give
        // the shortest wait.
        await pace.wait(signal, parseTimestamp(own?.holdUntil) ?? undefined)
        continue
      }
    }
    const { state, leaseMs } = await service.claim(call, instanceId, takeover, signal)
    if (signal.aborted) break
    switch (state) {
      case 'claimed':
        return { instanceId, leaseMs }
      case 'unsupported':
        return undefined
      case 'gone':
        // A takeover, or an earlier `elsewhere`, means that another page was in charge of the
        // call, so the turn goes on there. Otherwise this page just has nothing more to do.
        if (takeover || wasElsewhere) context.ownerContinued(requestId)
        else context.done(callId)
        return null
      case 'error':
        errors += 1
        if (errors > retryDelaysMs.length) context.waiting(call, RECONNECTING)
        // With the default timing the first three errors wait 1, 2 and 4 seconds. The fourth shows
        // the label and waits min(15, 20) = 15 seconds, as do later ones. The count isn't reset by
        // other states in between.
        await rest(retryDelaysMs[errors - 1] ?? Math.min(watchMaxMs, outboxMs), signal)
        break
      case 'elsewhere':
        wasElsewhere = true
        context.waiting(call, ANSWERED_ELSEWHERE)
        await pace.wait(signal)
        break
      case 'held':
        context.waiting(call, WAITING_FOR_STARTER)
        await pace.wait(signal)
        break
      case 'busy':
        await pace.wait(signal)
    }
  }
  // Reached only after an abort. The route gets no verdict from here.
  return null
}

/** Waits while the page that started the run may still answer. False when the call is settled without this page. */
export async function waitForHoldToLapse(routed: Routed): Promise<boolean> {
  const { call, context, timing } = routed
  const pace = new WatchPace(timing)
  while (!context.signal.aborted) {
    const pending = await readPending(routed, THE_STARTER)
    const own = pending?.find(isSame(call))
    if (pending && !own) {
      context.ownerContinued(call.requestId)
      return false
    }
    if (own && !isFutureTime(own.holdUntil)) return true
    if (own) context.waiting(call, WAITING_FOR_STARTER)
    await pace.wait(context.signal, parseTimestamp(own?.holdUntil) ?? undefined)
  }
  return false
}

/** The call is for the person's local app. This page only looks whether it has been answered. */
export async function watchForeignCall(routed: Routed): Promise<void> {
  const { call, context, timing } = routed
  // A call that came from the pending list starts at the slowest pace, 15 seconds by default;
  // other calls start with the fast window.
  const pace = new WatchPace(timing, { isSlow: call.source === 'pending' })
  let known: string | undefined
  for (;;) {
    await pace.wait(context.signal)
    if (context.signal.aborted) return
    const pending = await readPending(routed, 'its owner')
    if (!pending) continue
    if (!pending.some(isSame(call))) return context.ownerContinued(call.requestId)
    // Sorted, so that a mere change of order doesn't count as news. The first list read only sets
    // the mark to compare with; a later difference brings quick looks again.
    const ids = JSON.stringify(pending.map(({ callId }) => callId).toSorted())
    if (known !== undefined && known !== ids) pace.quicken()
    known = ids
  }
}
