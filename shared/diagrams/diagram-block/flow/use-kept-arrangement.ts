import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useArtifactBlockState } from '@quendal/rich-content/blocks/claims/artifact-block-state'
import { useEffect, useMemo, useRef, useState } from 'react'
import type { ArrangementRecord, ArrangementStore } from '../../graph-canvas/arrangement/record'

/** After this time the diagram is shown without its kept arrangement. */
const LONGEST_WAIT_MS = 2000

interface KeptArrangement {
  readonly store: ArrangementStore
  /** Another number when the arrangement has come after the canvas: that has to begin anew, or it would never show it. */
  readonly version: number
}

/** Keeps how a person arranged the diagram, with all else that is kept of its block. Nothing until that is known. */
export function useKeptArrangement(): KeptArrangement | undefined {
  const { state, loaded, patch, update } = useArtifactBlockState()
  const [isLate, setLate] = useState(false)
  useEffect(() => {
    if (loaded) return
    const timer = setTimeout(() => setLate(true), LONGEST_WAIT_MS)
    return () => clearTimeout(timer)
  }, [loaded])
  const isReady = loaded || isLate
  const kept = state?.arrangement

  /** Nothing was known yet, and the person has changed nothing since. */
  const isUntouched = useRef(false)
  const [version, setVersion] = useState(0)
  useEffect(() => {
    if (!isReady) return
    if (kept !== undefined && isUntouched.current) setVersion((last) => last + 1)
    isUntouched.current = kept === undefined
  }, [isReady, kept])

  const latest = useLatestRef({ kept, patch, update })
  const store = useMemo((): ArrangementStore => {
    const change = (make: (newest: unknown) => ArrangementRecord) => {
      isUntouched.current = false
      // Two changes can come before the next drawing.
      const arrangement = make(latest.current.kept)
      latest.current.kept = arrangement
      if (latest.current.update) latest.current.update((newest) => ({ arrangement: make(newest.arrangement) }))
      else latest.current.patch({ arrangement })
    }
    return { read: () => latest.current.kept, write: (record) => change(() => record), change }
  }, [latest])
  return isReady ? { store, version } : undefined
}
