/*
 * Stops runs and takes their turns back. A stop first decides whether the turn may come back, then
 * aborts the send, tells the run, and cancels on the service under the run's request id. The run's
 * record carries that decision, along with one cancel and one withdrawal per request id, so
 * repeated calls share an answer. Once the run has ended, the same record tells what became of the
 * turn. A run whose answer is too late takes a way of its own, which withdraws the turn only after
 * the run has ended.
 */
import { messageOf } from '@quendal/kit/message-of'
import { fieldOf, isFiniteNumber, stringOrEmpty } from '@quendal/kit/unknown-value'
import { textsOf } from '../client-facts'
import { markStopped } from '../own-runs'
import { cancelRun, readServerCode, retryRunNow, withdrawTurn } from '../requests'
import { isTerminalPhase, type RunStore, TASK_CANCELLED_KIND, type TakenBack } from '../run'
import type { TurnState } from '../turn'
import type { EngineCore } from './core'
import type { RunRecord, Withdrawal } from './run-record'
import type { WithdrawResult } from './send-request'

/** Why a send's stop signal is aborted. */
export const STOP_TOKEN = Object.freeze({ name: 'AgentRunStopped' })

/**
 * Counted from the answer to the cancel, not from the person's stop.
 */
const STOP_SETTLE_MS = 1500

const NOT_TAKEN_BACK = 'The turn could not be taken back.'

/**
 * True while the person has seen nothing of a reply. Text of spaces alone and rows with empty
 * parts don't count, but a single tool, citation or directive does.
 */
function isUnanswered({ segments, text, tools, citations, directives, rows }: TurnState): boolean {
  const lists = [segments, tools, citations, directives]
  const hasRows = rows.some(
    ({ content, parts }) => content || parts.some(({ grown, regions }) => grown !== '' || regions.length > 0),
  )
  return lists.every(({ length }) => length === 0) && text.trim() === '' && !hasRows
}

/**
 * Reads stopMode, so the caller must have set it for this stop already.
 */
function mayTakeBack(run: RunStore, record: RunRecord): boolean {
  const { phase, requestId } = run.getSnapshot()
  const { takesBack, stopMode, message } = record
  if (!takesBack || stopMode !== 'cancel' || !record.isOwnTurn || !message || isTerminalPhase(phase)) return false
  // With 'until-taken' the way back closes as soon as the snapshot has a request id, even if no
  // word of the answer has come.
  return isUnanswered(message.getSnapshot()) && !(takesBack === 'until-taken' && requestId !== null)
}

/** The service has heard of the stop. If it goes on all the same, or can't be heard any more, the run ends here. */
function settleSoon(core: EngineCore, run: RunStore, record: RunRecord): void {
  clearTimeout(record.stopTimer)
  const isOpen = () => {
    const { phase } = run.getSnapshot()
    return core.isCurrent(run, record) && (phase === 'stopping' || phase === 'reconnecting')
  }
  if (!isOpen()) return
  // The run may end or get another record while the timer waits, so isOpen is asked again when it
  // fires.
  record.stopTimer = setTimeout(() => {
    if (!isOpen()) return
    // Set before the event goes out, so that the record is already right for whatever the event
    // sets off.
    record.isStopSettled = true
    core.emit(run, record.message, { type: 'error', kind: TASK_CANCELLED_KIND, message: 'Stopped.' })
  }, STOP_SETTLE_MS)
}

/** Cancels the run on the service, once. A cancel that wasn't answered does not count, so that it can be sent again. */
export function sendCancel(core: EngineCore, run: RunStore, record: RunRecord): Promise<unknown> {
  const requestId = core.requestIdOf(run) ?? ''
  // A second stop gets the same promise, whether it is still pending or answered. A run that goes
  // on under a new id needs a cancel of its own.
  if (record.cancel?.requestId === requestId) return record.cancel.answer
  // Stopping the follower gives the last sequence number it has seen. Without a follower the
  // stored cursor is used, and 0 if there is none.
  const seenSeq = record.follower?.stop().seq ?? record.cursor?.lastSeq ?? 0
  const answer = cancelRun(core.transportOf(record), requestId, { mode: record.stopMode, seenSeq })
  const cancel = { requestId, answer }
  record.cancel = cancel
  // Both outcomes are handled here, but the caller gets the untouched promise and still sees a
  // failure.
  answer.then(
    () => settleSoon(core, run, record),
    () => {
      // A late failure may belong to an older request id. The comparison keeps it from clearing
      // the newer cancel.
      if (record.cancel === cancel) record.cancel = undefined
    },
  )
  return answer
}

/** The run was found again, or has only now got its id, and is still to be stopped. */
export function cancelIfStopping(core: EngineCore, run: RunStore, record: RunRecord): void {
  if (run.getSnapshot().phase !== 'stopping') return
  // No caller waits for this cancel, so its failure is logged instead of thrown.
  sendCancel(core, run, record).catch((failure) => {
    console.error('agent-chat: stop could not reach the server', failure)
  })
}

/**
 * A failure is turned into a value, so the promise may be left alone without an unhandled
 * rejection. It also stays on the record until withdrawStopped clears it.
 */
function startWithdrawal(core: EngineCore, record: RunRecord, requestId: string): Promise<Withdrawal> {
  if (record.withdrawal?.requestId === requestId) return record.withdrawal.answer
  const answer = withdrawTurn(core.transportOf(record), record.conversationId ?? '', requestId).then(
    (answered) => ({ answer: answered }),
    (failure: unknown) => ({ failure }),
  )
  record.withdrawal = { requestId, answer }
  return answer
}

export async function stopRun(
  core: EngineCore,
  run: RunStore,
  { mode = 'cancel' }: { readonly mode?: 'cancel' | 'interrupt' } = {},
): Promise<void> {
  const record = core.recordOf(run)
  record.stopMode = mode
  // Decided before the abort and the stop event, from what the person had in view when stopping.
  if (mayTakeBack(run, record)) {
    record.isTakenBack = true
    if (core.requestIdOf(run) !== null) record.listeners.onTakingBack?.()
  }
  record.stopController?.abort(STOP_TOKEN)
  core.emit(run, record.message, { type: 'stop' })
  core.delegation.stop(run)

  const requestId = core.requestIdOf(run)
  // Without an id the service has no run to cancel, and the abort has done all there is to do. If
  // an id turns up later, cancelIfStopping can send the cancel.
  if (requestId === null) return
  markStopped(requestId)
  const cancelled = sendCancel(core, run, record)
  // The withdrawal starts beside the cancel to save time. It may come too early, and
  // withdrawStopped then repeats it.
  if (record.isTakenBack && record.isStored && record.takesBack !== 'until-taken') {
    void startWithdrawal(core, record, requestId)
  }
  // Awaited last, so that a failed cancel rejects the stop but doesn't hold back the withdrawal.
  await cancelled
}

const statusOf = (withdrawal: Withdrawal) => ('failure' in withdrawal ? fieldOf(withdrawal.failure, 'status') : null)

/**
 * Says whether asking again is pointless. A 409 is final unless its code is 'turn_not_stopped',
 * which only means that the withdrawal came before the stop. A 404 is final only if the service
 * may never have had the turn; a 500 or a lost connection is asked again.
 */
function isFinal(withdrawal: Withdrawal, wasBeforeRun: boolean): boolean {
  if ('answer' in withdrawal) return true
  const status = statusOf(withdrawal)
  return (
    (status === 404 && wasBeforeRun) || (status === 409 && readServerCode(withdrawal.failure) !== 'turn_not_stopped')
  )
}

/** Takes a stopped turn back. `wasBeforeRun`: the service may never have had it, and then there is nothing to take. */
export async function withdrawStopped(
  core: EngineCore,
  record: RunRecord,
  requestId: string,
  wasBeforeRun: boolean,
): Promise<WithdrawResult> {
  let withdrawal = record.withdrawal?.requestId === requestId ? await record.withdrawal.answer : undefined
  if (!withdrawal || !isFinal(withdrawal, wasBeforeRun)) {
    // Without this, startWithdrawal would find the same id and return the old failure.
    record.withdrawal = undefined
    withdrawal = await startWithdrawal(core, record, requestId)
  }
  if ('answer' in withdrawal) {
    const { answer } = withdrawal
    // Points that aren't a finite number become null, which keeps an unknown charge apart from a
    // charge of 0.
    const points = fieldOf(answer, 'points_charged')
    return {
      withdrawn: true,
      pointsCharged: isFiniteNumber(points) ? points : null,
      chargeNote: stringOrEmpty(fieldOf(answer, 'charge_note')) || null,
      chargeErrorId: stringOrEmpty(fieldOf(answer, 'charge_error_id')) || null,
      withdrawnMessageIds: textsOf(fieldOf(answer, 'withdrawn_message_ids')),
    }
  }
  const status = statusOf(withdrawal)
  if (status === 404 && wasBeforeRun) return { withdrawn: true, pointsCharged: 0, withdrawnMessageIds: [] }
  const withdrawFailed = messageOf(withdrawal.failure) || NOT_TAKEN_BACK
  // A 409 is a clear no: the turn stays. After other failures nobody knows, which withdrawUnknown
  // tells the caller.
  if (status === 409) return { withdrawFailed }
  console.error('agent-chat: the stopped turn could not be withdrawn', withdrawal.failure)
  return { withdrawFailed, withdrawUnknown: true }
}

/** What became of a turn that was to be taken back, when its run has ended. */
export async function withdrawResult(core: EngineCore, run: RunStore, record: RunRecord): Promise<WithdrawResult> {
  const { phase } = run.getSnapshot()
  if (record.isTakenBack && phase === 'complete') {
    return { withdrawFailed: 'The reply finished before the Stop reached the server.', finishedFirst: true }
  }
  if (!record.isTakenBack || phase !== 'stopped') return {}
  // A chat that the service doesn't store has nothing to withdraw there, so the turn counts as
  // taken back at once.
  if (!record.isStored) return { withdrawn: true }
  const requestId = core.requestIdOf(run)
  const { wasStoppedBeforeRun } = record
  // An 'until-taken' turn that got as far as a run stays where it is, and the result says nothing
  // of a withdrawal.
  if (requestId === null || (record.takesBack === 'until-taken' && !wasStoppedBeforeRun)) return {}
  return withdrawStopped(core, record, requestId, wasStoppedBeforeRun)
}

/**
 * Resolves when the run reaches a terminal phase. It subscribes before its own first look, so a
 * run that has already ended resolves at once and leave is set by then.
 */
const terminal = (run: RunStore) =>
  new Promise<void>((resolve) => {
    const look = () => {
      if (!isTerminalPhase(run.getSnapshot().phase)) return
      leave()
      resolve()
    }
    const leave = run.subscribe(look)
    look()
  })

/** Stops a run whose answer comes too late, and takes its turn out of the conversation. */
export async function takeBackRun(core: EngineCore, run: RunStore): Promise<TakenBack> {
  const record = core.recordOf(run)
  const requestId = core.requestIdOf(run)
  // A stop that failed is logged and not passed on, since the run may still end and its turn can
  // then be withdrawn.
  await stopRun(core, run).catch((failure) => {
    console.error('agent-chat: a run being taken back could not be stopped', failure)
  })
  if (!record.send || !record.isStored || requestId === null) return 'taken_back'
  // The service can refuse to withdraw a turn that hasn't stopped, so the request waits for the
  // end of the run.
  await terminal(run)
  try {
    await withdrawTurn(core.transportOf(record), record.conversationId ?? '', requestId)
    return 'taken_back'
  } catch (failure) {
    const status = fieldOf(failure, 'status')
    // The service doesn't know the turn, which comes to the same as having taken it out.
    if (status === 404) return 'taken_back'
    if (status === 409) return 'stands'
    console.error("agent-chat: a late run's turn could not be taken back", failure)
    return 'unknown'
  }
}

/** False when the run offers no such thing. */
export async function retryNow(core: EngineCore, run: RunStore): Promise<boolean> {
  const { retry, requestId } = run.getSnapshot()
  if (!retry?.actions.retryNow || requestId === null) return false
  await retryRunNow(core.transportOf(core.recordOf(run)), requestId)
  return true
}

/**
 * Cancels the whole run by way of its retry offer, with the same shared cancel as a stop. It emits
 * no stop event and takes no turn back.
 */
export async function cancelRetry(core: EngineCore, run: RunStore): Promise<boolean> {
  const { retry, requestId } = run.getSnapshot()
  if (!retry?.actions.cancel || requestId === null) return false
  const record = core.recordOf(run)
  // An earlier interrupt may have left its mode on the record, and sendCancel sends whatever
  // stands there.
  record.stopMode = 'cancel'
  await sendCancel(core, run, record)
  return true
}
