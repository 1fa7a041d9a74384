/*
 * Shows a diagram artifact as a drawing, as a loader or as plain text. The sources are read into
 * one spec, which goes to the interactive block, itself loaded on demand. Without a spec the
 * stream decides: a loader while text may still arrive, and the written text once it has ended.
 */
import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { clientLazy } from '@quendal/kit/lazy'
import { type ArtifactProps, artifactSourceText, artifactStateKey } from '@quendal/rich-content/artifacts/data'
import { UnreadableArtifact } from '@quendal/rich-content/artifacts/shell'
import { UnifiedBlocksProvider, useUnifiedBlocks } from '@quendal/rich-content/contexts'
import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { useMemo } from 'react'
import { DiagramOutline } from './diagram-outline'
import { diagramOfArtifact } from './read-artifact'

const InteractiveDiagramBlock = clientLazy(() => import('../diagram-block'), { loading: OrvekMiniLoader })

/** A diagram in an answer or in a canvas. */
export default function DiagramArtifact(props: ArtifactProps) {
  const { serverData, data, raw, isStreamActive = false } = props
  // The spec stays the same object until one of its four sources changes, so a render for other
  // props neither reads the text again nor hands on a new diagram.
  const diagram = useMemo(
    () => diagramOfArtifact({ serverData, data, raw, isStreamActive }),
    [serverData, data, raw, isStreamActive],
  )
  if (!diagram) return isStreamActive ? <OrvekMiniLoader /> : <Unread {...props} />
  return (
    <UnifiedBlocksProvider>
      <DrawnDiagram {...props} diagram={diagram} />
    </UnifiedBlocksProvider>
  )
}

/** Shows the text of a diagram that can't be read, so that nobody loses what was written. */
function Unread({ raw, data, serverData }: ArtifactProps) {
  // Here `data` goes before `serverData`, which is used when `data` is null or undefined.
  const source = artifactSourceText({ data: data ?? serverData, raw, form: 'json' })
  if (source === undefined) return null
  return <UnreadableArtifact canvasType="diagram" reason="Its text could not be read." source={source} />
}

function DrawnDiagram({ diagram, mode, ...props }: ArtifactProps & { readonly diagram: DiagramSpec }) {
  const { taskId, artifactId, messageId, conversationId, blockIndex } = props
  const isInCanvas = mode === 'canvas'
  // This is asked below the provider that `DiagramArtifact` renders; asked in that component
  // itself, it would be outside it.
  const isUnified = useUnifiedBlocks()
  return (
    <>
      <InteractiveDiagramBlock
        diagram={diagram}
        taskId={artifactStateKey(taskId, artifactId)}
        presentation={isInCanvas ? 'workspace' : 'card'}
        {...{ messageId, conversationId, artifactId, blockIndex }}
      />
      {!isInCanvas && isUnified && <DiagramOutline diagram={diagram} />}
    </>
  )
}
