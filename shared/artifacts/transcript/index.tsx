import type { ArtifactProps } from '@quendal/rich-content/artifacts/data'
import { useMemo } from 'react'
import { TranscriptFrame } from './transcript-frame'
import { transcriptOf } from './transcript-value'

export default function TranscriptArtifact({ serverData, data, raw }: ArtifactProps) {
  const transcript = useMemo(() => transcriptOf({ serverData, data, raw }), [serverData, data, raw])
  return transcript ? <TranscriptFrame transcript={transcript} /> : null
}
