/*
 * Follows one run until its outcome is known, even when its stream breaks. `follow` reads the
 * first stream, if there is one, and after a drop leaves the rest to `rejoinUntilEnd`, which
 * waits, opens the stream again and, when refused, asks for the state of the operation. All
 * streams pass through `read`, which filters their lines with one shared cursor and moves
 * `position`. `stopMark` and `hasEnded` also outlive the single stream, while `SignsOfLife` cuts
 * waits short.
 */
import type { OrvekTransport } from '@quendal/backend/transport'
import { withSignals } from '@quendal/kit/joined-signals'
import { fieldOf, isFiniteNumber } from '@quendal/kit/unknown-value'
import {
  followExecution,
  type RuntimeOperation,
  readOperation,
  rejoinOperation,
  TERMINAL_OPERATION_STATUSES,
} from '../operations'
import { readLiveStreamUnavailable } from '../requests/server-words'
import { whileHeld } from '../streams/connections'
import type { RunStreamEnvelope } from '../streams/envelope'
import { createStreamCursor, type StreamCursor } from './cursor'
import { isPagePresent, onPageBack } from './page-signs'
import { type DropInfo, type DropReason, type OpenStream, readStream, type StreamSource } from './read-stream'

export const FOLLOW_SILENCE_MS = 20_000
/**
 * The length counts as much as the values: it is the number of attempts that may fail before the
 * follower gives up.
 */
export const REJOIN_DELAYS_MS: readonly number[] = [0, 1000, 2000, 4000, 8000, 15_000, 30_000, 30_000, 30_000]
const PAUSED_WAIT_MS = 10_000
/**
 * After this long without a sign of life, a pause has no timer any more, and only such a sign or
 * an abort ends it.
 */
const LONGEST_PAUSE_MS = 3_600_000
const EXECUTION_RECONNECT_MS = 2000

export interface StreamPosition {
  readonly streamId: string | null
  readonly seq: number
}

export type FollowOutcome =
  | { readonly kind: 'ended' | 'aborted' | 'gave_up' }
  | {
      /** The stream could not tell how the run ended, but its operation did. */
      readonly kind: 'settled'
      readonly status: (typeof TERMINAL_OPERATION_STATUSES)[number]
      readonly operation: RuntimeOperation
      readonly message: string | null
    }

export interface FollowCredential {
  hasCredential(): boolean
  /** Told when the credential changes. Returns the function that ends it. */
  subscribe?(listener: () => void): () => void
}

export interface FollowOptions {
  readonly signal?: AbortSignal | undefined
  /**
   * A function is asked anew each time, so the id may become known later. An empty text counts as
   * no id.
   */
  readonly requestId?: string | (() => string | null)
  /** The stream that the run was started with. */
  readonly first?: OpenStream
  readonly onEnvelope: (
    envelope: RunStreamEnvelope,
    from: { readonly source: StreamSource; readonly pastStop: boolean },
  ) => void
  /** By default, the run is settled once its "end" line was handed on. */
  readonly isSettled?: () => boolean
  readonly onDrop?: (reason: DropReason, info: DropInfo) => void
  readonly onRejoin?: () => void
  readonly onRejoinRefused?: (error: unknown, told: { readonly finished: boolean }) => void
  /** Opens the stream again, in place of the run's operation. */
  readonly open?: (attempt: number, signal: AbortSignal) => Promise<AsyncIterable<RunStreamEnvelope>>
  readonly credential?: FollowCredential
  readonly cursor?: StreamCursor
  /** 0 watches neither silence nor network. */
  readonly silenceMs?: number
  readonly rejoinDelaysMs?: readonly number[]
  /** Asks for the state of the run's operation when the stream cannot be had. */
  readonly settleFromStatus?: boolean
  /** Listens to the operation's own events while it waits. */
  readonly storedEvents?: boolean
  readonly accept?: string
}

export interface RunFollower {
  /** Fails only with what `onEnvelope` has thrown. */
  readonly done: Promise<FollowOutcome>
  /** Marks where the person has stopped the run. Later lines are still handed on, as past the stop. */
  stop(): StreamPosition
  readonly seen: StreamPosition
}

/** So many waits, each twice as long as the one before. */
export function doublingDelays(
  count: number,
  { firstMs = 2000, capMs = 30_000 }: { readonly firstMs?: number; readonly capMs?: number } = {},
): number[] {
  return Array.from({ length: count }, (_, at) => Math.min(firstMs * 2 ** at, capMs))
}

/**
 * What came of one rejoin. `hasStatus` tells a refusal by the service from a request that got no
 * answer, and `hasEnded` says that the service called the stream ended.
 */
type Attempt =
  | { readonly kind: 'aborted' | 'ended' | 'dropped' | 'signed_out' | 'credential' }
  | { readonly kind: 'refused'; readonly hasStatus: boolean; readonly hasEnded: boolean }

interface Status {
  readonly settled?: Extract<FollowOutcome, { kind: 'settled' }>
  readonly operation?: RuntimeOperation
}

/** Wakes whoever waits for the next rejoin as soon as the page, or the sign-in, shows a sign of life. */
class SignsOfLife {
  lastAt = performance.now()
  /**
   * Holds one waiter only, so two waits must not overlap. Between waits it does nothing, and a
   * sign then only moves `lastAt`.
   */
  #wake: () => void = () => {}
  readonly #leave: readonly ((() => void) | undefined)[]

  constructor(credential: FollowCredential | undefined) {
    const notice = () => {
      this.lastAt = performance.now()
      this.#wake()
    }
    this.#leave = [onPageBack(notice), credential?.subscribe?.(notice)]
  }

  stop(): void {
    for (const leave of this.#leave) leave?.()
  }

  /** Ends after the time, at a sign of life or at an abort; true when there was a sign. */
  wait(ms: number, signal: AbortSignal | undefined): Promise<boolean> {
    return new Promise((resolve) => {
      // A signal that is already aborted fires no event, so an endless wait would never finish.
      if (signal?.aborted) return resolve(false)
      const end = (isAlive: boolean) => {
        clearTimeout(timer)
        // Taken off after every wait, or the listeners would pile up on a signal that lives as
        // long as the run.
        signal?.removeEventListener('abort', abort)
        this.#wake = () => {}
        resolve(isAlive)
      }
      const abort = () => end(false)
      // An endless wait has no timer.
      const timer = Number.isFinite(ms) ? setTimeout(end, ms, false) : undefined
      signal?.addEventListener('abort', abort, { once: true })
      this.#wake = () => end(true)
    })
  }
}

/** Reads a run's answer to its end, over as many streams as it takes, and hands on each line once. */
export function followRunStream(transport: OrvekTransport, options: FollowOptions): RunFollower {
  const { signal, first, onEnvelope, onRejoinRefused, open, credential, cursor = createStreamCursor() } = options
  const { silenceMs = FOLLOW_SILENCE_MS, rejoinDelaysMs: delays = REJOIN_DELAYS_MS } = options
  const { settleFromStatus = true, storedEvents = true, accept = 'recovery_rewind' } = options
  const requestId = () => (typeof options.requestId === 'function' ? options.requestId() : options.requestId) || null
  let position: StreamPosition = { streamId: cursor.streamId ?? null, seq: cursor.lastSeq }
  let stopMark: StreamPosition | undefined
  let hasEnded = false
  let wasCredentialRefused = false
  const isSettled = options.isSettled ?? (() => hasEnded)

  function isPastStop({ stream_id: id, stream_seq: seq }: RunStreamEnvelope): boolean {
    return stopMark !== undefined && (seq === undefined || (id ?? null) !== stopMark.streamId || seq > stopMark.seq)
  }

  async function read(stream: OpenStream, source: StreamSource): Promise<'aborted' | 'ended' | 'dropped'> {
    const connection = {
      isUnwanted: () => stopMark !== undefined,
      comesBack: delays.length > 0,
      drop: () => stream.wire?.abort(new Error('Another request needs the connection.')),
    }
    const reading = {
      source,
      silenceMs,
      signal,
      onEnvelope(envelope: RunStreamEnvelope) {
        // A rejoined stream may repeat lines. They end here, before they can touch the position or
        // reach the listener.
        if (!cursor.admit(envelope)) return
        const { stream_seq: seq } = envelope
        const streamId = envelope.stream_id ?? null
        // Worked out before the listener runs, so a stop from within it does not mark the line
        // being handled.
        const pastStop = isPastStop(envelope)
        if (seq !== undefined && (streamId !== position.streamId || seq > position.seq)) position = { streamId, seq }
        if (envelope.event === 'end') hasEnded = true
        onEnvelope(envelope, { source, pastStop })
      },
    }
    const end = await whileHeld(connection, () => readStream(stream, reading))
    // Goes past the rejoin loop and fails `done`, because another stream would not mend a listener
    // that throws.
    if (end.kind === 'threw') throw end.error
    if (end.kind === 'aborted') return 'aborted'
    if (isSettled()) return 'ended'
    options.onDrop?.(end.reason, end.info)
    // Asked again because `onDrop` may itself have settled the run, through the caller's own
    // `isSettled`.
    return isSettled() ? 'ended' : 'dropped'
  }

  async function openAgain(attempt: number, either: AbortSignal): Promise<AsyncIterable<RunStreamEnvelope>> {
    if (open) return open(attempt, either)
    return (await rejoinOperation(transport, requestId() ?? '', { accept: [accept], signal: either })).events
  }

  async function rejoin(attempt: number): Promise<Attempt> {
    if (!open && requestId() === null) return { kind: 'refused', hasStatus: false, hasEnded: false }
    if (credential && !credential.hasCredential()) return { kind: 'signed_out' }
    // Each attempt has its own controller, so its connection can be dropped without aborting the
    // caller's signal.
    const wire = new AbortController()
    return withSignals([signal, wire.signal], (either) => rejoinOver(wire, either, attempt))
  }

  async function rejoinOver(wire: AbortController, either: AbortSignal, attempt: number): Promise<Attempt> {
    let events: AsyncIterable<RunStreamEnvelope>
    try {
      events = await openAgain(attempt, either)
    } catch (error) {
      // An abort or a lost credential also surfaces as an error here, so both are ruled out before
      // the error is read as a refusal.
      if (signal?.aborted) return { kind: 'aborted' }
      if (credential && !credential.hasCredential()) return { kind: 'signed_out' }
      const status = fieldOf(error, 'status')
      if (status === 401 || status === 403) {
        // Told once per series of 401 or 403; another kind of refusal or a successful rejoin
        // starts a new series.
        if (!wasCredentialRefused) onRejoinRefused?.(error, { finished: false })
        wasCredentialRefused = true
        return { kind: 'credential' }
      }
      wasCredentialRefused = false
      // This is the service's word on the stream. It hides the outer `hasEnded`, which stands for
      // an "end" line that was read.
      const hasEnded = readLiveStreamUnavailable(error)?.ended === true
      onRejoinRefused?.(error, { finished: hasEnded })
      return { kind: 'refused', hasStatus: isFiniteNumber(status), hasEnded }
    }
    wasCredentialRefused = false
    options.onRejoin?.()
    return { kind: await read({ events, wire }, 'rejoin') }
  }

  async function readStatus(): Promise<Status> {
    const id = requestId()
    if (id === null) return {}
    // Without an answer the run counts as open.
    const answer = await readOperation(transport, id, signal ? { signal } : {}).catch(() => null)
    const { operations = [] } = answer ?? {}
    const operation = operations.find((one) => one.request_id === id) ?? operations[0]
    const status = TERMINAL_OPERATION_STATUSES.find((word) => word === operation?.status)
    // Settled takes both the terminal flag and a known final status; otherwise the operation is
    // returned as still open.
    if (!operation?.is_terminal || !status) return operation ? { operation } : {}
    return { settled: { kind: 'settled', status, operation, message: operation.error?.message ?? null } }
  }

  /** Waits, and meanwhile listens to the operation, whose end makes the rejoin needless. */
  async function wait(ms: number, operation: RuntimeOperation | undefined, life: SignsOfLife): Promise<Status> {
    if (ms <= 0) return {}
    const { execution_id: executionId, last_event_seq: lastEventSeq } = operation ?? {}
    // Without an execution to listen to, or with an endless wait, only the timer, a sign of life
    // or an abort can end this.
    if (!executionId || !storedEvents || !settleFromStatus || !Number.isFinite(ms)) {
      await life.wait(ms, signal)
      return {}
    }
    const over = new AbortController()
    const until = performance.now() + ms
    // `life.wait` also ends when the caller aborts, and then aborts `over`. That is why
    // `over.signal` alone is enough for `followExecution`.
    const waited = withSignals([over.signal, signal], (either) => life.wait(ms, either)).then((isAlive) => {
      over.abort(new Error(isAlive ? 'The page is back: rejoin now.' : 'The wait before the next rejoin is over.'))
    })
    const { ended } = await followExecution(transport, executionId, {
      ...(isFiniteNumber(lastEventSeq) && { lastEventSeq }),
      reconnectDelayMs: Math.min(EXECUTION_RECONNECT_MS, ms),
      signal: over.signal,
    })
    if (!ended) {
      // Listening may stop early without news of an end. The rest of the wait is still kept, so
      // that rejoins do not come too fast.
      await waited
      return {}
    }
    // Ends the first wait, as the operation was quicker. If its status is not final yet, the
    // remaining time is waited out: with 8000 ms and an end after 3000, at most 5000 more.
    over.abort()
    const status = await readStatus()
    if (!status.settled) await life.wait(until - performance.now(), signal)
    return status
  }

  async function rejoinUntilEnd(life: SignsOfLife): Promise<FollowOutcome> {
    let attempts = 0
    let counted = 0
    let pausedAt: number | null = null
    let operation: RuntimeOperation | undefined
    let isSignedOut = false
    // `step` grows with every pass and picks the delay, staying at the last one; `counted` grows
    // only with attempts that are used up. Waits can therefore lengthen while no attempt is lost.
    for (let step = 0; counted < delays.length; step += 1) {
      if (isSettled()) return { kind: 'ended' }
      let delay = delays[Math.min(step, delays.length - 1)] ?? 0
      if (pausedAt !== null) {
        // The hour runs from the start of the pause or the last sign of life, whichever is later.
        // Until then a delay of 30,000 is cut to 10,000.
        const isLongPaused = performance.now() - Math.max(pausedAt, life.lastAt) >= LONGEST_PAUSE_MS
        delay = isLongPaused ? Number.POSITIVE_INFINITY : Math.min(delay, PAUSED_WAIT_MS)
      }
      const { settled } = await wait(delay, operation, life)
      if (signal?.aborted) return { kind: 'aborted' }
      if (settled) return settled
      if (isSettled()) return { kind: 'ended' }

      // Good for one wait only; a refused rejoin below brings a fresh one.
      operation = undefined
      attempts += 1
      const attempt = await rejoin(attempts)
      if (attempt.kind === 'aborted' || attempt.kind === 'ended') return { kind: attempt.kind }
      isSignedOut = attempt.kind === 'signed_out'
      if (attempt.kind === 'signed_out' || attempt.kind === 'credential') {
        // A missing or refused credential pauses the count, and `??=` keeps the moment when the
        // pause began.
        pausedAt ??= performance.now()
        continue
      }
      if (attempt.kind === 'refused' && settleFromStatus) {
        const status = await readStatus()
        if (signal?.aborted) return { kind: 'aborted' }
        if (status.settled) return status.settled
        operation = status.operation
        // A newer turn has pushed it aside while it waited, and its operation will wait for ever.
        if (attempt.hasEnded && operation) return { kind: 'settled', status: 'cancelled', operation, message: null }
      }
      // A page that is away, or has no network, uses up no attempt.
      const wasHeard = attempt.kind !== 'refused' || attempt.hasStatus
      // Without the status check every failed attempt counts, which keeps the loop finite. With
      // it, an attempt counts only if the page is present and the service was heard; a stream that
      // opened and dropped counts as heard.
      if (!settleFromStatus || (wasHeard && isPagePresent())) {
        counted += 1
        pausedAt = null
      } else pausedAt ??= performance.now()
    }
    if (isSettled()) return { kind: 'ended' }
    // The last chance to learn the outcome, and the only status request when there are no delays
    // at all.
    const status = settleFromStatus && !isSignedOut ? await readStatus() : {}
    return signal?.aborted ? { kind: 'aborted' } : (status.settled ?? { kind: 'gave_up' })
  }

  async function follow(): Promise<FollowOutcome> {
    if (first) {
      const end = await read(first, 'first')
      if (end !== 'dropped') return { kind: end }
    } else if (isSettled()) return { kind: 'ended' }
    const life = new SignsOfLife(credential)
    // Unsubscribes however the loop ends, also when a listener has thrown.
    return rejoinUntilEnd(life).finally(() => life.stop())
  }

  return {
    done: follow(),
    stop() {
      // The first stop stands, and later calls return the same place. `position` is replaced and
      // not changed, so lines that follow cannot move the mark.
      stopMark ??= position
      return stopMark
    },
    get seen() {
      return stopMark ?? position
    },
  }
}
