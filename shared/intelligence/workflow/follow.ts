/*
 * Brings a workflow run to its outcome by reading its events from a stream, or from the run's log
 * while no stream holds. #readAll goes from connection to connection, #after chooses the next step
 * by how the last one ended, and #poll reads the log while it tries for a stream beside it. All
 * events pass through #hand, whose cursor drops what is known; an end event there aborts #over,
 * which the reads and sleeps obey. A stall timer looks at the row and the log when no new number
 * comes. The outcome is worked out after the reading has stopped.
 */
import { queryString } from '@quendal/backend/address'
import type { OrvekTransport } from '@quendal/backend/transport'
import { joinSignals } from '@quendal/kit/joined-signals'
import { fieldOf, isFiniteNumber, isRecord, stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'
import { isPageHidden, onVisibility } from '../follow/page-signs'
import { encodePathSegment, requestAgentJson } from '../streams'
import type { ServerRecord } from '../turn/state'
import { COMPLETED_EVENT, WORKFLOW_END_EVENTS, type WorkflowOutcome, workflowEndReason, workflowEndWords } from './ends'
import { ReconnectWaits, WORKFLOW_RECONNECT_WAIT_MS, WORKFLOW_RESTART_WINDOW_MS } from './reconnect-waits'
import { probeRunRow, type ReadRow, readRunRow } from './row'
import { rejoinWorkflowRun, streamRunEvents } from './run-events'
import { createSeenSet } from './seen-set'

export const WORKFLOW_POLL_LIMIT = 200
export const WORKFLOW_POLL_MS = 2000
/**
 * Polling gives up after failing for this long without a break; one page that can be read starts
 * the count anew.
 */
export const WORKFLOW_POLL_REFUSED_MS = 180_000
/**
 * A last look at the log asks for at most 5 pages of 200 entries, so 1000 events.
 */
export const WORKFLOW_DRAIN_PAGES = 5
/**
 * Longer than the allowed silence on the wire, so a dead connection is cut before this runs out.
 * What remains for it is a connection that sends frames but no new numbered event.
 */
export const WORKFLOW_STALL_MS = 45_000
export const WORKFLOW_WIRE_SILENCE_MS = 20_000

export type FollowMode = 'stream' | 'polling' | 'idle'
export type EventVia = 'poll' | 'stream' | 'rejoin'
export type OnWorkflowEvent = (event: ServerRecord, seq: number | null, from: { readonly via: EventVia }) => void

/** Other places to read a run from than the service. */
export interface WorkflowReads {
  readonly events?: (
    runId: string,
    page: { readonly after_seq: number; readonly limit: number },
    signal: AbortSignal,
  ) => Promise<unknown>
  readonly row?: ReadRow
  readonly streamQuery?: ServerRecord
}

export interface WorkflowFollowOptions {
  readonly signal?: AbortSignal
  readonly onEvent?: OnWorkflowEvent
  readonly onMode?: (mode: FollowMode) => void
  readonly reads?: WorkflowReads
  /** "rejoin" begins with the run's own stream instead of its log's. */
  readonly via?: 'rejoin'
  /** Events up to this number are known. */
  readonly afterSeq?: number
}

/**
 * "dropped" is worth another try, "refused" and "unavailable" rule out this kind of stream, and
 * "demoted" means that this side cut it in favour of the log. "ended" settles the matter only when
 * it comes from the events stream.
 */
type AttemptEnd = 'ended' | 'unavailable' | 'refused' | 'dropped' | 'demoted'

/** One connection to a stream of the run's events. */
interface Attempt {
  readonly via: 'events' | 'rejoin'
  readonly end: Promise<AttemptEnd>
  hasFrames: boolean
  /** Cuts the connection, because the events come quicker another way. */
  demote(): void
}

/** A gateway that is restarting may answer these; any other refusal stays one. */
const PASSING_STATUSES: readonly unknown[] = [502, 503, 504]

/**
 * Needs a numeric status: 404 is a refusal, while 503 is not, and neither is a network failure
 * that carries no status. Those two are treated as a drop and tried again.
 */
function isFollowRefusal(failure: unknown): boolean {
  const status = fieldOf(failure, 'status')
  return isFiniteNumber(status) && !PASSING_STATUSES.includes(status)
}

/**
 * Follows one run. Events come from a stream while one holds, and from the run's log while none does. Whoever brings
 * them, each numbered one is handed on once, in rising order.
 */
class WorkflowFollow {
  /**
   * Kept for the whole follow and not for one connection, so that every rejoin is given the same
   * set.
   */
  readonly #seen = createSeenSet()
  readonly #waits = new ReconnectWaits()
  /** Aborted when nothing more has to be read. */
  readonly #over = new AbortController()
  readonly #wakes = new Set<() => void>()
  /**
   * The highest number handed on, or null while none is known. It is also where the next stream or
   * page of the log begins.
   */
  #cursor: number | null
  #end: { readonly name: string; readonly event: ServerRecord } | undefined
  #rowOutcome: WorkflowOutcome | undefined
  #current: Attempt | undefined
  /**
   * Changes at most once, from "rejoin" to "events", and never back.
   */
  #via: Attempt['via']
  #mode: FollowMode | undefined
  #stallTimer: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly transport: OrvekTransport,
    private readonly runId: string,
    private readonly options: WorkflowFollowOptions,
  ) {
    this.#cursor = options.afterSeq ?? null
    this.#via = options.via === 'rejoin' ? 'rejoin' : 'events'
  }

  get #isDone() {
    return this.#over.signal.aborted
  }

  #finish() {
    this.#over.abort(new Error('The workflow needs no more following.'))
    this.#wake()
  }

  #wake() {
    // Each wake takes itself out of the set, so the round goes over a copy and reaches just those
    // asleep when it began.
    for (const wake of [...this.#wakes]) wake()
  }

  /**
   * With the cursor at 6, an event numbered 6 is dropped and 7 is handed on. An event without a
   * number cannot be compared and passes as long as the follow is not over. True means that it was
   * handed on, even if the listener threw. The listener hears an end event before the follow is
   * finished.
   */
  #hand(event: ServerRecord, seq: number | null, via: EventVia): boolean {
    if (this.#isDone || (seq !== null && this.#cursor !== null && seq <= this.#cursor)) return false
    try {
      this.options.onEvent?.(event, seq, { via })
    } catch (failure) {
      console.error("intelligence: a followed workflow run's onEvent threw; the follow goes on", failure)
    }
    if (seq !== null) {
      // Only numbered events put the stall check off, so a flow of unnumbered ones cannot hide
      // that the log is ahead.
      this.#cursor = seq
      this.#watchForStall()
    }
    const name = stringOrEmpty(event.event)
    // Asking for an own property keeps a name such as "constructor", which every plain object
    // inherits, from counting as an end.
    if (name === COMPLETED_EVENT || Object.hasOwn(WORKFLOW_END_EVENTS, name)) {
      this.#end = { name, event }
      this.#finish()
    }
    return true
  }

  #tellMode(mode: FollowMode) {
    if (mode === this.#mode) return
    this.#mode = mode
    try {
      this.options.onMode?.(mode)
    } catch (failure) {
      console.error("intelligence: a followed workflow run's onMode threw; the follow goes on", failure)
    }
  }

  /** Reads one page of the log. */
  async #readPage(): Promise<{ readonly isFull: boolean; readonly handed: number }> {
    // Without a cursor, 0 asks from the start of the log. #hand moves the cursor on, so the next
    // call gets the page behind this one.
    const page = { after_seq: this.#cursor ?? 0, limit: WORKFLOW_POLL_LIMIT }
    const { signal } = this.#over
    const path = `/runs/${encodePathSegment(this.runId)}/events${queryString(page)}`
    const read = this.options.reads?.events
    const answer = await (read?.(this.runId, page, signal) ?? requestAgentJson(this.transport, path, { signal }))
    const entries = fieldOf(answer, 'events')
    let handed = 0
    for (const entry of Array.isArray(entries) ? entries : []) {
      const payload = fieldOf(entry, 'payload')
      // The entry's own type wins over the name in the payload, and it is spread in last so that
      // it replaces that name. A payload that is not a record adds nothing.
      const event = textFieldOf(entry, 'event_type') || fieldOf(payload, 'event')
      const seq = fieldOf(entry, 'seq')
      if (this.#hand({ ...(isRecord(payload) && payload), event }, isFiniteNumber(seq) ? seq : null, 'poll'))
        handed += 1
    }
    return { isFull: fieldOf(answer, 'has_more') === true, handed }
  }

  /**
   * Lets listeners hear what is left in the log of a run that is over. A failed read is logged and
   * not thrown, because the row can still give the outcome.
   */
  async #drain() {
    try {
      for (let page = 0; page < WORKFLOW_DRAIN_PAGES; page += 1) if (!(await this.#readPage()).isFull) return
      const rest = 'before its row settled it; the rest was not read'
      console.warn(`intelligence: a workflow run's event log was longer than ${WORKFLOW_DRAIN_PAGES} pages ${rest}`)
    } catch (failure) {
      // An end event on a full page aborts #over, and the read of the next page may then fail;
      // that is no error.
      if (this.#isDone) return
      const stands = "before its row settled it; the row's end stands"
      console.error(`intelligence: a workflow run's event log could not be read ${stands}`, failure)
    }
  }

  /** The stream may be alive and still bring no events. Then the row and the log are looked at. */
  #watchForStall() {
    clearTimeout(this.#stallTimer)
    if (!this.#isDone) this.#stallTimer = setTimeout(() => void this.#lookBehind(), WORKFLOW_STALL_MS)
  }

  /**
   * If the row says that the run is over, the log is drained first, so that listeners get the last
   * events before the follow ends. Otherwise one page is read, and news on it proves that the
   * stream lags behind. The timer is then set again, whether or not the log could be read.
   */
  async #lookBehind() {
    // Kept from before the waits, because another connection may have taken over by the time the
    // log answers, and that one must not be demoted.
    const attempt = this.#current
    const { signal } = this.#over
    const settled = await probeRunRow(this.transport, this.runId, { signal, row: this.options.reads?.row })
    if (this.#isDone) return
    if (settled) {
      await this.#drain()
      this.#rowOutcome = settled
      return this.#finish()
    }
    try {
      const { handed } = await this.#readPage()
      if (handed > 0 && attempt && attempt === this.#current) {
        const told = `delivered no event for ${WORKFLOW_STALL_MS} ms while ${handed} landed in its log`
        console.warn(`intelligence: workflow run ${this.runId}'s stream ${told}; following by the poll`)
        attempt.demote()
      }
    } catch (failure) {
      if (this.#isDone) return
      const goesOn = 'could not be read when its events stalled; the follow goes on'
      console.error(`intelligence: workflow run ${this.runId}'s event log ${goesOn}`, failure)
    }
    this.#watchForStall()
  }

  async #read(via: Attempt['via'], signal: AbortSignal, onFrame: () => void): Promise<AttemptEnd> {
    if (via === 'events') {
      const { ended } = await streamRunEvents(this.transport, this.runId, {
        lastEventId: this.#cursor,
        query: this.options.reads?.streamQuery,
        signal,
        onFrame: () => {
          // Any frame of the events stream starts the waits over. A rejoin has to bring a new
          // event of this run for that, so one that opens again and again without news still runs
          // out of tries.
          this.#waits.reset()
          onFrame()
        },
        onEvent: (event, seq) => void this.#hand(event, seq, 'stream'),
      })
      return ended ? 'ended' : 'dropped'
    }
    const { kind } = await rejoinWorkflowRun(this.transport, this.runId, {
      seen: this.#seen,
      signal,
      onFrame,
      onEvent: (event, seq) => {
        // An event that names no run counts as one of this run; those of other runs are left out.
        const { run_id: runId = this.runId } = event
        if (runId === this.runId && this.#hand(event, seq, 'rejoin')) this.#waits.reset()
      },
    })
    return kind === 'closed' ? 'dropped' : kind
  }

  #open(onFirstFrame: (attempt: Attempt) => void = () => {}): Attempt {
    const via = this.#via
    const wire = new AbortController()
    // Ends with the whole follow or with this one wire, so a silent or demoted connection can be
    // cut while the follow goes on.
    const { signal, leave } = joinSignals(this.#over.signal, wire.signal)
    let isDemoted = false
    let silence: ReturnType<typeof setTimeout>
    const watch = () => {
      clearTimeout(silence)
      silence = setTimeout(() => wire.abort(new Error('The stream went silent.')), WORKFLOW_WIRE_SILENCE_MS)
    }
    const onFrame = () => {
      watch()
      if (attempt.hasFrames) return
      attempt.hasFrames = true
      onFirstFrame(attempt)
    }
    const read = async (): Promise<AttemptEnd> => {
      try {
        watch()
        const end = await this.#read(via, signal, onFrame)
        // Demoting aborts the wire and would otherwise look like a drop, so the flag is asked
        // first.
        return isDemoted ? 'demoted' : end
      } catch (failure) {
        if (signal.aborted || !isFollowRefusal(failure)) return isDemoted ? 'demoted' : 'dropped'
        if (via === 'rejoin') {
          const instead = 'rejoin was refused; following its events stream instead'
          console.warn(`intelligence: workflow run ${this.runId}'s ${instead}`, failure)
        }
        return 'refused'
      } finally {
        clearTimeout(silence)
        leave()
      }
    }
    // The read begins a microtask later, when this constant has its value. onFrame uses it, and a
    // frame that came earlier would throw.
    const attempt: Attempt = {
      via,
      hasFrames: false,
      demote() {
        isDemoted = true
        wire.abort(new Error('The events come quicker from the log.'))
      },
      end: Promise.resolve().then(read),
    }
    return attempt
  }

  /** Ends early when something has happened, or the page is looked at again. */
  #sleep(ms: number, endsWhenVisible = false): Promise<void> {
    return new Promise((resolve) => {
      const end = () => {
        clearTimeout(timer)
        this.#wakes.delete(end)
        leave()
        resolve()
      }
      const timer = setTimeout(end, ms)
      const leave = endsWhenVisible
        ? onVisibility(() => {
            if (isPageHidden()) return
            this.#waits.reset()
            end()
          })
        : () => {}
      this.#wakes.add(end)
      // A follow that finished before this sleep joined the set has already sent its wake, so the
      // sleep has to end itself.
      if (this.#isDone) end()
    })
  }

  /** The wait before the next try; 0 to try another way at once, null to try no more. */
  #nextTry(): number | null {
    const wait = this.#waits.next()
    if (wait !== undefined) return wait
    if (this.#via === 'events') return null
    const instead = `rejoin failed for ${WORKFLOW_RESTART_WINDOW_MS} ms; following its events stream instead`
    console.warn(`intelligence: workflow run ${this.runId}'s ${instead}`)
    this.#via = 'events'
    this.#waits.reset()
    return 0
  }

  /** Reads the log, and meanwhile tries for a stream. Returns the first one that brings something. */
  async #poll(firstTryMs: number | null): Promise<Attempt | null> {
    const found: { attempt?: Attempt } = {}
    let isOver = false
    const tryStreams = async () => {
      // With null no stream is tried at all, and the log alone brings the rest.
      let wait = firstTryMs
      while (wait !== null && !isOver && !this.#isDone) {
        if (wait > 0) await this.#sleepForTry(wait, () => isOver)
        if (isOver || this.#isDone) return
        const attempt = this.#open((first) => {
          // The polling may have stopped while this connection was opening. Nobody would take it
          // over, so it is cut at its first frame.
          if (isOver) return first.demote()
          found.attempt = first
          this.#wake()
        })
        const end = await attempt.end
        // A connection that brought a frame belongs to #readAll by now, which waits for the same
        // end and decides what comes next.
        if (attempt.hasFrames) return
        const isGone = end === 'unavailable' || end === 'refused'
        // When the events stream itself is refused, no other stream is left to try. A refused
        // rejoin still leaves that one, and it is tried at once.
        if (isGone && attempt.via === 'events') return
        if (isGone) this.#via = 'events'
        wait = isGone ? 0 : this.#nextTry()
      }
    }
    void tryStreams()

    let failingSince: number | null = null
    while (!found.attempt && !this.#isDone) {
      this.#tellMode('polling')
      let isFull = false
      try {
        isFull = (await this.#readPage()).isFull
        failingSince = null
      } catch {
        // Keeps the time of the first failure in a row. When the limit is reached the loop ends
        // without a stream, and the outcome is then read from the row.
        failingSince ??= performance.now()
        if (performance.now() - failingSince >= WORKFLOW_POLL_REFUSED_MS) break
      }
      // A full page is followed by the next without a pause: 450 waiting entries come as 200, 200
      // and 50, and only then does the loop sleep.
      if (!isFull && !found.attempt) await this.#sleep(WORKFLOW_POLL_MS)
    }
    isOver = true
    return found.attempt ?? null
  }

  /** The poll wakes all sleepers, so the wait for the next try has a time of its own. */
  async #sleepForTry(ms: number, isOver: () => boolean) {
    const until = performance.now() + ms
    let wasSeen = false
    const leave = onVisibility(() => {
      if (isPageHidden()) return
      wasSeen = true
      this.#waits.reset()
      // This ends the sleep of the log loop too, so a page that is looked at again reads the log
      // at once.
      this.#wake()
    })
    while (!wasSeen && !isOver() && !this.#isDone && performance.now() < until) {
      await this.#sleep(until - performance.now())
    }
    leave()
  }

  /** True when the run's log has said that it is at its end. */
  async #readAll(): Promise<boolean> {
    let attempt: Attempt | null = this.#open()
    while (attempt && !this.#isDone) {
      this.#current = attempt
      this.#tellMode('stream')
      const end: AttemptEnd = await attempt.end
      // While the log is polled there is no current connection, so a late look behind finds
      // nothing to demote.
      this.#current = undefined
      if (this.#isDone) return false
      if (end === 'ended' && attempt.via === 'events') return true
      attempt = await this.#after(end, attempt)
    }
    return false
  }

  async #after(end: AttemptEnd, attempt: Attempt): Promise<Attempt | null> {
    if (end === 'demoted') return this.#poll(WORKFLOW_RECONNECT_WAIT_MS)
    if (end !== 'dropped' && attempt.via === 'rejoin') {
      this.#via = 'events'
      return this.#open()
    }
    if (end !== 'dropped') return this.#poll(null)
    const wait = this.#nextTry()
    if (wait === 0) return this.#open()
    // A stream that had frames is simply opened again after the wait. One that brought none, or a
    // rejoin, gets the log read during the wait, so events do not stand still.
    if (wait === null || !attempt.hasFrames || attempt.via === 'rejoin') return this.#poll(wait)
    await this.#sleep(wait, true)
    return this.#isDone ? null : this.#open()
  }

  async #outcome(): Promise<WorkflowOutcome> {
    const { transport, runId } = this
    const row = this.options.reads?.row
    // The completed event is not in the table, so the phase stays undefined for it and the row is
    // asked for the text and value.
    const phase = this.#end && WORKFLOW_END_EVENTS[this.#end.name]
    if (!this.#end || !phase) {
      // #over is aborted by now, so the row is read without its signal.
      return this.#rowOutcome ?? readRunRow(transport, runId, { completed: this.#end !== undefined, row })
    }
    const { name: kind, event } = this.#end
    if (workflowEndReason(event)) return { phase, problem: { kind, message: workflowEndWords(event, kind) } }
    // The end event gave no reason, so the row is asked for one. The event still decides the
    // phase, even when the row says "complete".
    const saved = await readRunRow(transport, runId, { completed: true })
    if (saved.phase === 'complete') return { phase, problem: { kind, message: workflowEndWords(event, kind) } }
    const { problem } = saved
    if (problem.kind !== 'result_unreadable') return { phase, problem: { kind, message: problem.message } }
    // For a run_errored without a reason this reads "The workflow errored. Its reason could not be
    // read: …".
    const message = `${workflowEndWords(event, kind)} Its reason could not be read: ${problem.message}`
    return { phase, problem: { kind, message } }
  }

  async run(): Promise<WorkflowOutcome> {
    const { signal } = this.options
    const abort = () => this.#finish()
    signal?.addEventListener('abort', abort, { once: true })
    // A signal that was aborted earlier fires no event, so it has to be looked at as well.
    if (signal?.aborted) abort()
    this.#watchForStall()
    try {
      const hasEnded = await this.#readAll()
      // The stream said that the log is at its end, but no end event came through; it may still be
      // found in the log.
      if (hasEnded && !this.#end) await this.#drain()
    } finally {
      this.#finish()
      clearTimeout(this.#stallTimer)
      signal?.removeEventListener('abort', abort)
    }
    this.#tellMode('idle')
    return this.#outcome()
  }
}

export function followWorkflowRun(
  transport: OrvekTransport,
  runId: string,
  options: WorkflowFollowOptions = {},
): Promise<WorkflowOutcome> {
  return new WorkflowFollow(transport, runId, options).run()
}
