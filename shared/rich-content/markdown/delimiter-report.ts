import { type GuardedMarkdown, reportMarkdownDelimiterViolations } from '@quendal/rich-content/delimiter-guard'
import { captureRichContentError } from '@quendal/rich-content/diagnostics'
import { useEffect } from 'react'

interface DrawnText {
  readonly renderPath: string
  readonly isStreamActive?: boolean
  readonly messageId?: string | undefined
}

/** Reports what had to be escaped in a text, once it no longer grows. */
export function useDelimiterReport(violations: GuardedMarkdown['violations'], drawn: DrawnText): void {
  const { renderPath, isStreamActive = false, messageId } = drawn
  const signature = violations.map(({ reason, index }) => `${reason}@${index}`).join('|')
  // biome-ignore lint/correctness/useExhaustiveDependencies: the signature tells them apart.
  useEffect(() => {
    if (isStreamActive) return
    const capture = (report: object) => captureRichContentError({ ...report })
    reportMarkdownDelimiterViolations(violations, { renderPath, messageId, capture })
  }, [signature, isStreamActive, messageId])
}
