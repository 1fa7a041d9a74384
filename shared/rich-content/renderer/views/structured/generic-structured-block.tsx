/*
 * Draws a structured value by way of a generic view and reports that it had to. The envelope and
 * the route are read from the metadata; from them come the kind, the status, the value and its
 * problems. The body is either the generic view or the raw text, and the surroundings then decide
 * its frame: a chat header, none, or tabs with the source and the problems.
 */
import { readIrEnvelope } from '@quendal/content-ir/envelope'
import { envelopeProblems } from '@quendal/content-ir/envelope-problems'
import { valueFromEnvelope } from '@quendal/content-ir/envelope-value'
import { type RouteReason, readIrRoute } from '@quendal/content-ir/routes/ir-route'
import { BracesGlyph } from '@quendal/icons/glyphs'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { ownValue } from '@quendal/kit/own-value'
import { isRecord } from '@quendal/kit/unknown-value'
import { KindFixItBar } from '@quendal/rich-content/blocks/app-bindings/kinds'
import { KindChatHeaderRow, useInKindChat, useIsKindChatFor } from '@quendal/rich-content/blocks/kind-chat'
import { ContentIrGenericView } from '@quendal/rich-content/blocks/kind-views/generic-view'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { reportKindComponentIncident } from '@quendal/rich-content/diagnostics'
import { useEffect, useMemo } from 'react'
import { useOwnsFixItBar } from '../../../blocks/fix-it-bar'
import { ContentIrHostBoundary } from '../../../blocks/kind-views/content-ir-host'
import { PlainCode } from '../../../blocks/plain-faces/plain-code'
import { StructuredValueTabs } from './structured-value-tabs'

export interface GenericStructuredBlockProps {
  content: string
  metadata?: Readonly<Record<string, unknown>>
  className?: string
}

/**
 * Reasons that are absent here, and a route without any reason, are reported with NO_COMPONENT
 * instead.
 */
const REASONS: { readonly [Reason in RouteReason]?: string } = {
  inactive: 'a component row exists but is held is_active=false.',
  'broken-instance': "the settled value did not match the kind's schema, so its component could not claim it.",
}
const NO_COMPONENT = 'no component is bound, so the reader sees a key/value dump.'

function useReport(kind: string, reason: RouteReason | undefined, isArriving: boolean): void {
  useEffect(() => {
    // A value that is still arriving isn't reported yet. The effect runs again when isArriving
    // turns false, so the report comes then, with the reason known by that time.
    if (!kind || isArriving || reason === 'read-failed') return
    const why = ownValue(REASONS, reason) ?? NO_COMPONENT
    reportKindComponentIncident({
      kind,
      errorType: 'generic_floor_render',
      message: `"${kind}" rendered through the GENERIC structured viewer — ${why}`,
    })
  }, [kind, reason, isArriving])
}

const Arriving = () => (
  <p role="status" className="flex items-center gap-1.5 text-footnote text-label-secondary">
    <BracesGlyph className="size-3.5 motion-safe:animate-pulse" />
    Still arriving…
  </p>
)

const isEmptyRecord = (value: unknown) => isRecord(value) && Object.keys(value).length === 0

/** The value of a kind that no view of its own can draw. */
export function GenericStructuredBlock({ content, metadata, className }: GenericStructuredBlockProps) {
  const envelope = readIrEnvelope(metadata)
  const route = readIrRoute(metadata)
  const { kind = '', status } = envelope?.root ?? {}
  useReport(kind, route?.reason, status === 'streaming')
  // Undefined means there was no envelope, null that reading the value from it threw. Either way
  // the block goes on to draw from the content and metadata.
  const value = useMemo(() => (envelope ? nullIfThrown(() => valueFromEnvelope(envelope)) : undefined), [envelope])
  const problems = useMemo(() => envelopeProblems(envelope, route), [envelope, route])
  const ownsBar = useOwnsFixItBar()
  const isKindOfChat = useIsKindChatFor(kind)
  const isInChat = useInKindChat()
  const isUnified = useUnifiedBlocks()

  // Of a text that can't be read there is no value, and its reader would see nothing of it.
  const isUnread = status === 'error' && isEmptyRecord(value) && content.trim() !== ''
  // With status 'error', the value {} and the content '{"a":' the raw text is drawn. If even one
  // field was read, the generic view is drawn instead.
  const body = isUnread ? (
    <PlainCode code={content} className={className} />
  ) : (
    <ContentIrGenericView {...{ content, metadata, className }} streamingIndicator={<Arriving />} />
  )
  const framed = () => {
    // This comes before the general chat case: a kind that the chat is about gets its header row,
    // while others in a unified chat stay bare. The tabs remain for all the rest.
    if (isKindOfChat) return <KindChatHeaderRow kind={kind}>{body}</KindChatHeaderRow>
    if (isInChat && isUnified) return body
    // The bar waits for a complete value, and appears only where this block owns it.
    const showsBar = status === 'complete' && ownsBar
    return (
      <StructuredValueTabs
        value={isUnread ? undefined : value}
        raw={content}
        problems={problems}
        header={showsBar && <KindFixItBar kind={kind} value={value} />}
      >
        {body}
      </StructuredValueTabs>
    )
  }
  return <ContentIrHostBoundary>{framed()}</ContentIrHostBoundary>
}

export default GenericStructuredBlock
