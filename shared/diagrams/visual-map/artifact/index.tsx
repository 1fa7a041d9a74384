import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { clientLazy } from '@quendal/kit/lazy'
import { type ArtifactProps, artifactStateKey, resolveArtifactData } from '@quendal/rich-content/artifacts/data'
import { normalizeDiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { useMemo } from 'react'
import { VisualMap } from '..'
import { visualMapToDiagram } from '../to-diagram'

const InteractiveDiagramBlock = clientLazy(() => import('../../diagram-block'), { loading: OrvekMiniLoader })

/** A map of an answer as a thing of its own: as a diagram to arrange where its parts allow it, else as it is drawn. */
export default function VisualMapArtifact(props: ArtifactProps) {
  const { data, serverData, raw, isStreamActive = false, mode } = props
  const { taskId, artifactId, messageId, conversationId, blockIndex } = props
  const value = useMemo(() => resolveArtifactData({ data, serverData, raw }), [data, serverData, raw])
  const diagram = useMemo(() => {
    const source = visualMapToDiagram(value)
    return source && normalizeDiagramSpec(source)
  }, [value])
  const isInCanvas = mode === 'canvas'
  if (diagram) {
    return (
      <InteractiveDiagramBlock
        diagram={diagram}
        taskId={artifactStateKey(taskId, artifactId)}
        presentation={isInCanvas ? 'workspace' : 'card'}
        {...{ messageId, conversationId, artifactId, blockIndex }}
      />
    )
  }
  const map = <VisualMap value={value} streaming={isStreamActive} openOnCanvas={!isInCanvas} fillHeight={isInCanvas} />
  return isInCanvas ? <div className="h-full p-2">{map}</div> : map
}
