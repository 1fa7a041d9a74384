import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useArtifactBlockState } from '@quendal/rich-content/blocks/claims/artifact-block-state'
import { useEffect, useMemo, useState } from 'react'
import type { ArrangementRecord, ArrangementStore } from '../../graph-canvas/arrangement/record'

/** A diagram is worth more than the way it was left. */
const LONGEST_WAIT_MS = 2000

/** Keeps how a person arranged the diagram, with all else that is kept of its block. Nothing until that is known. */
export function useKeptArrangement(): ArrangementStore | undefined {
  const { state, loaded, patch } = useArtifactBlockState()
  const [isLate, setLate] = useState(false)
  useEffect(() => {
    if (loaded) return
    const timer = setTimeout(() => setLate(true), LONGEST_WAIT_MS)
    return () => clearTimeout(timer)
  }, [loaded])
  const latest = useLatestRef({ kept: state?.arrangement, patch })
  const store = useMemo(
    (): ArrangementStore => ({
      read: () => latest.current.kept,
      write(record: ArrangementRecord) {
        // Two changes can come before the next drawing.
        latest.current.kept = record
        latest.current.patch({ arrangement: record })
      },
    }),
    [latest],
  )
  return loaded || isLate ? store : undefined
}
