import { isUuid } from '@quendal/kit/format'
import type { AppFunctions } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { type ArtifactBlock, ArtifactBlockProvider } from '@quendal/rich-content/blocks/claims/artifact-block-state'
import { useMemo } from 'react'
import type { ArtifactProps } from '../data'
import { getArtifactDef, resolveArtifactDef } from '../types'
import { useKeptText } from './use-kept-text'
import { artifactView } from './views'

export interface ArtifactStageProps extends ArtifactProps {
  canvasType: string
}

/** Draws an artifact of any type, in an answer or in a canvas. What a person does in it is kept with its message. */
export function ArtifactStageView({ canvasType, ...props }: ArtifactStageProps) {
  const { raw = '', data, serverData, metadata, messageId, isStreamActive = false, onContentChange } = props
  const { kept, earlier, tellWritten } = useKeptText(raw)
  // Before its message is stored there is nothing that a state could be kept with.
  const isArriving = isStreamActive || (messageId !== undefined && !isUuid(messageId))
  const value = raw === '' ? (serverData ?? data) : undefined
  const twin = Number(metadata?.twin ?? 0)
  const block = useMemo(
    (): ArtifactBlock => ({
      kind: canvasType,
      messageId,
      twin,
      isArriving,
      ...(!isArriving && { content: value ?? kept, strayContents: earlier }),
    }),
    [canvasType, messageId, twin, isArriving, value, kept, earlier],
  )

  const shownData = useMemo(() => data ?? getArtifactDef(canvasType)?.dataOfText?.(raw), [canvasType, data, raw])

  const View = artifactView(canvasType)
  if (!View) return null
  const write = (content: string) => {
    tellWritten(content)
    onContentChange?.(content)
  }
  return (
    <ArtifactBlockProvider block={block}>
      <View {...props} data={shownData} onContentChange={onContentChange && write} />
    </ArtifactBlockProvider>
  )
}

/** What a page registers in its `app` to have artifacts. */
export const artifactHost = {
  getArtifactDef,
  resolveArtifactDef: (blockType, artifactType) => resolveArtifactDef(blockType, artifactType),
  hasArtifactRenderer: (canvasType) => artifactView(canvasType) !== undefined,
  preloadArtifact(canvasType) {
    // What fails now fails again when it is drawn, and is told then.
    artifactView(canvasType)
      ?.preload()
      .catch(() => {})
  },
} satisfies Partial<AppFunctions>
