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
      // Somebody may merge, split, edit and merge again, which are two equal changes with others between them.
      const made = { ...wanted, key: crypto.randomUUID() }
      // It may be made again to what another window has stored, where it may be already.
      change((now) => ({ changes: [...now.filter(({ key }) => key !== made.key), made] }))
    },
    [change],
  )
  return { ready, segments, change: keep }
}
