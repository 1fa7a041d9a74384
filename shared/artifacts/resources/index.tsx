import type { ArtifactProps } from '@quendal/rich-content/artifacts/data'
import { useMemo } from 'react'
import { arrivedValue } from '../arrived-value'
import { MissingGuide } from '../guide/frame'
import { placeOf } from '../guide/place'
import { readResourceCollection } from './resources-data'
import { ResourceCollectionBlock } from './resources-view'

/** Things to learn from, such as books and courses, sorted into categories. */
export default function ResourcesArtifact(props: ArtifactProps) {
  const { raw, data, serverData, isStreamActive } = props
  const collection = useMemo(
    () => readResourceCollection(arrivedValue({ serverData, data, raw, isStreamActive })),
    [serverData, data, raw, isStreamActive],
  )
  if (!collection) return <MissingGuide {...props} canvasType="resources" />
  return <ResourceCollectionBlock collection={collection} place={placeOf(props)} />
}
