import { isFenceOpenerLine } from './code-ranges'
import { type HtmlState, htmlStateAfter, isHtmlBlockStart, NO_HTML } from './html-blocks'
import { indentWidth } from './indents'
import { isThematicBreak } from './thematic-break'

/**
 * What the lines above say about a line. One context belongs to one list of lines that doesn't change: it remembers its
 * answers, so that asking about every line costs no more than reading them all.
 */
export interface LineContext {
  /** The content indent of the list item that holds a line of this indent below the given one; 0 when none does. */
  containerAbove(lines: readonly string[], from: number, indent: number): number
  /** What is open at the start of the line. */
  htmlStateAt(lines: readonly string[], index: number): HtmlState
  /** Where the paragraph starts that reaches down to the given line; -1 when there is none. */
  paragraphStartAbove(lines: readonly string[], from: number): number
}

const LIST_ITEM = /^([ \t]*)([-+*]|\d{1,9}[.)])([ \t]+|$)/
const HEADING = /^#{1,6}(?:\s|$)/
const QUOTE = /^ {0,3}>/

export const isBlankLine = (line = ''): boolean => !/\S/.test(line)

/** Where the content of the list item begins that the line opens; nothing when it opens none. */
export function itemContentIndent(line: string): number | undefined {
  const [, before, marker, after] = LIST_ITEM.exec(line) ?? []
  if (before === undefined || marker === undefined) return undefined
  const end = indentWidth(before) + marker.length
  const spacing = after ? indentWidth(' '.repeat(end % 4) + after) - (end % 4) : 1
  return end + (spacing <= 4 ? spacing : 1)
}

function isHeadingOrBreak(line: string): boolean {
  const text = line.trim()
  return HEADING.test(text) || isThematicBreak(text) || isFenceOpenerLine(text) || isHtmlBlockStart(text)
}

/** A list item that may still hold the lines below, with those around it. */
interface OpenItem {
  readonly indent: number
  readonly outer?: OpenItem
}

const NO_ITEM: OpenItem = { indent: 0 }

export function createLineContext(): LineContext {
  const items: OpenItem[] = []
  const states: HtmlState[] = []
  const paragraphs: number[] = []
  return {
    containerAbove(lines, from, indent) {
      let item: OpenItem | undefined = settle(
        items,
        from,
        (index, above) => {
          const line = lines[index] ?? ''
          const own = itemContentIndent(line)
          if (own === undefined) return isBlankLine(line) || indentWidth(line) > 0 ? above : NO_ITEM
          if (!above) return undefined
          let outer: OpenItem | undefined = above
          while (outer && outer.indent >= own) outer = outer.outer
          return { indent: own, outer: outer ?? NO_ITEM }
        },
        NO_ITEM,
      )
      while (item && item.indent > indent) item = item.outer
      return item?.indent ?? 0
    },
    htmlStateAt: (lines, index) =>
      settle(
        states,
        index,
        (line, above) => {
          const lineAbove = lines[line - 1] ?? ''
          return isBlankLine(lineAbove) ? NO_HTML : above && htmlStateAfter(above, lineAbove)
        },
        NO_HTML,
      ),
    paragraphStartAbove: (lines, from) =>
      settle(
        paragraphs,
        from,
        (index, above) => {
          const line = lines[index] ?? ''
          if (isBlankLine(line) || isHeadingOrBreak(line)) return -1
          const marker = LIST_ITEM.exec(line)?.[0]
          const text = line.slice(marker?.length ?? line.length)
          if (marker !== undefined && (isBlankLine(text) || isHeadingOrBreak(text))) return -1
          if (marker !== undefined || QUOTE.test(line)) return index
          return above === -1 ? index : above
        },
        -1,
      ),
  }
}

/**
 * The line's answer. Walks up to the first line whose answer is known or doesn't depend on the one above it (`answer`
 * then gives one without that), and remembers all answers on the way down.
 */
function settle<Answer>(
  known: (Answer | undefined)[],
  index: number,
  answer: (index: number, above?: Answer) => Answer | undefined,
  top: Answer,
): Answer {
  let line = index
  while (line >= 0 && known[line] === undefined) {
    known[line] = answer(line)
    if (known[line] !== undefined) break
    line--
  }
  for (line++; line <= index; line++) known[line] = answer(line, known[line - 1] ?? top)
  return known[index] ?? top
}
