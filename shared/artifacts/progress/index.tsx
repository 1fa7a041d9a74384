import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { type ArtifactProps, resolveArtifactData } from '@quendal/rich-content/artifacts/data'
import { useEffect, useEffectEvent, useMemo, useRef } from 'react'
import { parseArrivedJson } from '../arrived-value'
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

/** Of an answer that broke off, the steps that had arrived. */
const parseArrivedTracker = (text: string): unknown => parseArrivedJson(text) ?? parseProgressTracker(text)

export default function ProgressArtifact(props: ArtifactProps) {
  const { raw, data, serverData, isStreamActive } = props
  const tracker = useMemo(() => {
    const parse = isStreamActive ? parseProgressTracker : parseArrivedTracker
    return readProgressTracker(resolveArtifactData({ serverData, data, raw }, parse))
  }, [serverData, data, raw, isStreamActive])
  const kept = useKeptState(readProgressState, { title: tracker?.title, data: tracker })
  const source = writtenSource(props)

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
  return <ProgressTrackerBlock {...{ tracker, kept }} place={placeOf(props)} source={source} />
}
