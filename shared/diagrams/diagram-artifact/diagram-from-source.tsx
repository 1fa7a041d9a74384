import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { clientLazy } from '@quendal/kit/lazy'
import { ArtifactBlockProvider } from '@quendal/rich-content/blocks/claims/artifact-block-state'
import { PlainCode } from '@quendal/rich-content/blocks/plain-faces/plain-code'
import type { BlockViewProps } from '@quendal/rich-content/renderer/view-props'
import { useMemo } from 'react'
import { diagramOfArtifact } from './read-artifact'

const InteractiveDiagramBlock = clientLazy(() => import('../diagram-block'), { loading: OrvekMiniLoader })

/** The diagram of a block in an answer. A source that can't be read shows as it is. */
export function DiagramFromSource({ source, serverData, ...place }: BlockViewProps['DiagramFromSource']) {
  const diagram = useMemo(
    () => diagramOfArtifact({ serverData, raw: source, isStreamActive: false }),
    [serverData, source],
  )
  if (!diagram) return <PlainCode code={source} />
  return (
    <ArtifactBlockProvider block={{ kind: 'diagram', content: source, messageId: place.messageId }}>
      <InteractiveDiagramBlock diagram={diagram} {...place} />
    </ArtifactBlockProvider>
  )
}
