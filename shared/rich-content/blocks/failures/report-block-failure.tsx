import { useKindStandInOptions } from '@quendal/rich-content/blocks/kind-stand-in/options'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { useEffect, useEffectEvent } from 'react'
import { type BlockFailureReason, reportBlockIncident } from '.'

interface ReportBlockFailureProps {
  blockType: string
  message: string
  /** What failed to draw. */
  source?: unknown
  reason?: BlockFailureReason
}

/** Draws nothing. A view that shows its own failure mounts it beside, so that the failure is known. */
export function ReportBlockFailure({ blockType, message, source, reason = 'render_throw' }: ReportBlockFailureProps) {
  const isUnified = useUnifiedBlocks()
  const { conversationId, messageId } = useKindStandInOptions()
  const report = useEffectEvent(() => {
    reportBlockIncident({ reason, blockType, kind: null, message, excerpt: source ?? '', conversationId, messageId })
  })
  useEffect(() => {
    if (isUnified) report()
  }, [isUnified])
  return null
}
