import { isFiniteNumber, isPlainRecord } from '@quendal/kit/unknown-value'

/** One line of a run's answer stream. */
export interface RunStreamEnvelope {
  readonly event: string
  readonly data?: unknown
  readonly stream_id?: string
  /** Rises within its stream, so that a line which comes twice is known. */
  readonly stream_seq?: number
  /** A timing mark of the service. */
  readonly latency_mark?: string
}

/** The two most frequent events have a short form, whose text stands in `t`. */
const SHORT_EVENTS = new Map<unknown, string>([
  ['c', 'chunk'],
  ['r', 'reasoning_chunk'],
])

function eventOf(line: Record<string, unknown>): Pick<RunStreamEnvelope, 'event' | 'data'> | null {
  if (typeof line.event === 'string')
    return 'data' in line ? { event: line.event, data: line.data } : { event: line.event }
  const event = SHORT_EVENTS.get(line.e)
  return event && typeof line.t === 'string' ? { event, data: { text: line.t } } : null
}

/** Null when the JSON value is no envelope. */
export function parseRunStreamEnvelope(line: unknown): RunStreamEnvelope | null {
  if (!isPlainRecord(line)) return null
  const event = eventOf(line)
  if (!event) return null
  return {
    ...event,
    ...(typeof line.stream_id === 'string' && { stream_id: line.stream_id }),
    ...(isFiniteNumber(line.stream_seq) && { stream_seq: line.stream_seq }),
    ...(typeof line.latency_mark === 'string' && { latency_mark: line.latency_mark }),
  }
}
