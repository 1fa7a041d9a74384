import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { useHostHookResult } from '@quendal/kit/host-hook'
import { isRecord } from '@quendal/kit/unknown-value'
import { type ArtifactProps, isArtifactUuid } from '@quendal/rich-content/artifacts/data'
import { artifactCanvasRenderers } from '@quendal/rich-content/artifacts/shell'
import { useSavedArtifact } from '@quendal/rich-content/canvas'
import { Suspense } from 'react'
import { structuredInfoText } from './info-text'
import { StructuredInfoCard } from './structured-info-card'

/** A summary card of an answer, or the newest version of a saved one. */
export default function StructuredInfoArtifact({ raw, data, serverData, artifactId }: ArtifactProps) {
  const content = structuredInfoText(serverData, data, raw)
  const id = artifactId?.trim()
  if (id && isArtifactUuid(id)) return <SavedStructuredInfo canvasItemId={id} fallbackContent={content ?? ''} />
  return <ShownInfo content={content} />
}

const ShownInfo = ({ content }: { content: string | undefined }) =>
  content ? (
    <Suspense fallback={<OrvekMiniLoader />}>
      <StructuredInfoCard content={content} />
    </Suspense>
  ) : null

function textOfSaved(saved: unknown): string | undefined {
  if (typeof saved === 'string') return structuredInfoText(undefined, saved)
  return isRecord(saved) && 'data' in saved ? structuredInfoText(undefined, saved.data) : undefined
}

function SavedStructuredInfo({ canvasItemId, fallbackContent }: { canvasItemId: string; fallbackContent: string }) {
  const { row, loading } = useHostHookResult(
    () => artifactCanvasRenderers().useCanvasItem ?? useSavedArtifact,
    canvasItemId,
    { resolve: 'latest' },
  )
  if (loading && !row) return <OrvekMiniLoader />
  return <ShownInfo content={textOfSaved(row?.content) ?? fallbackContent} />
}
