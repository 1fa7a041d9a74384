import { type ArtifactProps, resolveArtifactData } from '@quendal/rich-content/artifacts/data'
import { useMemo } from 'react'
import { MissingGuide } from '../guide/frame'
import { placeOf } from '../guide/place'
import { readResourceCollection } from './resources-data'
import { ResourceCollectionBlock } from './resources-view'

/** What there is to learn from, sorted into categories. */
export default function ResourcesArtifact(props: ArtifactProps) {
  const { raw, data, serverData } = props
  const collection = useMemo(
    () => readResourceCollection(resolveArtifactData({ serverData, data, raw })),
    [serverData, data, raw],
  )
  if (!collection) return <MissingGuide {...props} canvasType="resources" />
  return <ResourceCollectionBlock collection={collection} place={placeOf(props)} />
}
