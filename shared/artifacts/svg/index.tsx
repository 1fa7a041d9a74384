import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { type ArtifactProps, artifactSourceText } from '@quendal/rich-content/artifacts/data'
import { KindFullScreen } from '@quendal/rich-content/blocks/full-screen'
import { Suspense } from 'react'
import { SvgView } from './svg-view'

export default function SvgArtifact({ raw, data, isStreamActive = false }: ArtifactProps) {
  const text = artifactSourceText({ raw, data, form: 'text' })
  if (text === undefined) return null
  return (
    <KindFullScreen title="Illustration">
      <Suspense fallback={<OrvekMiniLoader />}>
        <SvgView text={text} isArriving={isStreamActive} />
      </Suspense>
    </KindFullScreen>
  )
}
