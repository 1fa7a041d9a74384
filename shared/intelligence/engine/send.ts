/*
 * Carries one message from the press of "Send" to the end of its run, over as many attempts as
 * that takes. It opens a fresh record for the send, ties the caller's stop signal and the page's
 * closing to it, and then repeats the attempt until one gives an outcome. Words of chats that the
 * page or this computer keeps are recorded before the outcome is returned. Listeners are taken
 * down at the very end, however the loop is left.
 */
import { newRequestId } from '@quendal/backend'
import { pageWindow } from '@quendal/kit/page-window'
import { RUN_IN_FLIGHT_WAIT_MS } from '../refusals'
import { cancelRun } from '../requests'
import { isTerminalPhase } from '../run'
import { attemptSend } from './attempt'
import type { EngineCore } from './core'
import { type LatencyReport, LatencyReporter } from './latency'
import { RunMeter } from './run-meter'
import { RunRecord } from './run-record'
import type { RecordedTurn, SendOutcome, SendRequest } from './send-request'
import type { Sending } from './sending'
import { STOP_TOKEN, stopRun } from './stop'

/**
 * Used when the core's options name no number. A negative option counts as 0.
 */
const UNTAKEN_RESENDS = 2

async function reportLatency(core: EngineCore, { runStore: run }: SendRequest, report: LatencyReport): Promise<void> {
  const body = JSON.stringify({ ...report, request_id: core.requestIdOf(run) ?? '' })
  const headers = { 'Content-Type': 'application/json' }
  try {
    const transport = core.transportOf(core.recordOf(run))
    // keepalive lets the post finish even when the page is being left.
    const post = { method: 'POST', headers, body, keepalive: true }
    const { ok, status } = await transport.fetch('/ai/latency/client-report', post)
    if (!ok) console.warn(`intelligence: the latency report was refused (HTTP ${status})`)
  } catch (failure) {
    console.warn('intelligence: the latency report was not sent', failure)
  }
}

/**
 * Reads both stores at the moment of the call, so it serves a finished turn and one that is still
 * being answered. A retry leaves out the attachments.
 */
function turnSoFar({ text, attachments, retry, messageStore, runStore }: SendRequest, ended: string): RecordedTurn {
  const { segments, text: said, tools } = messageStore.getSnapshot()
  const finishReason = runStore.getSnapshot().usage?.finishReason
  return {
    user: text,
    ...(!retry && attachments && { parts: attachments }),
    reply: { segments, text: said, tools },
    ended,
    ...(finishReason && { finishReason }),
  }
}

/** Keeps what a sealed chat has been answered so far when its window goes. */
function keepWhenHidden(request: SendRequest): () => void {
  const { sealed, runStore } = request
  const page = pageWindow()
  // The empty function lets sendTurn call the result without asking whether there was anything to
  // watch.
  if (!sealed || !page) return () => {}
  const keep = () => {
    // An ended run is left to recordTurn, which would otherwise be joined by a 'partial' copy of
    // the same turn.
    if (isTerminalPhase(runStore.getSnapshot().phase)) return
    Promise.resolve()
      .then(() => sealed.record(turnSoFar(request, 'partial')))
      .catch((failure) => {
        const when = 'as the window closed'
        console.error(`agent-chat: a sealed answer in flight could not be kept on this device ${when}`, failure)
      })
  }
  page.addEventListener('pagehide', keep)
  return () => page.removeEventListener('pagehide', keep)
}

async function recordTurn(request: SendRequest, outcome: SendOutcome): Promise<void> {
  const { unsaved, sealed, runStore, messageStore } = request
  const { phase } = runStore.getSnapshot()
  // A run that ended in an error isn't recorded, nor is a turn that came back to the person or was
  // never really sent.
  if (outcome.withdrawn || outcome.dryRun || (phase !== 'complete' && phase !== 'stopped')) return
  const turn = turnSoFar(request, phase)
  try {
    await unsaved?.record?.(turn)
  } catch (failure) {
    console.error("agent-chat: an unsaved turn's words could not be kept on this page", failure)
  }
  try {
    await sealed?.record(turn)
  } catch (failure) {
    console.error("agent-chat: a sealed turn's words could not be kept on this device", failure)
    const words = "This turn's words could not be kept on this device."
    const warning = { code: 'sealed_words_not_kept', user_message: words, level: 'high' }
    // The person learns of this loss in the turn itself, while a failed record of an unsaved chat
    // is only logged.
    messageStore.apply({ type: 'warning', warning })
  }
}

/** The words are back with the person, so that no request which the network still holds may run. */
function cancelAhead({ core, record, unanswered }: Sending): void {
  // The cancels aren't awaited, and each has its own catch, so one that fails doesn't keep the
  // others from being sent.
  for (const requestId of unanswered) {
    cancelRun(core.transportOf(record), requestId).catch((failure) => {
      console.warn('agent-chat: a message that was taken back could not be cancelled ahead', failure)
    })
  }
}

/** Sends a message, and ends when its run does. Whatever goes wrong stands in the run's store, and is never thrown. */
export async function sendTurn(core: EngineCore, request: SendRequest): Promise<SendOutcome> {
  const { runStore: run, messageStore: message, unsaved, sealed, stopSignal } = request
  // A chat that is kept outside the service brings its own id, which goes before the request's. A
  // new id is made only when nobody has named one.
  const conversationId =
    unsaved?.id ?? sealed?.conversationId ?? request.conversationId ?? request.newConversationId ?? newRequestId()
  const pressedAt = request.pressedAt ?? core.clock.now()
  run.apply({ type: 'start', conversationId })

  const record = core.begin(run, new RunRecord(request, conversationId))
  const meter = new RunMeter(core.clock, pressedAt)
  record.meter = meter
  record.latency = new LatencyReporter(core.clock, pressedAt, (report) => void reportLatency(core, request, report))
  const settle = () => {
    if (isTerminalPhase(run.getSnapshot().phase)) meter.settle()
  }
  core.delegation.forget(run)
  if (unsaved || sealed || request.ephemeral || request.dryRun) core.delegation.unstored(run)

  const stop = new AbortController()
  const stopNow = () => {
    stopRun(core, run).catch((failure) => console.error('agent-chat: stop could not reach the server', failure))
  }
  record.stopController = stop
  stopSignal?.addEventListener('abort', stopNow, { once: true })
  // A signal that was aborted earlier fires no event, so the listener above would miss it. The
  // controller is aborted directly, and the first attempt already finds the stop.
  if (stopSignal?.aborted) stop.abort(STOP_TOKEN)
  const leave = [
    run.subscribe(settle),
    keepWhenHidden(request),
    () => stopSignal?.removeEventListener('abort', stopNow),
  ]

  // The same object goes into every attempt, so its counts and unanswered ids carry over. The
  // deadline is set once, and further attempts don't extend it. It is wall-clock time, unlike
  // pressedAt, so the two can't be compared.
  const sending: Sending = {
    core,
    request,
    run,
    message,
    record,
    conversationId,
    pressedAt,
    stop: stop.signal,
    inFlightDeadline: Date.now() + RUN_IN_FLIGHT_WAIT_MS,
    unanswered: [],
    resends: 0,
    resendsLeft: Math.max(0, core.options.untakenResends ?? UNTAKEN_RESENDS),
    isTaken: false,
    giveBack: undefined,
  }
  try {
    for (;;) {
      const end = await attemptSend(sending)
      // The values that were meant for this message alone wait for its next attempt, or for the next message.
      if (end === 'again' || end.withdrawn || !sending.isTaken) sending.giveBack?.()
      // Cleared after each attempt, so that a later one can't bring the same values back twice.
      sending.giveBack = undefined
      if (end !== 'again') {
        if (end.withdrawn) cancelAhead(sending)
        await recordTurn(request, end)
        return end
      }
      // The next attempt must not be taken for the one that has just ended.
      record.attemptRequestId = null
    }
  } finally {
    // Runs after recordTurn, so the page's closing is still watched while the words are being
    // kept.
    for (const end of leave) end()
    record.stopController = undefined
  }
}
