import { Button } from '@quendal/design-system/control-button'
import { useKindStandInOptions } from '@quendal/rich-content/blocks/kind-stand-in/options'
import { readableJson } from '@quendal/rich-content/json-text/readable-json'
import { useEffect, useRef } from 'react'
import { useBlockActions } from '../claims/block-actions'
import { BlockHeaderRowBase } from '../header/block-header-row'
import { useBlockTypeLabel } from '../header/type-label'
import { reportBlockIncident } from './block-incidents'
import type { BlockPlace } from './guarded-block'
import { type BlockFailureReason, blockFailureSentence } from './sentences'
import { useShownSource } from './shown-source'

export interface BlockFailureProps extends BlockPlace {
  reason: BlockFailureReason
  /** What went wrong, for those who look into it. People read the sentence of the reason. */
  detail?: string
  onRetry?(): void
}

function sourceTextOf(source: unknown): string {
  if (typeof source === 'string') return source
  return source === undefined || source === null ? '' : readableJson(source)
}

/** Stands in the place of a block that can't be shown, and offers what it was to be drawn from. */
export function BlockFailure(props: BlockFailureProps) {
  const { reason, blockType = '', kind = null, detail, onRetry } = props
  const label = useBlockTypeLabel(kind || blockType) || 'Block'
  const sentence = blockFailureSentence(reason, label)
  const source = sourceTextOf(props.source)
  const { actions } = useBlockActions()
  const shown = useShownSource(source)

  const around = useKindStandInOptions()
  const isReported = useRef(false)
  useEffect(() => {
    if (isReported.current) return
    isReported.current = true
    reportBlockIncident({
      reason,
      blockType,
      kind,
      message: detail || sentence,
      excerpt: source,
      conversationId: props.conversationId ?? around.conversationId,
      messageId: props.messageId ?? around.messageId,
      blockIndex: props.blockIndex,
    })
  })

  return (
    <div
      data-block-failure={reason}
      data-block-failure-type={kind || blockType}
      className="flex min-w-0 flex-col gap-1.5 rounded-lg border border-border px-3 py-2.5"
    >
      <BlockHeaderRowBase title={label} hostActions={actions} />
      <div role="status" className="text-callout text-label-secondary [overflow-wrap:anywhere]">
        {sentence}
      </div>
      {(source || onRetry) && (
        <div className="-mx-1 flex flex-wrap gap-x-4 gap-y-1">
          {shown.toggle}
          {onRetry && (
            <Button variant="link" onClick={onRetry}>
              Retry
            </Button>
          )}
        </div>
      )}
      {shown.text}
    </div>
  )
}

export default BlockFailure
