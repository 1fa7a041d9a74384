/*
 * Draws a structured answer without a kind as labeled fields inside tabs, and reports it once for
 * each place. The content is parsed twice, for the report and the tabs on one side and for the
 * fields on the other.
 */
import {
  AGENT_RESULT_KIND,
  KINDLESS_STRUCTURED_RENDER,
  parseKindlessAnswer,
} from '@quendal/content-ir/kindless-answers'
import { cn } from '@quendal/design-system/cn'
import { globalSlot } from '@quendal/kit/global-slot'
import { StructuredValueView } from '@quendal/rich-content/blocks/app-bindings/values'
import { useKindStandInOptions } from '@quendal/rich-content/blocks/kind-stand-in/options'
import { reportKindComponentIncident } from '@quendal/rich-content/diagnostics'
import { useHostCapability } from '@quendal/rich-content/host'
import { parseWithLongNumbersAsTexts, readJsonText } from '@quendal/rich-content/json-text/format'
import { useEffect, useMemo } from 'react'
import { StructuredValueTabs } from './structured-value-tabs'

export interface KindlessStructuredBlockProps {
  content: string
  conversationId?: string
  messageId?: string
  className?: string
}

/**
 * The set lives in a global slot rather than in the component, so what was reported is remembered
 * after a block unmounts.
 */
const reported = () => globalSlot('quendal.rich-content.kindless-answers', () => new Set<string>())

/** An answer with structure that doesn't say what it is. Its fields are shown with their names. */
export function KindlessStructuredBlock(props: KindlessStructuredBlockProps) {
  const { content, className = 'my-3' } = props
  const answer = useMemo(() => parseKindlessAnswer(content), [content])
  // Long numbers become texts here because a JavaScript number can't hold them: 9007199254740993
  // would be shown as 9007199254740992. Content that is no kindless answer skips this second
  // reading.
  const shown = useMemo(() => answer && parseWithLongNumbersAsTexts(readJsonText(content)), [answer, content])
  const around = useKindStandInOptions()
  const host = useHostCapability('renderHost') || 'unknown'
  const conversation = props.conversationId ?? around.conversationId ?? 'unknown'
  const place = `conversation ${conversation} message ${props.messageId ?? around.messageId ?? 'unknown'}`
  useEffect(() => {
    const key = `${host}|${place}`
    // The key holds the host, conversation and message but not the content. As a text grows,
    // answer changes and the effect runs again, yet just the first run reports.
    if (!answer || reported().has(key)) return
    reported().add(key)
    reportKindComponentIncident({
      kind: AGENT_RESULT_KIND,
      errorType: KINDLESS_STRUCTURED_RENDER,
      message: `A structured answer named no shape (no __kind), so it drew as generic labeled fields. surface: ${host}; source: ${place}. Name a shape for this agent or mandate output.`,
      data: answer,
    })
  }, [answer, host, place])

  // This return has to stay below the hooks, which must run in the same order on every render.
  if (!answer) return null
  return (
    <div data-kindless-structured="" className={cn(className)}>
      <StructuredValueTabs value={answer} raw={content}>
        <StructuredValueView value={shown} />
      </StructuredValueTabs>
    </div>
  )
}

export default KindlessStructuredBlock
