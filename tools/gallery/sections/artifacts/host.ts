import { getPackageKindRegistry } from '@quendal/content-ir/registry'
import { type ArtifactStageProps, artifactHost } from '@quendal/rich-content/artifacts/stage'
import { artifactKinds } from '@quendal/rich-content/artifacts/types'
import { registerKindHost } from '@quendal/rich-content/host'
import { registerPlainBlockViews } from '@quendal/rich-content/renderer/views/plain'
import { MERMAID_HOST } from '../../samples/mermaid-host'
import { createPretendBlockStore } from '../../samples/pretend-block-store'
import { IMPORTS_HOST } from './imports-host'
import { LEARNING_HOST, takeSubmittedAnswers } from './learning-host'

export type OpenedInCanvas = Omit<ArtifactStageProps, 'mode'>

const store = createPretendBlockStore('gallery-artifacts')

/**
 * The page around the artifacts: it keeps what is done in them, and has a canvas. Whatever an artifact needs of an
 * application besides is added here.
 */
export function registerArtifactsHost(openInCanvas: (opened: OpenedInCanvas) => void): () => void {
  registerPlainBlockViews()
  const kindRegistry = getPackageKindRegistry()
  kindRegistry.registerDefinitions(artifactKinds)
  const open = (content: Readonly<Record<string, unknown>>) => {
    openInCanvas({ canvasType: String(content.type), data: content.data })
    return true
  }
  const canvas = { open, close() {}, clear() {}, update() {}, isCanvasAvailable: true }
  const stopTaking = takeSubmittedAnswers()
  const takeBack = registerKindHost({
    ...MERMAID_HOST,
    appName: 'the gallery',
    unifiedBlocks: true,
    kindRegistry,
    kindDataClient: () => store.client,
    kindViewer: { actorId: () => 'ada' },
    app: {
      ...{ ...MERMAID_HOST.app, ...artifactHost, ...LEARNING_HOST, ...IMPORTS_HOST },
      useCanvas: () => canvas,
      // Only they can edit tables.
      useIsAuthenticated: () => true,
    },
  })
  return () => {
    takeBack()
    stopTaking()
  }
}
