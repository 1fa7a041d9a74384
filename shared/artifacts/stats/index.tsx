import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { type ArtifactProps, artifactSourceText } from '@quendal/rich-content/artifacts/data'
import { Suspense } from 'react'
import { StatsCard } from './stats-card'

export default function StatsArtifact({ raw, data, isStreamActive = false }: ArtifactProps) {
  const content = artifactSourceText({ raw, data, form: 'json' })
  if (content === undefined) return null
  return (
    <Suspense fallback={<OrvekMiniLoader />}>
      <StatsCard content={content} isStreamActive={isStreamActive} />
    </Suspense>
  )
}
