/*
 * Takes the source text of a map from its value or text and hands it to the view, with a loader
 * while that suspends. Without a source nothing is drawn.
 */
import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { type ArtifactProps, artifactSourceText } from '@quendal/rich-content/artifacts/data'
import { Suspense } from 'react'
import { MapArtifactView } from './map-view'

export default function MapArtifact({ raw, data, isStreamActive = false }: ArtifactProps) {
  const source = artifactSourceText({ raw, data, form: 'json' })
  if (source === undefined) return null
  return (
    <Suspense fallback={<OrvekMiniLoader />}>
      <MapArtifactView source={source} isStreamActive={isStreamActive} />
    </Suspense>
  )
}
