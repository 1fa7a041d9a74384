import { useCallback, useMemo } from 'react'
import { useKeptState } from '../kept-state'
import { readChanges, type SegmentChange, withChange } from './segment-changes'
import type { ParsedTranscript, TranscriptSegment } from './transcript-segment'

interface EditedSegments {
  readonly ready: boolean
  readonly segments: readonly TranscriptSegment[]
  change(change: SegmentChange): void
}

/** The segments with all that a person has changed in them. */
export function useSegments({ title, segments: read }: ParsedTranscript): EditedSegments {
  const { ready, state: changes, change } = useKeptState(readChanges, { title: title ?? 'Transcript' })
  const segments = useMemo(() => changes.reduce(withChange, read), [changes, read])
  const keep = useCallback(
    (wanted: SegmentChange) => {
      // The key tells equal changes apart: somebody may merge, split, and merge again.
      const made = { ...wanted, key: crypto.randomUUID() }
      // This runs again when another window has stored its state first, and the change may be in there already.
      change((now) => ({ changes: [...now.filter(({ key }) => key !== made.key), made] }))
    },
    [change],
  )
  return { ready, segments, change: keep }
}
