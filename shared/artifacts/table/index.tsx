/*
 * Chooses how a table in an answer is shown. If the host has bound a view for saved tables, that
 * view gets the text and an id only for a saved table. Otherwise the text goes to the streaming
 * gate, with a placeholder while that suspends. The two branches differ in which writer comes
 * first for a saved table.
 */
import { type ArtifactProps, isArtifactUuid } from '@quendal/rich-content/artifacts/data'
import { useBlockEdit } from '@quendal/rich-content/artifacts/fields/block-edit'
import { UnreadableArtifact } from '@quendal/rich-content/artifacts/shell'
import { TableArtifactSaved } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { useHasAppBinding } from '@quendal/rich-content/blocks/app-bindings/bind'
import { Suspense } from 'react'
import { StreamingTableGate } from './streaming-table-gate'
import { TableArrivingPlaceholder } from './table-arriving'

const SAVED = { isComplete: true }

/** A markdown table of an answer. One that is saved may have a view of the host's. */
export default function TableArtifact({
  raw,
  data,
  metadata,
  artifactId,
  isStreamActive = false,
  onContentChange,
}: ArtifactProps) {
  const hasSavedView = useHasAppBinding('TableArtifactSaved')
  const write = useBlockEdit()?.write
  // A string in `data` wins over `raw`, even an empty one.
  const text = typeof data === 'string' ? data : raw
  const isSaved = isArtifactUuid(artifactId?.trim())
  // A saved table without text goes on, since the host's view can still be given its id.
  if (!text && !isSaved) return null
  if (hasSavedView) {
    return (
      <TableArtifactSaved
        canvasItemId={isSaved ? artifactId : undefined}
        fallbackContent={text ?? ''}
        metadata={metadata}
        isStreamActive={isStreamActive}
        onContentChange={isSaved ? onContentChange : (onContentChange ?? write)}
      />
    )
  }
  // Only a saved table gets here without text, when there is no host view to open it.
  if (!text) {
    return <UnreadableArtifact canvasType="table" reason="This saved table opens where its tables live." />
  }
  return (
    <Suspense fallback={<TableArrivingPlaceholder />}>
      <StreamingTableGate
        content={text}
        metadata={isSaved ? SAVED : metadata}
        isStreamActive={isStreamActive}
        onContentChange={isSaved ? (write ?? onContentChange) : (onContentChange ?? write)}
      />
    </Suspense>
  )
}
