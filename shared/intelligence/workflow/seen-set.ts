/*
 * Remembers which frames and events were handed on, so that a following can reconnect without
 * repeating itself. Each question also records its key: asking a second time about the same thing
 * gives false.
 */
import { fieldOf, isFiniteNumber, textFieldOf } from '@quendal/kit/unknown-value'
import type { RunStreamEnvelope } from '../streams'

/** What one following of a workflow has handed on, over all its connections. */
export interface SeenSet {
  /** Whether the line comes for the first time. */
  isNewFrame(envelope: RunStreamEnvelope): boolean
  isNewEvent(event: unknown, seq: number | null): boolean
}

export function createSeenSet(): SeenSet {
  // Kept apart because frames, numbered events and tokens are each counted in their own way, and
  // their keys could otherwise collide.
  const [frames, events, tokens] = [new Set<string>(), new Set<string>(), new Set<string>()]
  function isNew(seen: Set<string>, key: string) {
    if (seen.has(key)) return false
    seen.add(key)
    return true
  }
  return {
    isNewFrame: ({ stream_id: id, stream_seq: seq }) =>
      id === undefined || seq === undefined || isNew(frames, `${id}|${seq}`),
    isNewEvent(event, seq) {
      const runId = textFieldOf(event, 'run_id')
      const tokenSeq = fieldOf(event, 'stream_seq')
      // A token is known by run, node, dispatch, item and its own number, whatever `seq` says. A
      // missing item index counts as 0.
      if (fieldOf(event, 'event') === 'node_stream' && isFiniteNumber(tokenSeq)) {
        const ids = [runId, textFieldOf(event, 'node_id'), textFieldOf(event, 'dispatch_id')]
        return isNew(tokens, [...ids, fieldOf(event, 'item_index') ?? 0, tokenSeq].join('|'))
      }
      return seq === null || isNew(events, `${runId}|${seq}`)
    },
  }
}
