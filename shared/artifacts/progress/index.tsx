import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { type ArtifactProps, resolveArtifactData } from '@quendal/rich-content/artifacts/data'
import { useEffect, useEffectEvent, useMemo, useRef } from 'react'
import { MissingGuide } from '../guide/frame'
import { placeOf, writtenSource } from '../guide/place'
import { useKeptState } from '../kept-state'
import {
  doneSteps,
  parseProgressTracker,
  readProgressState,
  readProgressTracker,
  withChangedBoxes,
} from './progress-data'
import { ProgressTrackerBlock } from './progress-view'

/** Steps towards something large, in parts. */
export default function ProgressArtifact(props: ArtifactProps) {
  const { raw, data, serverData } = props
  const tracker = useMemo(
    () => readProgressTracker(resolveArtifactData({ serverData, data, raw }, parseProgressTracker)),
    [serverData, data, raw],
  )
  const kept = useKeptState(readProgressState, { title: tracker?.title, data: tracker })

  const drawn = useRef(tracker)
  const followText = useEffectEvent(() => {
    const before = drawn.current
    drawn.current = tracker
    if (!before || !tracker || !kept.state || withChangedBoxes(kept.state, before, tracker) === kept.state) return
    kept.change((now) => ({ completed: withChangedBoxes(doneSteps(tracker, now), before, tracker) }))
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: it runs for each new text.
  useEffect(() => followText(), [tracker])

  if (!tracker) return <MissingGuide {...props} canvasType="progress" />
  if (!kept.ready) return <OrvekMiniLoader />
  return <ProgressTrackerBlock {...{ tracker, kept }} place={placeOf(props)} source={writtenSource(props)} />
}
