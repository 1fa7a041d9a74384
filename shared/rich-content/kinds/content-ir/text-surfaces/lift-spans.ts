import { mentionsKind } from '@quendal/rich-content/kind-json/key-forms'
import { decodeKindSpan, findKindJsonSpans, type KindJsonSpan } from '@quendal/rich-content/kind-json/kind-spans'
import { replaceRanges } from '../kind-text/ranges'
import { UNREADABLE_KIND_NOTE } from '../kind-text/unreadable-kinds'
import { hasUnreadableKind, spanLine } from './kind-line'
import { type MaybeText, withLastAnswers } from './last-answers'

/**
 * The text of an answer with its kinds ready to be drawn: those in plain JSON stay, for the scanner to find; all others
 * become a line each.
 */
export const liftKindJsonSpans = <Text extends MaybeText>(text: Text): Text | string =>
  text && mentionsKind(text) ? lift(text) : text

const lift = withLastAnswers((text) =>
  replaceRanges(
    text,
    findKindJsonSpans(text).flatMap((span) => {
      const line = lineInPlaceOf(span)
      return line === undefined ? [] : [{ start: span.start, end: span.end, text: line }]
    }),
  ),
)

function lineInPlaceOf(span: KindJsonSpan): string | undefined {
  if (span.family !== 'lifted' || span.markdown || span.status === 'broken') return spanLine(span)
  return span.status === 'complete' && hasUnreadableKind(decodeKindSpan(span)) ? UNREADABLE_KIND_NOTE : undefined
}
