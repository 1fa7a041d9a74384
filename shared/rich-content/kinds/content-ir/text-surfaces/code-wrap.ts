/*
 * Puts kinds written in foreign notations between backticks, so that Markdown shows them
 * untouched. Each span found is judged by its own text and by the paragraph around it, then all
 * replacements are made at once. The paragraph finder only moves forward, so spans have to reach
 * it in rising order.
 */
import { unusedTicks } from '@quendal/rich-content/code-ranges'
import { mentionsKind } from '@quendal/rich-content/kind-json/key-forms'
import { findKindJsonSpans, type KindJsonSpan } from '@quendal/rich-content/kind-json/kind-spans'
import { type Replacement, replaceRanges } from '../kind-text/ranges'
import { type MaybeText, withLastAnswers } from './last-answers'

/** The text with kinds in foreign notations as inline code. Markdown would read their signs as its own. */
export const codeWrapJsonSpans = <Text extends MaybeText>(text: Text): Text | string =>
  text && mentionsKind(text) ? wrap(text) : text

const wrap = withLastAnswers((text) => {
  const spans = findKindJsonSpans(text, { families: 'all' }).filter(
    ({ family }) => family !== 'lifted' && family !== 'markdown',
  )
  if (spans.length === 0) return text
  const paragraphAt = paragraphFinder(text)
  return replaceRanges(
    text,
    spans.flatMap((span) => wrapped(text, span, paragraphAt(span.start)) ?? []),
  )
})

const BLANK_LINE = /\n[ \t]*\n/
const HTML_LINE = /(?:^|\n) {0,3}<\/?[A-Za-z][A-Za-z\d-]*(?=[\s/>]|$)/
const TABLE_LINE = /(?:^|\n)[ \t]*\|/

interface Paragraph {
  readonly hasHtml: boolean
  readonly hasTable: boolean
  readonly ticks: string
}

function wrapped(text: string, { start, end }: KindJsonSpan, paragraph: Paragraph): Replacement | undefined {
  const raw = text.slice(start, end)
  const isCodeAlready = raw.includes('`') || text[start - 1] === '`' || text[end] === '`'
  // In a Markdown table a pipe ends the cell even inside inline code, so backticks couldn't hold
  // such a value together.
  const isCutByTable = paragraph.hasTable && raw.includes('|')
  // Inline code can't reach across a blank line, and inside an HTML block backticks would show as
  // plain signs.
  if (isCodeAlready || isCutByTable || paragraph.hasHtml || BLANK_LINE.test(raw)) return undefined
  return { start, end, text: paragraph.ticks + raw + paragraph.ticks }
}

/** Tells of rising places what matters about the paragraphs that they stand in. */
function paragraphFinder(text: string): (at: number) => Paragraph {
  const blankLines = new RegExp(BLANK_LINE, 'g')
  let start = 0
  let end = 0
  let paragraph: Paragraph | undefined
  return (at) => {
    while (!paragraph || end <= at) {
      // The line feed that ends a blank line also begins the next one.
      start = end === 0 ? 0 : blankLines.lastIndex
      const found = blankLines.exec(text)
      // One past the text's length makes the last paragraph cover every remaining place, which
      // ends the loop.
      end = found ? found.index + 1 : text.length + 1
      if (found) blankLines.lastIndex--
      if (end <= at) continue
      const body = text.slice(start, end)
      // The ticks are chosen for the whole paragraph, since a run of equal length elsewhere in it
      // could pair with them.
      paragraph = { hasHtml: HTML_LINE.test(body), hasTable: TABLE_LINE.test(body), ticks: unusedTicks(body) }
    }
    return paragraph
  }
}
