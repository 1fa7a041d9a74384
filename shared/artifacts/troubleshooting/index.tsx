import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import type { ArtifactProps } from '@quendal/rich-content/artifacts/data'
import { useMemo } from 'react'
import { arrivedValue } from '../arrived-value'
import { MissingGuide } from '../guide/frame'
import { placeOf, writtenSource } from '../guide/place'
import { useKeptState } from '../kept-state'
import { readTroubleshootingGuide, readTroubleshootingState } from './troubleshooting-data'
import { TroubleshootingBlock } from './troubleshooting-view'

export default function TroubleshootingArtifact(props: ArtifactProps) {
  const { raw, data, serverData, isStreamActive } = props
  const guide = useMemo(
    () => readTroubleshootingGuide(arrivedValue({ serverData, data, raw, isStreamActive })),
    [serverData, data, raw, isStreamActive],
  )
  const kept = useKeptState(readTroubleshootingState, { title: guide?.title, data: guide })
  if (!guide) return <MissingGuide {...props} canvasType="troubleshooting" />
  if (!kept.ready) return <OrvekMiniLoader />
  return <TroubleshootingBlock {...{ guide, kept }} place={placeOf(props)} source={writtenSource(props)} />
}
