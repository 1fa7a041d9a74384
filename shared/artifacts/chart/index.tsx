import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { type ArtifactProps, artifactSourceText } from '@quendal/rich-content/artifacts/data'
import { KindFullScreen } from '@quendal/rich-content/blocks/full-screen'
import { Suspense } from 'react'
import { ChartArtifactView } from './chart-view'

export default function ChartArtifact({ raw, data, isStreamActive = false }: ArtifactProps) {
  const content = artifactSourceText({ raw, data, form: 'json' })
  if (content === undefined) return null
  return (
    <KindFullScreen title="Chart">
      <Suspense fallback={<OrvekMiniLoader />}>
        <ChartArtifactView content={content} isStreamActive={isStreamActive} />
      </Suspense>
    </KindFullScreen>
  )
}
