import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { useHostHookResult } from '@quendal/kit/host-hook'
import { isRecord } from '@quendal/kit/unknown-value'
import { type ArtifactProps, isArtifactUuid } from '@quendal/rich-content/artifacts/data'
import { artifactCanvasRenderers } from '@quendal/rich-content/artifacts/shell'
import { useMarkedText } from '@quendal/rich-content/blocks/claims/marked-text'
import { useSavedArtifact } from '@quendal/rich-content/canvas'
import { Suspense } from 'react'
import { structuredInfoText } from './info-text'
import { StructuredInfoCard } from './structured-info-card'

/** A summary card of an answer, or the newest version of a saved one. */
export default function StructuredInfoArtifact({ raw, data, serverData, artifactId }: ArtifactProps) {
  const content = structuredInfoText(serverData, data, raw)
  const id = artifactId?.trim()
  if (id && isArtifactUuid(id))
    return <SavedStructuredInfo canvasItemId={id} fallbackContent={content ?? ''} raw={raw} />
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

interface SavedStructuredInfoProps {
  canvasItemId: string
  fallbackContent: string
  /** What the answer has written, in whose place the saved card is shown. */
  raw: string | undefined
}

function SavedStructuredInfo({ canvasItemId, fallbackContent, raw }: SavedStructuredInfoProps) {
  const { row, loading } = useHostHookResult(
    () => artifactCanvasRenderers().useCanvasItem ?? useSavedArtifact,
    canvasItemId,
    { resolve: 'latest' },
  )
  const saved = textOfSaved(row?.content)
  useMarkedText(raw, saved ?? raw)
  if (loading && !row) return <OrvekMiniLoader />
  return <ShownInfo content={saved ?? fallbackContent} />
}
