/*
 * Renders the transcript read from the artifact's props, or nothing without one. Reading is
 * memoised on its three sources, so other prop changes keep the same transcript object.
 */
import type { ArtifactProps } from '@quendal/rich-content/artifacts/data'
import { useMemo } from 'react'
import { writtenSource } from '../guide/place'
import { TranscriptFrame } from './transcript-frame'
import { transcriptOf } from './transcript-value'

export default function TranscriptArtifact(props: ArtifactProps) {
  const { serverData, data, raw } = props
  const transcript = useMemo(() => transcriptOf({ serverData, data, raw }), [serverData, data, raw])
  return transcript ? <TranscriptFrame transcript={transcript} source={writtenSource(props)} /> : null
}
