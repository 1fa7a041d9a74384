import type { RunStreamEnvelope } from '../streams/envelope'

/** How far a run's streams have been read. It is kept over every rejoin, so that each line is handed on once. */
export interface StreamCursor {
  /** False for a line that has been seen already. */
  admit(envelope: RunStreamEnvelope): boolean
  readonly streamId: string | undefined
  readonly lastSeq: number
  /** The highest number seen of each stream. The stream without an id has the empty text for one. */
  readonly marks: Readonly<Record<string, number>>
  reset(): void
}

interface CursorSeed {
  readonly marks?: Readonly<Record<string, number>>
  readonly streamId?: string
  readonly lastSeq?: number
  /** Told the new id when the run goes on in another stream. */
  readonly onSegmentChange?: (streamId: string) => void
}

const UNNAMED = ''

export function createStreamCursor({ marks, streamId, lastSeq = 0, onSegmentChange }: CursorSeed = {}): StreamCursor {
  const seen = new Map(Object.entries(marks ?? {}))
  let current = streamId
  if (lastSeq > 0) seen.set(current ?? UNNAMED, Math.max(lastSeq, seen.get(current ?? UNNAMED) ?? 0))

  return {
    admit({ stream_id: named, stream_seq: seq }) {
      if (seq === undefined || !Number.isInteger(seq) || seq <= 0) return true
      const stream = named || (current ?? UNNAMED)
      const floor = seen.get(stream) ?? (current === undefined ? seen.get(UNNAMED) : undefined) ?? 0
      if (seq <= floor) return false
      seen.set(stream, seq)
      if (named && named !== current) {
        const isChange = current !== undefined
        current = named
        if (isChange) onSegmentChange?.(named)
      }
      return true
    },
    get streamId() {
      return current
    },
    get lastSeq() {
      return seen.get(current ?? UNNAMED) ?? 0
    },
    get marks() {
      return Object.fromEntries(seen)
    },
    reset() {
      seen.clear()
      current = undefined
    },
  }
}
