import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { type ArtifactProps, resolveArtifactData } from '@quendal/rich-content/artifacts/data'
import { useMemo } from 'react'
import { MissingGuide } from '../guide/frame'
import { placeOf, writtenSource } from '../guide/place'
import { useKeptState } from '../kept-state'
import { readProgressState, readProgressTracker } from './progress-data'
import { ProgressTrackerBlock } from './progress-view'

/** Steps towards something large, in parts. */
export default function ProgressArtifact(props: ArtifactProps) {
  const { raw, data, serverData } = props
  const tracker = useMemo(
    () => readProgressTracker(resolveArtifactData({ serverData, data, raw })),
    [serverData, data, raw],
  )
  const kept = useKeptState(readProgressState, { title: tracker?.title, data: tracker })
  if (!tracker) return <MissingGuide {...props} canvasType="progress" />
  if (!kept.ready) return <OrvekMiniLoader />
  return <ProgressTrackerBlock {...{ tracker, kept }} place={placeOf(props)} source={writtenSource(props)} />
}
