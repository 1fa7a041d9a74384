import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { type ArtifactProps, resolveStreamingArtifactData } from '@quendal/rich-content/artifacts/data'
import { useMemo } from 'react'
import { parseWholeObjects } from '../guide/fenced-json'
import { MissingGuide } from '../guide/frame'
import { placeOf, writtenSource } from '../guide/place'
import { useKeptState } from '../kept-state'
import { parseComparison } from './comparison-data'
import { ComparisonTableBlock } from './comparison-view'
import { readComparisonState } from './view-state'

export default function ComparisonArtifact(props: ArtifactProps) {
  const { raw, data, serverData, isStreamActive } = props
  const comparison = useMemo(
    () => parseComparison(resolveStreamingArtifactData({ serverData, data, raw, isStreamActive }, parseWholeObjects)),
    [serverData, data, raw, isStreamActive],
  )
  const kept = useKeptState(readComparisonState, { title: comparison?.title, data: comparison })
  if (!comparison) return <MissingGuide {...props} canvasType="comparison" />
  if (!kept.ready) return <OrvekMiniLoader />
  return <ComparisonTableBlock {...{ comparison, kept }} place={placeOf(props)} source={writtenSource(props)} />
}
