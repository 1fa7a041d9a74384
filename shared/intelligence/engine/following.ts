/*
 * Follows one run's stream and writes what arrives into the run store, the turn store and the
 * run's record. followRun starts a follower with the limits from wayOf and the reader from
 * envelopeHandler. Each envelope is reduced against record.frames, then its side events, message
 * events and delegation events are handed on in that order. When the follower is done, settleFrom
 * or giveUp turns its outcome into closing events. Callbacks that touch the stores first ask
 * core.isCurrent, so a record that is no longer the run's own stops writing. carryToolCalls
 * repeats followRun while tool calls are carried.
 */
import type { OrvekTransport } from '@quendal/backend/transport'
import { isAbort } from '@quendal/kit/is-abort'
import { holdSelfReload } from '@quendal/kit/self-reload-holds'
import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'
import {
  createStreamCursor,
  FOLLOW_SILENCE_MS,
  type FollowOptions,
  type FollowOutcome,
  followRunStream,
  type OpenStream,
  type StreamSource,
} from '../follow'
import { applyRunFrame } from '../frames'
import { isTerminalPhase, type RunPhase, type RunStore, USER_REQUEST_OPERATION } from '../run'
import type { RunStreamEnvelope } from '../streams'
import type { TurnEvent, TurnStore } from '../turn'
import type { EngineCore } from './core'
import { resumeBody } from './resume-body'
import type { RunRecord } from './run-record'
import { cancelIfStopping } from './stop'

/** Another way to follow a run than the engine's own. */
export type FollowWay =
  'none' | (Pick<FollowOptions, 'rejoinDelaysMs'> & { readonly open: NonNullable<FollowOptions['open']> })

/**
 * The record outlasts one call of followRun: its cursor and frame state are taken up again by the
 * next call with the same record.
 */
export interface Followed {
  readonly run: RunStore
  readonly message: TurnStore
  readonly record: RunRecord
  /** The stream that the run was started with. */
  readonly first?: OpenStream | undefined
  readonly signal?: AbortSignal | undefined
  /**
   * Absent means the engine's own way. 'none' allows no rejoin at all.
   */
  readonly way?: FollowWay | undefined
}

/** What the agent writes. Behind the point where the person has stopped the answer, nobody wants to see it. */
const PAST_STOP_EVENTS: ReadonlySet<string> = new Set<TurnEvent['type']>([
  'text',
  'reasoning_text',
  'citation',
  'part_open',
  'block_open',
  'block_partial',
  'block_close',
  'block_retract',
  'block_grow',
  'region_open',
  'region_partial',
  'region_close',
  'reasoning_open',
  'reasoning_grow',
  'reasoning_close',
  'blocks_degraded',
])

/** These end the run, also when its stop has settled. */
const STOP_PASS_EVENTS = ['completion', 'end', 'error']

/** A listener that throws must not break the answer. */
function tell(complaint: string, work: () => void): void {
  // Only a synchronous throw is caught, as nothing awaits what the work returns.
  try {
    work()
  } catch (failure) {
    console.error(complaint, failure)
  }
}

/** Whether somebody wants the run to stop, or has stopped it. */
const IS_STOPPED: Readonly<Record<RunPhase, boolean>> = {
  idle: false,
  starting: false,
  running: false,
  reconnecting: false,
  stopping: true,
  complete: false,
  failed: false,
  refused: false,
  stopped: true,
}

const isBeingStopped = (run: RunStore) => IS_STOPPED[run.getSnapshot().phase]

/**
 * Runs before the frame is reduced, so these lines are noted even when the reducer leaves the
 * state as it was and the handler returns early.
 */
function noteSpecialLines(record: RunRecord, { event, data }: RunStreamEnvelope, source: StreamSource): void {
  if (event === 'data' && fieldOf(data, 'type') === 'first_turn_filled') {
    // An empty instruction does not replace the one already held.
    record.systemInstruction = textFieldOf(data, 'system_instruction') || record.systemInstruction
    // The first turn is handed over from the first stream alone, so the same line seen again after
    // a rejoin does not hand it over twice.
    if (source === 'first') {
      tell('agent-chat: an unsaved chat could not keep its first turn', () =>
        record.send?.unsaved?.keepFirstTurn?.(Object(data)),
      )
    }
  }
  const wasBeforeRun = fieldOf(fieldOf(data, 'metadata'), 'before_run') === true
  if (event === 'info' && fieldOf(data, 'code') === 'request_cancelled' && wasBeforeRun) {
    record.wasStoppedBeforeRun = true
    tell('agent-chat send: a stopped-before-run listener threw', () => record.listeners.onStoppedBeforeRun?.())
  }
}

/**
 * Called once record.frames holds the new state, so the ids told here include what this envelope
 * brought. Each listener has its own guard: if the run's reader throws, the engine's still gets
 * the envelope.
 */
function tellListeners(core: EngineCore, record: RunRecord, envelope: RunStreamEnvelope, source: StreamSource): void {
  const { onEnvelope } = core.options
  tell("intelligence: a run's envelope reader threw", () => record.listeners.onEnvelope?.(envelope))
  // An unsaved chat is reported without a conversation id while its first stream is read. After a
  // rejoin the id from the frames is told.
  const conversationId = record.send?.unsaved && source === 'first' ? null : record.frames.conversationId
  const { requestId } = record.frames
  tell('agent-chat send: an envelope listener threw', () => onEnvelope?.(envelope, conversationId, { requestId }))
}

/** Takes each line of the run into its stores. */
function envelopeHandler(core: EngineCore, { run, message, record }: Followed): FollowOptions['onEnvelope'] {
  const { conversations, onChangeReceipt } = core.options
  return (envelope, { source, pastStop }) => {
    if (!core.isCurrent(run, record)) return
    // Once the stop has settled, late lines are dropped before they reach the frames, apart from
    // those that end the run.
    if (record.isStopSettled && !STOP_PASS_EVENTS.includes(envelope.event)) return
    noteSpecialLines(record, envelope, source)

    const before = record.frames
    const reduced = applyRunFrame(before, envelope)
    record.frames = reduced.state
    // The comparison is by identity. An envelope that changes nothing must come back as the same
    // state object, and is then neither measured nor counted nor told to listeners.
    if (reduced.state === before) return
    // Stands before the events are applied, because the render time counts from here to the paint
    // that applied() waits for at the end.
    record.latency?.received(envelope.latency_mark)
    record.meter?.count(envelope, reduced.state.conversationId)
    for (const side of reduced.side) {
      tell('intelligence: the conversation stores refused a side event', () => conversations?.applySide(side))
      if (side.kind === 'resource_changed') {
        const { startedHere } = record
        tell("intelligence: the host's onChangeReceipt threw on a resource_changed event", () =>
          onChangeReceipt?.(side.data, { startedHere }),
        )
      }
      tell('agent-chat send: a side-event listener threw', () => record.listeners.onSide?.(side))
    }
    tellListeners(core, record, envelope, source)

    const { requestId } = reduced.state
    for (const event of reduced.message) {
      // Without a request id there is nothing to link the row to, so it is not remembered.
      if (event.type === 'reserved' && requestId !== null) core.runs.rememberMessageRun(event.rowId, requestId)
      const isUnwanted =
        (event.type === 'text' && isBeingStopped(run)) || (pastStop && PAST_STOP_EVENTS.has(event.type))
      // Text is held back as soon as the phase is stopping or stopped. The other kinds in
      // PAST_STOP_EVENTS, such as a citation, still get in until the follower reports pastStop.
      if (!isUnwanted) message.apply(event)
    }
    for (const event of core.delegation.frame(run, message, envelope, reduced, source, reduced.state)) {
      core.emit(run, message, event)
    }
    record.latency?.applied()
  }
}

type Way = Pick<FollowOptions, 'silenceMs' | 'rejoinDelaysMs' | 'settleFromStatus' | 'open'>

/**
 * The first case that fits wins: 'none', the caller's way, followDrops, then the bare engine. With
 * followDrops set to {}, silenceMs is FOLLOW_SILENCE_MS and the rejoin delays stay undefined for
 * the follower to settle.
 */
function wayOf(core: EngineCore, { run, first, way }: Followed): Way {
  const { followDrops } = core.options
  const silenceMs = followDrops?.silenceMs ?? FOLLOW_SILENCE_MS
  const isWatchedOnly = first !== undefined && core.delegation.watched(run)
  const silence = { silenceMs: isWatchedOnly ? 0 : silenceMs }
  if (way === 'none') return { ...silence, rejoinDelaysMs: [], settleFromStatus: false }
  if (way) return { ...silence, ...way, settleFromStatus: false }
  if (followDrops) return { ...silence, rejoinDelaysMs: followDrops.rejoinDelaysMs }
  // A run that brings its stream gets no rejoin. One without a stream needs a single join, at a
  // delay of 0, to read anything.
  return { silenceMs: 0, rejoinDelaysMs: first ? [] : [0], settleFromStatus: false }
}

const STATUS_OF = { completed: 'success', cancelled: 'cancelled', failed: 'failed' } as const

/**
 * Ends a run from its reported status, without its last lines. For 'completed' it emits
 * 'rejoined', then 'settled' with 'success', then 'ended' with 'complete'. A failed run also ends
 * with 'complete', as its failure is told by 'settled'.
 */
function settleFrom(
  core: EngineCore,
  { run, message }: Followed,
  outcome: Extract<FollowOutcome, { kind: 'settled' }>,
) {
  const status = STATUS_OF[outcome.status]
  core.emit(run, message, { type: 'rejoined' })
  core.emit(run, message, {
    type: 'settled',
    operation: USER_REQUEST_OPERATION,
    operationId: run.getSnapshot().operationId ?? outcome.operation.execution_id ?? '',
    status,
    ...(outcome.message && { message: outcome.message }),
  })
  // The phase is read again because 'settled' may already have ended the run.
  if (isTerminalPhase(run.getSnapshot().phase)) return
  core.emit(run, message, { type: 'ended', reason: status === 'cancelled' ? 'cancelled' : 'complete' })
}

const LOST_ELSEWHERE =
  'The connection to this run was lost. It keeps running on the server; its result is saved where it was started.'
const LOST_HERE = 'The reply could not be followed. It will show here once it is saved.'

/**
 * A given way decides before followDrops does, and 'none' counts as given. Without either, the run
 * fails only if it had no first stream and was refused by something other than an abort; otherwise
 * nothing is emitted.
 */
function giveUp(core: EngineCore, { run, message, first, way }: Followed, refusal: unknown): void {
  const fail = (words: string) => core.emit(run, message, { type: 'rejoin_failed', message: words })
  if (way) fail(LOST_ELSEWHERE)
  else if (core.options.followDrops) fail(LOST_HERE)
  else if (!first && refusal !== undefined && !isAbort(refusal)) {
    fail(textFieldOf(refusal, 'message') || 'The live reply could not be rejoined.')
  }
}

/** Follows the run until it has settled, or can't be followed any more. */
export async function followRun(core: EngineCore, followed: Followed): Promise<void> {
  const { run, message, record, first, signal, way } = followed
  const { followDrops } = core.options
  const transport: OrvekTransport = core.transportOf(record)
  let refusal: unknown
  record.message = message
  // A later leg of the same run sets this anew, so it is true only while the run is followed from
  // a stream handed in, the engine's own way.
  record.startedHere = first !== undefined && way === undefined
  // An existing cursor is kept, so that a further leg goes on from where the last one stood.
  record.cursor ??= createStreamCursor()
  const wanted = core.signalOfPerson(signal)
  const follower = followRunStream(transport, {
    ...wayOf(core, followed),
    signal: wanted.signal,
    // A function, so that an id which becomes known during the stream is found when it is needed.
    requestId: () => core.requestIdOf(run),
    first,
    cursor: record.cursor,
    credential: followDrops?.credential,
    onEnvelope: envelopeHandler(core, followed),
    // Besides a finished run, a replaced record and an ended run held by the delegation also count
    // as settled.
    isSettled: () =>
      !core.isCurrent(run, record) || isTerminalPhase(run.getSnapshot().phase) || core.delegation.heldEnded(run),
    onDrop(why, detail) {
      if (!core.isCurrent(run, record)) return
      // Read before 'disconnected' is emitted, so the report shows the run as it was when the
      // stream broke.
      const { conversationId } = run.getSnapshot()
      const drop = { why, detail, requestId: core.requestIdOf(run), conversationId }
      tell('agent-chat: a stream drop could not be reported', () => followDrops?.onDrop?.(drop))
      core.emit(run, message, { type: 'disconnected' })
    },
    onRejoin() {
      if (!core.isCurrent(run, record)) return
      core.emit(run, message, { type: 'rejoined' })
      // A stop may have been asked for while no stream was open, so it is looked at again after
      // each rejoin.
      cancelIfStopping(core, run, record)
    },
    onRejoinRefused(error, { finished }) {
      // The latest refusal replaces earlier ones; giveUp takes its sentence from it.
      refusal = error
      if (followDrops && !finished) console.error('agent-chat: the live reply could not be rejoined yet', error)
    },
  })
  record.follower = follower
  const letGo = holdSelfReload()
  // A stop that came before this follower existed could not reach it, so it is passed on now.
  if (isBeingStopped(run)) follower.stop()
  try {
    const outcome = await follower.done
    // The record may have been replaced during the wait, and the outcome must then not touch the
    // stores.
    if (!core.isCurrent(run, record)) return
    if (outcome.kind === 'settled') settleFrom(core, followed, outcome)
    if (outcome.kind === 'gave_up') giveUp(core, followed, refusal)
  } catch (failure) {
    console.error('agent-chat send: a stream frame could not be applied', failure)
    // A run that has already ended keeps its ending, even if a later frame throws.
    if (!core.isCurrent(run, record) || isTerminalPhase(run.getSnapshot().phase)) return
    const sentence = 'The reply could not be shown. Try again.'
    core.emit(run, message, { type: 'error', kind: 'server_error', message: sentence })
  } finally {
    // Another call may have put its own follower here in the meantime; that one must stay.
    if (record.follower === follower) record.follower = undefined
    wanted.leave()
    letGo()
  }
}

/** Goes on with the run while the page owes it the results of tool calls. */
export async function carryToolCalls(core: EngineCore, followed: Followed): Promise<void> {
  const { run, message, record, signal } = followed
  if (!core.delegation.active && !core.delegation.watched(run)) return
  // Events handed to the callback become the first stream of the next leg; without them that leg
  // has to join the run. No way is passed on, so each leg uses the engine's own.
  await core.delegation.carry(
    run,
    message,
    (events) => followRun(core, { run, message, record, signal, first: events && { events } }),
    (event) => core.emit(run, message, event),
    () => resumeBody(core, run, record),
  )
}
