/*
 * Reads the events of an execution from a stream of server-sent events and keeps at it when a
 * connection breaks. The generator serves a single connection: it turns frames into items, and
 * each item carries the cursor reached so far. The follower opens one such connection after
 * another, each from the cursor of the last, until an end arrives, the caller aborts or too many
 * attempts in a row have failed.
 */
import type { OrvekTransport } from '@quendal/backend/transport'
import { joinSignals } from '@quendal/kit/joined-signals'
import { nap } from '@quendal/kit/nap'
import { parseJson } from '@quendal/kit/parse-json'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { encodePathSegment, postForStream } from '../streams'
import { type RunEventsFrame, readEventFrames } from './event-frames'

export const TERMINAL_OPERATION_STATUSES = ['completed', 'failed', 'cancelled'] as const
export const OPERATION_STATUSES = [
  'pending',
  'running',
  'paused',
  'waiting_input',
  ...TERMINAL_OPERATION_STATUSES,
] as const
export type OperationStatusWord = (typeof OPERATION_STATUSES)[number]

/** `cursor` is the highest number seen so far. */
export type ExecutionStreamItem =
  | { readonly type: 'end'; readonly status: OperationStatusWord | null; readonly cursor: number }
  | { readonly type: 'event'; readonly event: unknown; readonly seq: number | null; readonly cursor: number }
  | { readonly type: 'liveness'; readonly cursor: number }

interface EventsOptions {
  readonly lastEventSeq?: number
  readonly signal?: AbortSignal
  readonly onIncomplete?: (rest: string) => void
  readonly onMalformedFrame?: (frame: RunEventsFrame, error: unknown) => void
}

/**
 * A word outside the list gives null, so an end frame with the status `done` is still an end, only
 * without a status.
 */
function statusOf({ data }: RunEventsFrame): OperationStatusWord | null {
  const status = textFieldOf(parseJson(data ?? ''), 'status')
  return OPERATION_STATUSES.find((word) => word === status) ?? null
}

/** What an execution tells, from behind the last event that was seen. */
export async function* executionEvents(
  transport: OrvekTransport,
  executionId: string,
  { lastEventSeq = 0, signal, onIncomplete, onMalformedFrame }: EventsOptions = {},
): AsyncGenerator<ExecutionStreamItem, void> {
  const path = `/runtime/executions/${encodePathSegment(executionId)}/events/stream`
  const headers = {
    Accept: 'text/event-stream',
    ...(lastEventSeq > 0 && { 'Last-Event-ID': String(lastEventSeq) }),
  }
  const { body } = await postForStream(transport, path, { method: 'GET', headers, ...(signal && { signal }) })
  let cursor = lastEventSeq
  // Without a body no item comes at all, which the follower counts as a failed attempt.
  if (!body) return
  for await (const frame of readEventFrames(body, onIncomplete ? { onIncomplete } : {})) {
    if (frame.event === 'end') {
      yield { type: 'end', status: statusOf(frame), cursor }
      return
    }
    // Frames without data still matter: as signs of life they restart the follower's stall timer.
    if (frame.event !== 'execution_event' || frame.data === null) {
      yield { type: 'liveness', cursor }
      continue
    }
    let event: unknown
    try {
      event = JSON.parse(frame.data)
    } catch (error) {
      onMalformedFrame?.(frame, error)
      yield { type: 'liveness', cursor }
      continue
    }
    // The cursor never goes back: at 5, a frame numbered 3 or one without a number leaves it at 5.
    cursor = Math.max(cursor, frame.seq ?? 0)
    yield { type: 'event', event, seq: frame.seq, cursor }
  }
}

/**
 * A frame cut off by a lost connection isn't reported here. Its number was not counted, so the
 * next connection asks from before it.
 */
export interface FollowExecutionOptions extends Omit<EventsOptions, 'onIncomplete'> {
  readonly onEvent?: (event: unknown, seq: number | null) => void
  readonly stallTimeoutMs?: number
  /** How many attempts in a row may fail. */
  readonly reconnectLimit?: number
  readonly reconnectDelayMs?: number
  readonly onAttemptError?: (error: unknown) => void
}

/**
 * `ended` is false after an abort or when the attempts are used up. A null status alone doesn't
 * mean that, as an end may come without a known one.
 */
export interface ExecutionEnd {
  readonly ended: boolean
  readonly status: OperationStatusWord | null
}

const NOT_ENDED: ExecutionEnd = { ended: false, status: null }

/** Follows an execution to its end, over as many connections as it takes. */
export async function followExecution(
  transport: OrvekTransport,
  executionId: string,
  options: FollowExecutionOptions = {},
): Promise<ExecutionEnd> {
  const { onEvent, signal, onAttemptError, onMalformedFrame, lastEventSeq = 0 } = options
  const { stallTimeoutMs = 45_000, reconnectLimit = 60, reconnectDelayMs = 2000 } = options
  let cursor = lastEventSeq
  let failures = 0
  while (!signal?.aborted && failures < reconnectLimit) {
    const attempt = new AbortController()
    const either = joinSignals(signal, attempt.signal)
    const watch = () => setTimeout(() => attempt.abort(new Error('The events stalled.')), stallTimeoutMs)
    let stall = watch()
    try {
      const read = { lastEventSeq: cursor, signal: either.signal, ...(onMalformedFrame && { onMalformedFrame }) }
      for await (const item of executionEvents(transport, executionId, read)) {
        clearTimeout(stall)
        stall = watch()
        // Each item, even a mere sign of life, clears the count. After 59 failures and one item,
        // the next break counts as the first again.
        failures = 0
        // This comes before `onEvent`, so a numbered event whose handler throws is not asked for
        // again. The throw itself lands in the catch below and costs an attempt.
        cursor = item.cursor
        if (item.type === 'end') return { ended: true, status: item.status }
        if (item.type === 'event') onEvent?.(item.event, item.seq)
      }
    } catch (error) {
      // Only the caller's abort ends the loop here. A stall aborts just this attempt, so it is
      // reported and tried again.
      if (signal?.aborted) return NOT_ENDED
      onAttemptError?.(error)
    } finally {
      clearTimeout(stall)
      either.leave()
    }
    // A stream that closes without an end frame gets here too, though nothing was thrown and
    // `onAttemptError` heard nothing.
    failures += 1
    // An abort ends the wait, and then the loop.
    if (failures < reconnectLimit) await nap(reconnectDelayMs, signal).catch(() => {})
  }
  return NOT_ENDED
}
