/*
 * Carries one attempt to send a message from its preparation to the end of its run, and works out
 * what happened when no clear answer came. `attemptOver` prepares, posts, accepts and follows; a
 * failure on the way goes to `afterFailure`, which sorts it by whether a request left and who
 * refused it. Requests without an answer are listed in `sending.unanswered`, and `adoptLate` asks
 * about them before the words go out again or are given up as lost. The result is an outcome, or
 * "again" when the caller should make another attempt.
 */
import { OrvekApiError } from '@quendal/backend/wire'
import { withSignals } from '@quendal/kit/joined-signals'
import { messageOf } from '@quendal/kit/message-of'
import { nap } from '@quendal/kit/nap'
import { isOutdatedPress } from '@quendal/kit/time-since'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { initialFrameState } from '../frames'
import { noteStartedHere } from '../own-runs'
import { RUN_IN_FLIGHT } from '../refusals'
import {
  cancelAhead,
  continueConversation,
  isOfService,
  readServerCode,
  startAgentRun,
  startMandateRun,
  startManualRun,
} from '../requests'
import { TASK_CANCELLED_KIND } from '../run'
import type { RunStream } from '../streams'
import { type Attempt, attemptTransport, DryRunAnswered, databaseProbe } from './attempt-transport'
import { carryToolCalls, followRun } from './following'
import { NotPrepared, type PreparedTurn, prepareTurn, SendRefused } from './prepare'
import { lostDescription, notSentDescription, serviceRefusalEvent, UNCONFIRMED } from './problems'
import type { SendOutcome } from './send-request'
import { emitOf, type Sending, StoppedBeforeSend, stoppedBeforeSending, tellListener, untilStopped } from './sending'
import { checkAgain, checkStartStatus, STATUS_PROBE_DELAYS_MS, type StartStatus, waitForNetwork } from './start-status'
import { cancelIfStopping, sendCancel, withdrawResult, withdrawStopped } from './stop'
import { type TurnCall, withRequestOverrides } from './turn-body'

const RUN_IN_FLIGHT_PAUSE_MS = 750
/**
 * Multiplied by the number of the resend: 1500 ms before the first, 3000 before the second.
 */
const RESEND_WAIT_MS = 1500

/** "again": the message is to be sent once more. */
type AttemptEnd = SendOutcome | 'again'

function post(call: TurnCall, { transport }: Attempt, signal: AbortSignal): Promise<RunStream> {
  const body = withRequestOverrides(call.body)
  const options = { signal }
  if (call.kind === 'manual') return startManualRun(transport, body, options)
  if (call.kind === 'agent') return startAgentRun(transport, call.id, body, options)
  if (call.kind === 'mandate') return startMandateRun(transport, call.id, body, options)
  return continueConversation(transport, call.id, body, options)
}

/** The service has the request. From here on, the run is its own. */
function accept(sending: Sending, requestId: string, conversationId: string | null): void {
  // Called as soon as a run is known to exist, before any of its events are read: the frames start
  // afresh under this request id, and the listeners hear of the acceptance first.
  const { record, request } = sending
  record.frames = initialFrameState(sending.conversationId, requestId)
  record.attemptRequestId = requestId
  noteStartedHere(requestId)
  sending.isTaken = true
  emitOf(sending, { type: 'accepted', requestId })
  tellListener('an accepted', () => request.onAccepted?.({ requestId, conversationId }))
}

/**
 * Follows the run to its end, then handles its tool calls, and at last looks whether the turn was
 * withdrawn. `first` holds the stream of a fresh post; an adopted run has none, since its answer
 * was lost.
 */
async function follow(
  sending: Sending,
  first?: { readonly events: RunStream['events']; readonly wire: AbortController },
) {
  const { core, run, message, record, request, conversationId } = sending
  const { signal } = request
  await followRun(core, { run, message, record, signal, first })
  await carryToolCalls(core, { run, message, record, signal })
  return { conversationId, ...(await withdrawResult(core, run, record)) }
}

/** The service has a request that got no answer. */
function adopt(sending: Sending, requestId: string): Promise<SendOutcome> {
  // An unsaved send reports null as its conversation. The "disconnected" event comes after the
  // acceptance, because the run exists and just its stream is missing.
  accept(sending, requestId, sending.request.unsaved ? null : sending.conversationId)
  emitOf(sending, { type: 'disconnected' })
  return follow(sending)
}

function unconfirmed(
  sending: Sending,
  status: 'unknown' | 'offline',
  failure: unknown,
  requestId: string,
): SendOutcome {
  // The id is written last, so it holds even if the description brings its own `request_id`.
  const details = { ...lostDescription(failure, requestId).details, request_id: requestId }
  emitOf(sending, { type: 'error', kind: 'send_unconfirmed', message: UNCONFIRMED[status], details })
  return { conversationId: sending.conversationId }
}

function checkOf({ core, record, request }: Sending, requestId: string) {
  const { signal, statusOfflineLimitMs: offlineLimitMs } = request
  return { transport: core.transportOf(record), requestId, signal, offlineLimitMs }
}

/** The request never arrived, so it may be sent again. */
async function resend(sending: Sending, failure: unknown, requestId: string): Promise<AttemptEnd> {
  const { core, request, conversationId, record, stop } = sending
  const { signal, statusOfflineLimitMs } = request
  if (stop.aborted) return stoppedBeforeSending(sending)
  // Each resend uses up one of those left and waits longer than the one before. If the network
  // isn't back, the caller has aborted or the press is too old, the code goes on to the final
  // check below instead of sending.
  if (sending.resendsLeft > 0) {
    sending.resendsLeft -= 1
    sending.resends += 1
    const { resends } = sending
    tellListener('a resending', () => request.onResending?.(resends))
    const waited = waitForNetwork(RESEND_WAIT_MS * resends, signal, statusOfflineLimitMs)
    // A rejected wait is read as a stop.
    const network = await untilStopped(stop, waited).catch(() => 'stopped' as const)
    if (network === 'stopped') return stoppedBeforeSending(sending)
    // The age of the press counts just when an offline limit was set; without one, a message may
    // be resent however old it is.
    const isOutdated = statusOfflineLimitMs !== undefined && isOutdatedPress(record.sentAt, core.clock.epoch())
    if (network === 'online' && !signal?.aborted && !isOutdated) return 'again'
  }
  // The person is about to be told that they may send the words again, so the service must not have them already.
  const late = await adoptLate(sending)
  if (late) return late
  emitOf(sending, { type: 'disconnected', lost: lostDescription(failure, requestId) })
  return { conversationId }
}

async function afterStatus(
  sending: Sending,
  status: StartStatus,
  failure: unknown,
  requestId: string,
): Promise<AttemptEnd> {
  // "held" means that the service has the request, so its run is followed; "never" allows a
  // resend. What remains is "unknown" or "offline", where a resend could double the message, so
  // the person is told that it is unconfirmed.
  if (status === 'aborted') return { conversationId: sending.conversationId }
  if (status === 'held') return adopt(sending, requestId)
  if (status === 'never') return resend(sending, failure, requestId)
  return unconfirmed(sending, status, failure, requestId)
}

/**
 * Whether the service has the request by now. When it hasn't, the request is cancelled ahead: if the network still
 * brings it, it never runs. Until that was answered, nobody can tell, and the words must not go out again.
 */
async function lateStatus(sending: Sending, requestId: string): Promise<StartStatus> {
  const check = checkOf(sending, requestId)
  const { signal } = check
  // The first round starts without a delay, and the later ones wait for the probe delays in turn.
  // A further round is needed just when the status was "never" but the cancel failed.
  for (const delay of [0, ...STATUS_PROBE_DELAYS_MS]) {
    const network = await waitForNetwork(delay, signal, check.offlineLimitMs)
    if (network !== 'online') return network
    const status = await checkAgain(check)
    if (status !== 'never') return status
    const isCancelled = await cancelAhead(check.transport, requestId, signal ? { signal } : {}).then(
      () => true,
      () => false,
    )
    // The request may have arrived between the check and the cancel, so the status is asked once
    // more after the cancel has been answered.
    if (isCancelled) return checkAgain(check)
  }
  return 'unknown'
}

/**
 * Asks once more for each request that got no answer. One of them may have arrived meanwhile, and then the message must
 * not go out a second time. Nothing is returned when all of them are unknown to the service.
 */
async function adoptLate(sending: Sending): Promise<SendOutcome | undefined> {
  // Goes through the requests in the order in which they were sent and ends at the first whose
  // status isn't "never". On a first attempt the list is empty, and this costs nothing.
  for (const requestId of sending.unanswered) {
    const status = await lateStatus(sending, requestId)
    if (status === 'held') return adopt(sending, requestId)
    if (status === 'aborted') return { conversationId: sending.conversationId }
    if (status !== 'never') return unconfirmed(sending, status, new Error('The last try got no answer.'), requestId)
  }
  return undefined
}

/** The person has stopped the run while its request was on its way, and no answer came. */
async function stoppedOnTheWay(sending: Sending, requestId: string): Promise<SendOutcome> {
  const { core, run, record, conversationId } = sending
  const cancelled = (message: string) => emitOf(sending, { type: 'error', kind: TASK_CANCELLED_KIND, message })
  // A cancel that fails is no error here but an answer: the server was not reached, so it stays
  // open whether the message was taken.
  const isCancelled = await sendCancel(core, run, record).then(
    () => true,
    () => false,
  )
  if (!isCancelled) {
    emitOf(sending, { type: 'disconnected' })
    return { conversationId, withdrawFailed: 'The Stop could not reach the server.', withdrawUnknown: true }
  }
  // Without a wish to take the message back, or when it is stored and not being taken back, the
  // run is reported as cancelled and the outcome claims no withdrawal.
  if (!record.takesBack || (record.isStored && !record.isTakenBack)) {
    cancelled('Stopped before the server answered.')
    return { conversationId }
  }
  const taken = 'Stopped before the server took it.'
  // Nothing was stored, so there is nothing to remove, and the withdrawal is complete with no
  // message ids and no charge.
  if (!record.isStored) {
    cancelled(taken)
    return { conversationId, withdrawn: true, pointsCharged: 0, withdrawnMessageIds: [] }
  }
  // Here the message may be taken back just as long as the server hasn't taken it. A status of
  // "held" therefore leads back to following the run, "never" goes on to the withdrawal, and an
  // unclear status keeps the words.
  if (record.takesBack === 'until-taken') {
    const status = await checkStartStatus({ ...checkOf(sending, requestId), arrived: databaseProbe(sending) })
    if (status === 'aborted') return { conversationId }
    if (status === 'held') return adopt(sending, requestId)
    if (status !== 'never') {
      const kept = 'its words are kept, the turn not taken back'
      console.error(
        `agent-chat: whether the server saved stopped send ${requestId} could not be read (${status}); ${kept}`,
      )
      emitOf(sending, { type: 'disconnected' })
      const withdrawFailed = 'Whether the server saved this message could not be checked.'
      return { conversationId, withdrawFailed, withdrawUnknown: true }
    }
  }
  // Three ends are told apart: withdrawn, not known, and stopped without a withdrawal. The outcome
  // carries the details in each case.
  const result = await withdrawStopped(core, record, requestId, true)
  if (result.withdrawn) cancelled(taken)
  else if (result.withdrawUnknown) {
    emitOf(sending, { type: 'disconnected' })
  } else cancelled('Stopped.')
  return { conversationId, ...result }
}

/**
 * Limits the waiting below to ordinary messages in an existing conversation, where an earlier run
 * can still be under way.
 */
const isLaterTurn = ({ conversationId, retry, unsaved, sealed, dryRun }: Sending['request']) =>
  conversationId !== null && !retry && !unsaved && !sealed && !dryRun

async function refusedByService(sending: Sending, refusal: OrvekApiError): Promise<AttemptEnd> {
  const { request, conversationId, stop, inFlightDeadline } = sending
  const isInFlight = refusal.status === 409 && readServerCode(refusal) === RUN_IN_FLIGHT
  // A conflict with a running turn is tried again every 750 ms until the deadline of the sending
  // has passed. Any other refusal is final at once.
  if (!isInFlight || !isLaterTurn(request) || Date.now() >= inFlightDeadline) {
    emitOf(sending, serviceRefusalEvent(refusal))
    return { conversationId }
  }
  // The pause is tied to the stop signal, so a stop ends it early by rejection, and the message
  // isn't sent again.
  const isStopped = await nap(RUN_IN_FLIGHT_PAUSE_MS, stop).then(
    () => false,
    () => true,
  )
  return isStopped ? stoppedBeforeSending(sending) : 'again'
}

/**
 * A server on the way to the service has failed, maybe after the message went through. Only when the service has never
 * had the message, and never will, was it refused.
 */
async function refusedOnTheWay(sending: Sending, refusal: OrvekApiError, requestId: string): Promise<AttemptEnd> {
  const status = await checkStartStatus({ ...checkOf(sending, requestId), arrived: databaseProbe(sending) })
  if (status !== 'never') return afterStatus(sending, status, refusal, requestId)
  // This request is already in `unanswered`, so `adoptLate` also cancels it ahead. Just when that
  // finds nothing is the refusal passed on as final.
  return (await adoptLate(sending)) ?? refusedByService(sending, refusal)
}

/**
 * The order of the checks matters. Ends that need no question to the server come first, then
 * refusals by the service itself, then a caller that has left. After the check for a null id, a
 * request was surely handed over, and its fate has to be asked.
 */
async function afterFailure(sending: Sending, failure: unknown, requestId: string | null): Promise<AttemptEnd> {
  const { conversationId, stop } = sending
  if (failure instanceof DryRunAnswered) return { conversationId, dryRun: failure.dryRun }
  if (failure instanceof StoppedBeforeSend || (stop.aborted && requestId === null)) return stoppedBeforeSending(sending)
  if (failure instanceof SendRefused) {
    emitOf(sending, { type: 'error', kind: failure.kind, message: failure.message })
    return { conversationId }
  }
  // With a null id, the refusal came while the message was being prepared, so there is no request
  // whose fate could be open.
  if (failure instanceof OrvekApiError && (requestId === null || isOfService(failure))) {
    return refusedByService(sending, failure)
  }
  // The caller has stopped reading. The run goes on, or never began.
  if (textFieldOf(failure, 'name') === 'AbortError') return { conversationId }
  if (requestId === null) {
    const [step, cause] = failure instanceof NotPrepared ? [failure.step, failure.cause] : ['prepare' as const, failure]
    console.error(`agent-chat send: the message could not be made ready to send (${messageOf(cause)})`, cause)
    emitOf(sending, { type: 'disconnected', notSent: notSentDescription(cause, step) })
    return { conversationId }
  }
  // Listed before anything else is tried, because `adoptLate`, in this attempt and in the next,
  // knows of a request just through this list.
  sending.unanswered.push(requestId)
  if (stop.aborted) return stoppedOnTheWay(sending, requestId)
  if (failure instanceof OrvekApiError) return refusedOnTheWay(sending, failure, requestId)
  const status = await checkStartStatus({ ...checkOf(sending, requestId), arrived: databaseProbe(sending) })
  return afterStatus(sending, status, failure, requestId)
}

async function attemptOver(wire: AbortController, signal: AbortSignal, sending: Sending): Promise<AttemptEnd> {
  const { core, run, record, stop } = sending
  // Stays undefined until the preparation is done, so a failure before that reaches `afterFailure`
  // with a null id.
  let attempt: Attempt | undefined
  let stream: RunStream
  try {
    const prepared: PreparedTurn = await prepareTurn(sending)
    // The stop may have come during the preparation, and nothing has been posted yet.
    if (stop.aborted) throw new StoppedBeforeSend()
    // An earlier try may have arrived while this one was being prepared. Posting without this
    // check could send the message twice.
    const late = await adoptLate(sending)
    if (late) return late
    attempt = attemptTransport(sending, prepared)
    stream = await post(prepared.call, attempt, signal)
  } catch (failure) {
    return afterFailure(sending, failure, attempt?.requestId ?? null)
  }
  // Outside the `try`, so that a failure while following the run is not mistaken for a failed send
  // and answered with a resend. The id from the stream goes before the one made here.
  accept(sending, stream.requestId ?? attempt.requestId ?? '', stream.conversationId)
  // A stop pressed while the post was under way can be carried out now that the run has an id.
  cancelIfStopping(core, run, record)
  return follow(sending, { events: stream.events, wire })
}

/** One attempt of a send, up to the end of the run that comes of it. */
export function attemptSend(sending: Sending): Promise<AttemptEnd> {
  // A controller of its own, joined with the caller's signal, lets the stream of this attempt be
  // ended without aborting the whole request. It is handed on to `followRun` together with the
  // events.
  const wire = new AbortController()
  return withSignals([sending.request.signal, wire.signal], (signal) => attemptOver(wire, signal, sending))
}
