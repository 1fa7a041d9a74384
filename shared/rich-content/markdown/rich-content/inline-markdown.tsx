// Loaded by itself, once a text needs it.

import { codeWrapJsonSpans } from '@quendal/content-ir/text-surfaces/code-wrap'
import { inlineKindLabels } from '@quendal/content-ir/text-surfaces/inline-labels'
import { isPlainTitleText } from '@quendal/rich-content/blocks/header/plain-title'
import { withImagePolicy } from '@quendal/rich-content/contexts/image-policy'
import { guardMarkdownDelimiters } from '@quendal/rich-content/delimiter-guard'
import { unescapeTablePipes } from '@quendal/rich-content/pipe-tables'
import { useMemo } from 'react'
import { useDelimiterReport } from '../delimiter-report'
import { MarkdownCore, preloadMarkdownCore } from '../markdown-core'
import { linkifyBareUrls, normalizeProseMarkdown } from '../prose-normaliser/normalize-prose-markdown'
import { InlineFace, PlainParagraph } from './inline-face'
import { INLINE_LEVEL_ELEMENTS, LINKLESS_ELEMENTS } from './inline-level-elements'
import type { RichContentInlineProps } from './rich-content-inline'

/**
 * Handed through so that whoever imports this chunk can wait for the markdown core too, before the
 * first draw.
 */
export { preloadMarkdownCore }

/**
 * The order matters: a cell's escaped pipes are undone before labels are made, and the delimiter
 * guard comes last, so that it judges the text that is really drawn. A cell only gets its bare
 * URLs linked, where other text goes through the whole prose normaliser.
 */
function prepare(source: string, isCell: boolean) {
  const labelled = codeWrapJsonSpans(inlineKindLabels(isCell ? unescapeTablePipes(source) : source))
  return guardMarkdownDelimiters(isCell ? linkifyBareUrls(labelled) : normalizeProseMarkdown(labelled))
}

export default function InlineMarkdown(props: RichContentInlineProps) {
  const { source, className, links, streaming, imagePolicy, gfmCell = false } = props
  // A render that changes only `className` gets the same `violations` array again, not a new one.
  const { text, violations } = useMemo(() => prepare(source, gfmCell), [source, gfmCell])
  useDelimiterReport(violations, { renderPath: 'RichContentInline' })

  // `RichContentInline` has tested the raw source, this tests the prepared text, which may have
  // become plain. A text with violations goes through `MarkdownCore` in either case.
  if (violations.length === 0 && isPlainTitleText(text)) {
    return (
      <InlineFace className={className}>
        <PlainParagraph text={text} />
      </InlineFace>
    )
  }
  return withImagePolicy(
    imagePolicy,
    <InlineFace className={className}>
      <MarkdownCore
        preset={gfmCell ? 'chat-cell' : 'chat'}
        components={links === 'text' ? LINKLESS_ELEMENTS : INLINE_LEVEL_ELEMENTS}
        streaming={streaming}
      >
        {text}
      </MarkdownCore>
    </InlineFace>,
  )
}
