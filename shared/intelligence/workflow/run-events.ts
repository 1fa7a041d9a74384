/*
 * Reads what a workflow's run does, in two ways, and can cancel it. `streamRunEvents` reads the
 * run's own event stream and can start behind a known number; `rejoinWorkflowRun` looks up the
 * operation behind the run and joins its live stream, with a `SeenSet` shared between connections
 * to drop repeats. Both hand events to `onEvent` with a number or null, and both take an abort by
 * the caller as a quiet end instead of a failure.
 */
import { queryString } from '@quendal/backend/address'
import type { OrvekTransport } from '@quendal/backend/transport'
import { parseJson } from '@quendal/kit/parse-json'
import { fieldOf, isFiniteNumber, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { operationsByLink, readEventFrames, rejoinOperation } from '../operations'
import { eventUserMessage } from '../requests/server-words'
import { encodePathSegment, postForStream } from '../streams'
import type { ServerRecord } from '../turn/state'
import type { SeenSet } from './seen-set'

interface Watching {
  readonly signal?: AbortSignal
  /** Called for whatever comes, also for signs of life. */
  readonly onFrame?: () => void
  /**
   * `seq` is null for an event that has no number in the run's order, so it can't serve as a place
   * to resume from.
   */
  readonly onEvent?: (event: ServerRecord, seq: number | null) => void
}

export interface RunEventsOptions extends Watching {
  readonly lastEventId?: number | null
  readonly query?: Readonly<Record<string, unknown>>
}

/** Reads the events of a workflow's run, from behind the last one seen. `ended` is false when the stream just stopped. */
export async function streamRunEvents(
  transport: OrvekTransport,
  runId: string,
  { lastEventId, query, signal, onFrame, onEvent }: RunEventsOptions = {},
): Promise<{ readonly ended: boolean }> {
  const path = `/runs/${encodePathSegment(runId)}/events/stream${queryString(query)}`
  // With null, undefined or 0 as `lastEventId` the header is left out, so no place to resume from
  // is named.
  const headers = {
    Accept: 'text/event-stream',
    ...(lastEventId && { 'Last-Event-ID': String(lastEventId) }),
  }
  try {
    const { body } = await postForStream(transport, path, { method: 'GET', headers, ...(signal && { signal }) })
    if (!body) return { ended: false }
    for await (const { event, data, seq } of readEventFrames(body)) {
      onFrame?.()
      // Only this frame proves the end. A body that merely runs out gives `ended: false`, and the
      // caller can tell that there may be more.
      if (event === 'end') return { ended: true }
      const record = parseJson(data ?? '')
      // The tokens of a node have numbers of their own.
      if (isRecord(record)) onEvent?.(record, record.event === 'node_stream' ? null : seq)
    }
    return { ended: false }
  } catch (failure) {
    // The abort breaks the reading with an error of its own, which is no failure to whoever asked
    // for it.
    if (signal?.aborted) return { ended: false }
    throw failure
  }
}

export interface CancelWorkflowOptions {
  readonly mode?: 'graceful' | 'immediate'
  readonly signal?: AbortSignal
}

export async function cancelWorkflowRun(
  transport: OrvekTransport,
  runId: string,
  { mode = 'graceful', signal }: CancelWorkflowOptions = {},
): Promise<void> {
  const path = `/runs/${encodePathSegment(runId)}/cancel${queryString({ mode })}`
  // The answer is read to its end, so the promise settles only when the server has finished
  // answering.
  await (await postForStream(transport, path, signal ? { signal } : {})).text()
}

export type WorkflowRejoin =
  | { readonly kind: 'ended'; readonly reason: string | null; readonly runStatus: string | null }
  /** The run has no live stream to join. Its events have to be read another way. */
  | { readonly kind: 'unavailable' }
  | { readonly kind: 'closed' }

const ACCEPT = 'workflow_event'
/**
 * A blank field counts as missing, which lets `??` go on to the next candidate.
 */
const filled = (value: unknown, name: string) => textFieldOf(value, name).trim() || null

/** Joins the live stream of a workflow's run, and hands on what `seen` has not seen. */
export async function rejoinWorkflowRun(
  transport: OrvekTransport,
  runId: string,
  { seen, signal, onFrame, onEvent }: Watching & { readonly seen: SeenSet },
): Promise<WorkflowRejoin> {
  const abortable = signal ? { signal } : {}
  try {
    const answer = await operationsByLink(transport, 'workflow', runId, abortable)
    const { operations = [], rejoin_accepts: accepts } = answer ?? {}
    // Only a list that lacks the kind rules the rejoin out; an answer without a list is still
    // tried.
    if (Array.isArray(accepts) && !accepts.includes(ACCEPT)) return { kind: 'unavailable' }
    // An operation still going on is preferred: of a finished A and a running B, B is joined. If
    // all are finished, the first one is taken.
    const operation = operations.find((one) => !one.is_terminal) ?? operations[0]
    const requestId = filled(operation, 'root_request_id') ?? filled(operation, 'request_id')
    if (!requestId) return { kind: 'unavailable' }

    const stream = await rejoinOperation(transport, requestId, { accept: [ACCEPT], ...abortable }).catch((failure) => {
      // A 409 becomes 'unavailable', so the caller can read the events another way. Other failures
      // go on to the outer catch.
      if (signal?.aborted || fieldOf(failure, 'status') !== 409) throw failure
      return null
    })
    if (!stream) return { kind: 'unavailable' }
    for await (const envelope of stream.events) {
      onFrame?.()
      // `onFrame` has been called by now, so a repeated frame still counts as a sign of life.
      if (!seen.isNewFrame(envelope)) continue
      const { event: name, data } = envelope
      if (name === 'end')
        return { kind: 'ended', reason: filled(data, 'reason'), runStatus: filled(data, 'run_status') }
      if (name === 'error') throw new Error(eventUserMessage(envelope) ?? 'workflow rejoin stream failed')
      const event = fieldOf(data, 'event')
      if (name !== 'data' || fieldOf(data, 'type') !== ACCEPT || !isRecord(event)) continue
      const number = fieldOf(data, 'wf_seq')
      // Without a usable number the event goes on with null, and `isNewEvent` then can't recognize
      // a repeat unless it is a token.
      const seq = isFiniteNumber(number) ? number : null
      if (seen.isNewEvent(event, seq)) onEvent?.(event, seq)
    }
    // The stream ran out without an 'end' frame, so nothing is known about how the run stands.
    return { kind: 'closed' }
  } catch (failure) {
    if (signal?.aborted) return { kind: 'closed' }
    throw failure
  }
}
