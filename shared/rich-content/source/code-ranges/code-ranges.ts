import { BacktickRunIndex } from './backtick-runs'
import { type CodeRange, codeSpansIn, type SpanVeto } from './code-spans'
import { scanFences } from './fence-scan'

/** All code of the text: its fences, and the inline spans of each paragraph outside them. */
export function findCodeRanges(text: string, { vetoSpan }: { vetoSpan?: SpanVeto } = {}): CodeRange[] {
  const { fences, paragraphs } = scanFences(text)
  const spans = paragraphs.flatMap(({ start, end }) => codeSpansIn(text, start, end, vetoSpan))
  const ranges = fences.map(({ start, end }): CodeRange => ({ start, end, kind: 'fence' }))
  return [...ranges, ...spans].sort((one, other) => one.start - other.start)
}

export type RewriteCode = (range: CodeRange, raw: string) => string

export function mapCodeRanges(text: string, rewrite: RewriteCode): string {
  return replaceRanges(text, findCodeRanges(text), rewrite)
}

/** Takes the text as one stretch: it knows no fences, and a span may hold a blank line. */
export function mapInlineCodeSpans(text: string, rewrite: RewriteCode): string {
  return replaceRanges(text, codeSpansIn(text, 0, text.length), rewrite)
}

function replaceRanges(text: string, ranges: readonly CodeRange[], rewrite: RewriteCode): string {
  const parts: string[] = []
  let copied = 0
  for (const range of ranges) {
    if (range.start < copied) continue
    parts.push(text.slice(copied, range.start), rewrite(range, text.slice(range.start, range.end)))
    copied = range.end
  }
  return parts.join('') + text.slice(copied)
}

/** Where the inline code starts that the end of an arriving text leaves open; -1 when there is none. */
export function openInlineCodeStart(text: string): number {
  const lastLine = text.slice(text.lastIndexOf('\n') + 1)
  const isBlankLast = !/[^ \t]/.test(lastLine)
  if (text === '' || (isBlankLast && endsWithBlankLine(text, text.length - lastLine.length))) return -1
  // A line that holds only marks of quotes so far goes on with the paragraph above.
  if (lastLine !== '' && !/[^>\s]/.test(lastLine)) return openInlineCodeStart(`${text}a`)

  const { endsInFence, pendingParagraph } = scanFences(text)
  if (endsInFence || pendingParagraph === -1) return -1
  const runs = new BacktickRunIndex(text, pendingParagraph)
  for (let index = 0; index < runs.all.length; index++) {
    const { start, length } = runs.all[index] ?? { start: -1, length: 0 }
    const closer = runs.next(length, start + length)
    // A run at the very end may still grow, so it closes nothing yet.
    if (closer === -1 || closer + length === text.length) return start
    index = runs.index(closer)
  }
  return -1
}

/** Whether only spaces and tabs stand between the line feed before this offset and the one before that. */
function endsWithBlankLine(text: string, lineStart: number): boolean {
  let at = lineStart - 2
  while (text[at] === ' ' || text[at] === '\t') at--
  return lineStart > 0 && text[at] === '\n'
}
