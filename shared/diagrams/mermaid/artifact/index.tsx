/*
 * Decides how a diagram artifact is shown. In canvas mode the application's workbench gets the
 * text; in other modes a diagram block gets it, together with the server data if that passes its
 * check and null if not.
 */
import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { type ArtifactProps, artifactStateKey } from '@quendal/rich-content/artifacts/data'
import { MermaidCanvasWorkbench } from '@quendal/rich-content/blocks/app-bindings/values'
import { Suspense } from 'react'
import MermaidBlock from '../block'
import { isMermaidServerData } from './server-data'

/** A diagram of an answer as a thing of its own. In a canvas the application may have an editor for it. */
export default function MermaidArtifact(props: ArtifactProps) {
  const { raw, data, serverData, metadata, isStreamActive = false, mode } = props
  const { taskId, artifactId, conversationId, messageId, isPublic } = props
  // An empty string in `data` still wins over `raw`, and then counts as no text.
  const text = typeof data === 'string' ? data : raw
  // Text may still come while the stream runs; afterwards nothing is drawn.
  if (!text) return isStreamActive ? <OrvekMiniLoader /> : null
  return (
    <Suspense fallback={<OrvekMiniLoader />}>
      {mode === 'canvas' ? (
        <MermaidCanvasWorkbench source={text} metadata={metadata} viewerMode={isPublic} />
      ) : (
        <MermaidBlock
          content={text}
          serverData={isMermaidServerData(serverData) ? serverData : null}
          taskId={artifactStateKey(taskId, artifactId)}
          {...{ metadata, isStreamActive, conversationId, messageId, artifactId }}
        />
      )}
    </Suspense>
  )
}
