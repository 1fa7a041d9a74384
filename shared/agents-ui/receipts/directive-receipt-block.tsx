/*
 * Draws what became of one directive. A sent record is first turned into typed props, then the
 * directive's name decides: a comment reply gets a quiet line, others get a row with the outcome's
 * label or, where the props allow it, a card of the record. The row is also the card's fallback,
 * so the message still has a place when the card can't be drawn.
 */
import { Button } from '@quendal/design-system/control-button'
import { MessagesSquareGlyph } from '@quendal/icons/glyphs'
import {
  AgentBuildProgress,
  DirectiveRecordCard,
  useOpenCommentThread,
} from '@quendal/rich-content/blocks/app-bindings/receipts'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { type DirectiveReceiptProps, directiveReceiptPropsOf, showsRecordCard } from '../directives/receipt-props'
import { isFailure, outcomeLook } from './outcomes'
import { readThreadLink } from './thread-link'

/** The kind of what a receipt names when it reports that an agent is being built. */
export const FACTORY_BUILD_RESOURCE = 'agent_factory_build'

const ROW = 'flex w-full min-w-0 items-start gap-2 text-callout'

/** A reply that was posted is worth one quiet line: the reply itself stands in its thread. */
function CommentReplyReceiptRow({ directive, outcome, message, thread }: DirectiveReceiptProps) {
  // May be missing when the application offers no way to open a thread; the line then has no
  // button.
  const openThread = useOpenCommentThread()
  const link = readThreadLink(thread)
  const hasFailed = isFailure(outcome)
  // Only a failure takes its look from the outcome table. Any other outcome gets the same muted
  // mark, whatever it is.
  const { Glyph, tone } = hasFailed
    ? outcomeLook(outcome)
    : { Glyph: MessagesSquareGlyph, tone: 'text-muted-foreground' }
  return (
    <div className={ROW} data-directive={directive} data-outcome={outcome}>
      <Glyph className={`mt-0.5 size-3.5 shrink-0 ${tone}`} />
      <span title={message} className={`min-w-0 truncate ${hasFailed ? 'text-foreground' : 'text-muted-foreground'}`}>
        {message}
      </span>
      {link && !hasFailed && openThread && (
        <Button variant="link" placement="inline" onClick={() => openThread({ ...link })}>
          Open thread
        </Button>
      )}
    </div>
  )
}

function ReceiptRow({ directive, outcome, message, resourceKind, resourceIds }: DirectiveReceiptProps) {
  const { Glyph, tone, label } = outcomeLook(outcome)
  // Progress shows for the first id only, and not after a failure: "pending" with ids ["1"]
  // follows build "1", while "failed" gives undefined and draws the row alone.
  const buildId = resourceKind === FACTORY_BUILD_RESOURCE && !isFailure(outcome) ? resourceIds?.[0] : undefined
  return (
    <div
      className="flex w-full min-w-0 flex-col gap-1.5"
      data-directive={directive}
      data-outcome={outcome}
      data-resource-kind={resourceKind || undefined}
      data-resource-count={resourceIds?.length}
    >
      <div className={ROW}>
        <Glyph className={`mt-0.5 size-3.5 shrink-0 ${tone}`} />
        <span className="wrap-anywhere min-w-0 flex-1 text-foreground">{message}</span>
        <span className={`shrink-0 ${tone}`}>{label}</span>
      </div>
      {buildId && <AgentBuildProgress buildId={buildId} />}
    </div>
  )
}

export function DirectiveReceiptBlock(receipt: DirectiveReceiptProps) {
  const isUnified = useUnifiedBlocks()
  // The ending is compared, so the version in front doesn't matter:
  // "directive_v1_action_comment_reply" matches. The hook above has to run before this return,
  // since hooks must run in the same order on each render.
  if (receipt.directive.endsWith('_action_comment_reply')) return <CommentReplyReceiptRow {...receipt} />
  const row = <ReceiptRow {...receipt} />
  return showsRecordCard(receipt, isUnified) ? <DirectiveRecordCard {...receipt} fallback={row} /> : row
}

/** The same for a receipt as the agent service sends it. */
export default function SentReceipt(receipt: Readonly<Record<string, unknown>>) {
  return <DirectiveReceiptBlock {...directiveReceiptPropsOf(receipt)} />
}
