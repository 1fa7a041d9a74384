/*
 * Decides whether a block is drawn as an artifact, and how. The definition is looked up first;
 * without one the answer is undefined, and the caller goes on with other views. A block still
 * arriving may get a placeholder that preloads its view, and otherwise the inline stage draws it.
 */
import { readIrEnvelope } from '@quendal/content-ir/envelope'
import { stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'
import { artifactIdOf } from '@quendal/rich-content/artifacts/data'
import { ArtifactStageView } from '@quendal/rich-content/artifacts/stage'
import type { ArtifactTypeDef } from '@quendal/rich-content/artifacts/types'
import { preloadArtifact } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { type ReactNode, useEffect } from 'react'
import { drawnArtifactDef, drawnArtifactNamed } from '../artifact-types'
import { drawArtifactLoading } from '../views/by-name'
import type { DispatchContext } from './context'

/** Stands there while the text arrives, and has the view loaded by the time that it is whole. */
function Arriving({ def }: { def: ArtifactTypeDef }) {
  const { canvasType } = def
  useEffect(() => preloadArtifact(canvasType), [canvasType])
  return drawArtifactLoading(def)
}

function drawStage(context: DispatchContext, { canvasType }: ArtifactTypeDef, isStreamActive: boolean): ReactNode {
  const { block, index, taskId, conversationId, messageId, onContentChange, replaceBlockContent } = context
  const { metadata, serverData } = block
  const content = stringOrEmpty(block.content)
  // No edits while text arrives: a replacement names the whole old content, which would be out of
  // date with the next piece.
  const isEditable = onContentChange !== undefined && !isStreamActive
  return (
    <ArtifactStageView
      mode="inline"
      raw={content}
      artifactId={artifactIdOf(metadata)}
      blockIndex={index}
      {...{ canvasType, serverData, metadata, taskId, conversationId, messageId, isStreamActive }}
      onContentChange={isEditable ? (next) => replaceBlockContent(content, next, { origin: 'kind' }) : undefined}
    />
  )
}

/** The block as an artifact, where it is one and the page draws those; nothing for any other block. */
export function drawArtifact(context: DispatchContext): ReactNode | undefined {
  const { block, isStreamActive, suppressLoadingGate } = context
  const isArriving = block.isStreamingBlock === true
  const isNamed = block.type === 'artifact'
  // A block of type 'artifact' names its real type in the metadata; for others the block's type is
  // looked up itself.
  const def = isNamed ? drawnArtifactNamed(textFieldOf(block.metadata, 'artifactType')) : drawnArtifactDef(block.type)
  if (!def) return undefined

  const hasKind = Boolean(readIrEnvelope(block.metadata)?.root.kind)
  // One sign is enough to end the wait: a suppressed gate, a known kind, a definition without a
  // placeholder or one that draws early.
  const waits = isArriving && !suppressLoadingGate && !hasKind && def.placeholder && !def.drawsEarly
  if (waits) return <Arriving def={def} />
  // A block marked false is finished even if the rest of the message still streams; with no mark
  // it follows the stream.
  if (!isNamed) return drawStage(context, def, isStreamActive && block.isStreamingBlock !== false)
  // Server data counts as something to show, even when the text is blank.
  const isEmpty = stringOrEmpty(block.content).trim() === '' && block.serverData == null
  return isArriving || isEmpty ? undefined : drawStage(context, def, false)
}
