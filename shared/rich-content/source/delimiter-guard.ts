// A lone `$$` or `[` can swallow paragraphs of prose into one formula or one link. Such signs are escaped before a text is
// drawn.

import { splitsPair, wholeStart } from '@quendal/kit/whole-characters'
import { findCodeRanges } from './code-ranges'
import { judgeDisplayDelimiters, ZERO_WIDTH_SPACE } from './math-delimiters'

interface MarkdownDelimiterViolation {
  readonly reason: 'prose-span' | 'unpaired' | 'runaway-link'
  /** Where the sign stands: that of a link in the text whose math signs are escaped already. */
  readonly index: number
  /** How many characters it would have swallowed. */
  readonly spanLength: number
  readonly preview: string
}

export interface GuardedMarkdown {
  readonly text: string
  readonly violations: readonly MarkdownDelimiterViolation[]
}

const ESCAPED_DOLLARS = `${ZERO_WIDTH_SPACE}$${ZERO_WIDTH_SPACE}$`
const ESCAPED_BRACKET = `${ZERO_WIDTH_SPACE}&#91;`
const LONGEST_PREVIEW = 160
const UNPAIRED_PREVIEW = 120

function previewOf(excerpt: string): string {
  const text = excerpt.replace(/\s+/g, ' ').trim()
  if (text.length <= LONGEST_PREVIEW) return text
  return `${text.slice(0, splitsPair(text, LONGEST_PREVIEW) ? LONGEST_PREVIEW - 1 : LONGEST_PREVIEW)}…`
}

/** The text with other words at some places, each so many characters long. */
function withEscapes(text: string, places: readonly number[], length: number, escaped: string): string {
  const parts = places.map((at, index) => text.slice(index === 0 ? 0 : (places[index - 1] ?? 0) + length, at))
  const rest = places.length === 0 ? text : text.slice((places.at(-1) ?? 0) + length)
  return [...parts, rest].join(escaped)
}

function guardMath(text: string): GuardedMarkdown {
  if (!text.includes('$$')) return { text, violations: [] }
  const violations: MarkdownDelimiterViolation[] = []
  const escapes: number[] = []
  for (const { role, opener, closer } of judgeDisplayDelimiters(text)) {
    if (role === 'math') continue
    if (role === 'last') {
      const preview = previewOf(wholeStart(text.slice(opener), UNPAIRED_PREVIEW))
      violations.push({ reason: 'unpaired', index: opener, spanLength: 0, preview })
      break
    }
    escapes.push(opener, ...(role === 'dots' ? [closer] : []))
    const body = text.slice(opener + 2, closer)
    violations.push({ reason: 'prose-span', index: opener, spanLength: body.length, preview: previewOf(body) })
  }
  return { text: withEscapes(text, escapes, 2, ESCAPED_DOLLARS), violations }
}

/** A link's label, or an escaped character, which begins none. */
const LABEL = /\\.|\[([^[\]\\]*(?:\\.[^[\]\\]*)*)\]\(/gs
const LONGEST_LABEL = 200
const HOLDS_BLOCKS = /\n[ \t]*\n|(?:^|\n)[ \t]*[-*+][ \t]|#{2,6}[ \t]/

function guardLinks(text: string): GuardedMarkdown {
  if (!text.includes('[')) return { text, violations: [] }
  const ranges = findCodeRanges(text)
  const violations: MarkdownDelimiterViolation[] = []
  let range = 0
  for (const { index, 1: label } of text.matchAll(LABEL)) {
    if (label === undefined) continue
    while ((ranges[range]?.end ?? text.length) <= index) range++
    const isCode = (ranges[range]?.start ?? text.length) <= index
    if (isCode || (label.length <= LONGEST_LABEL && !HOLDS_BLOCKS.test(label))) continue
    violations.push({ reason: 'runaway-link', index, spanLength: label.length, preview: previewOf(label) })
  }
  const places = violations.map(({ index }) => index)
  return { text: withEscapes(text, places, 1, ESCAPED_BRACKET), violations }
}

/** The text with every sign escaped that would turn prose into a formula or a link. */
export function guardMarkdownDelimiters(text: string): GuardedMarkdown {
  const math = guardMath(text)
  const links = guardLinks(math.text)
  return { text: links.text, violations: [...math.violations, ...links.violations] }
}

interface DelimiterReport {
  readonly source: 'markdown-delimiters'
  readonly message: string
  readonly relation: string
  readonly details: string
  readonly conversationId?: string
  readonly callSite: 'guardMarkdownDelimiters'
  readonly raw: {
    readonly messageId?: string
    readonly violations: readonly MarkdownDelimiterViolation[]
  }
}

interface DelimiterReportContext {
  /** What draws the text. */
  readonly renderPath: string
  readonly capture?: (report: DelimiterReport) => void
  readonly conversationId?: string
  readonly messageId?: string
}

const MESSAGES: Readonly<Record<MarkdownDelimiterViolation['reason'], (spanLength: number) => string>> = {
  'prose-span': (length) =>
    `Malformed math delimiters: a stray "$$" would have turned ${length} chars of prose into a math span (KaTeX would render it as red error text). Escaped it.`,
  'runaway-link': (length) =>
    `Runaway markdown link: an unclosed "[" would have turned ${length} chars into one link label. Escaped it.`,
  unpaired: () => 'Malformed math delimiters: an unpaired "$$" reached the renderer.',
}

/** Tells one of the violations: one that was mended, if there is any. */
export function reportMarkdownDelimiterViolations(
  violations: readonly MarkdownDelimiterViolation[],
  { renderPath, capture, conversationId, messageId }: DelimiterReportContext,
): void {
  const told = violations.find(({ reason }) => reason !== 'unpaired') ?? violations[0]
  if (!told) return
  const message = MESSAGES[told.reason](told.spanLength)
  try {
    console.warn(`[markdown-delimiter-guard] ${message}`, { renderPath, violations })
    capture?.({
      source: 'markdown-delimiters',
      message,
      relation: `markdown:${renderPath}`,
      details: told.preview,
      ...(conversationId !== undefined && { conversationId }),
      callSite: 'guardMarkdownDelimiters',
      raw: { ...(messageId !== undefined && { messageId }), violations },
    })
  } catch {
    // A report that fails must not take the text along that it is about.
  }
}
