import { beginsFence, fenceLineRoles } from '@quendal/rich-content/code-ranges'
import { linesOf } from '@quendal/rich-content/code-ranges/lines'
import type { Processor } from 'unified'
import type { MarkdownNode } from './markdown-tree'

// The parser takes four times as long for twice as many marks, quotes in quotes or directives in directives, and also for
// a very long paragraph. No text that means something comes near these limits.
const LONGEST = 50_000
const MOST_MARKS = 4000
const DEEPEST = 100
const DEEPEST_DIRECTIVES = 20
/** Below one item. Lists that stand further out are read in parts. */
const MOST_CLOSED_LISTS = 600

const CONTAINER = /[ \t]*(?:>|(?:[-*+]|\d{1,9}[.)])(?=[ \t]|$))/y
/** A line that goes on with no paragraph above it. */
const BLOCK_START = /^[ \t]*(?:[#>:]|(?:[-*+]|\d{1,9}[.)])[ \t])/
/** The line below a table's header. Without it, lines with pipes are a paragraph. */
const DELIMITER_ROW = /^(?=[^|]*\|)(?=[^-]*-)[ \t>|:-]+$/
const DIRECTIVE = /^[ \t]*:{3,}[ \t]*([A-Za-z])?/
/** A blank between two marks of quotes can be read in one way alone. Else each mark would double the time of a miss. */
const ITEM = /^(?:(?: {0,4}>)+ ?)?([ \t]*)(?:[-*+]|\d{1,9}[.)])(?:[ \t]|$)/
/** A line that opens a block of HTML, which the parser only copies up to the next blank line. */
const HTML_BLOCK = /^ {0,3}<(?:table|svg|div)(?:\s+[A-Za-z_:][\w:.-]*=(?:"[^"]*"|'[^']*'))*\s*>[ \t]*$/i

/** A picture that stands in the text itself, such as a drawing in a file. The parser reads it at once, however long it is. */
const WRITTEN_PICTURE = /\]\(data:image\/[\w.+-]+;base64,[\w+/=]*(?=[\s)])/gi

interface Stretch {
  readonly start: number
  readonly end: number
}

function isNestedTooDeep(line: string): boolean {
  CONTAINER.lastIndex = 0
  for (let depth = 0; depth <= DEEPEST; depth++) if (!CONTAINER.test(line)) return false
  return true
}

function countMarks(text: string): number {
  let marks = 0
  for (let at = 0; at < text.length; at++) if ('[]*_~<'.includes(text[at] ?? '')) marks++
  return marks
}

const pictureLength = (line: string) =>
  (line.match(WRITTEN_PICTURE) ?? []).reduce((length, picture) => length + picture.length, 0)

function heavyStretches(text: string): Stretch[] {
  const { starts, ends } = linesOf(text)
  const heavy: Stretch[] = []
  let start = 0
  let marks = 0
  let pictures = 0
  let openDirectives = 0
  let closedLists = 0
  let indent = 0
  let isHtml = false
  let isTable = false
  for (const [index, lineStart] of starts.entries()) {
    const end = ends[index] ?? text.length
    const line = text.slice(lineStart, end)
    const isBlank = line.trim() === ''
    const beginsBlock = isBlank || BLOCK_START.test(line) || beginsFence(line.trimStart())
    const next = text.slice(starts[index + 1] ?? text.length, ends[index + 1])
    isTable = !isBlank && ((isTable && !beginsBlock) || DELIMITER_ROW.test(next))
    if (beginsBlock || isTable) {
      start = lineStart
      marks = 0
      pictures = 0
    }
    if (isBlank) {
      isHtml = false
      start = starts[index + 1] ?? text.length
      continue
    }
    const directive = DIRECTIVE.exec(line)
    // A directive's end also ends the HTML in it.
    isHtml = !directive && (isHtml || (start === lineStart && HTML_BLOCK.test(line)))
    if (isHtml) {
      start = starts[index + 1] ?? text.length
      continue
    }
    if (directive) openDirectives += directive[1] ? 1 : openDirectives > 0 ? -1 : 0
    marks += countMarks(line)
    pictures += pictureLength(line)
    if (start === lineStart && /^[^\s>]/.test(line)) closedLists = 0
    const item = ITEM.exec(line)
    if (item?.[1] !== undefined) {
      if (item[1].length < indent) closedLists++
      indent = item[1].length
    }
    const isHeavy =
      end - start - pictures > LONGEST ||
      marks > MOST_MARKS ||
      closedLists > MOST_CLOSED_LISTS ||
      isNestedTooDeep(line) ||
      (directive && openDirectives > DEEPEST_DIRECTIVES)
    if (!isHeavy) continue
    const last = heavy.at(-1)
    // Lines right below each other are one stretch, or each would be a block of its own.
    const goesOn = last !== undefined && start <= last.end + 1
    if (goesOn) heavy.pop()
    heavy.push({ start: goesOn ? last.start : start, end })
  }
  if (heavy.length === 0) return heavy
  const roles = fenceLineRoles(text)
  const isCode = new Set(starts.filter((_, index) => roles[index] !== 'prose'))
  return heavy.filter((stretch) => !isCode.has(stretch.start))
}

/** The parser gets a plain word in the place of each such paragraph, which then shows as it is written. */
export function heavyParagraphsSyntax(this: Processor): void {
  const parse = this.parser
  if (!parse) throw new Error('Heavy paragraphs are a step behind the parser.')
  this.parser = (text, file) => {
    const heavy = text.length > DEEPEST ? heavyStretches(text) : []
    if (heavy.length === 0) return parse(text, file)
    const parts = heavy.map(({ start, end }, index) => {
      return text.slice(heavy[index - 1]?.end ?? 0, start) + 'a'.repeat(end - start)
    })
    const tree = parse(parts.join('') + text.slice(heavy.at(-1)?.end), file) as MarkdownNode
    showAsWritten(tree, heavy, text)
    return tree
  }
}

function showAsWritten(node: MarkdownNode, heavy: readonly Stretch[], text: string): void {
  for (const child of node.children ?? []) {
    const start = child.position?.start.offset ?? 0
    const end = child.position?.end.offset ?? 0
    if (!heavy.some((stretch) => stretch.start < end && start < stretch.end)) continue
    if (child.type === 'text') Object.assign(child, { type: 'orvekAsWritten', value: text.slice(start, end) })
    else showAsWritten(child, heavy, text)
  }
}
