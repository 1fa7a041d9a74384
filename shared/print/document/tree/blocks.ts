/*
 * Turns Markdown nodes into the document's own blocks. convertBlocks walks the siblings, so that a
 * table can take the caption paragraph beside it, and hands other nodes to convertBlock, which
 * comes back to convertBlocks for list items and quotes. The shared state gathers headings, ids
 * and captions on the way. Figures and tables are numbered as they are met, so the nodes must be
 * converted once and in the order of the text.
 */
import type { Heading, Html, ListItem, Paragraph, RootContent, Table } from 'mdast'
import { takeAttributes } from './attribute-block'
import { figureOf, isTableCaption, tableCaption } from './captions'
import type { CaptionRecord, DocumentBlock, DocumentInline, HeadingBlock, TableBlock } from './document-tree'
import { headingSlug } from './element-ids'
import { htmlWords, isLineBreak, losesMarkup, withoutComments } from './html-words'
import { convertInlines, HTML_STRIPPED, withWrittenMath } from './inlines'
import type { Draft, ParseState } from './parse-state'
import { plainText } from './plain-text'

function convertHeading(node: Heading, state: ParseState): HeadingBlock {
  // The attributes come off first, so that neither the plain words nor an id made from them holds
  // the braces.
  const { children, id, isUnnumbered } = takeAttributes(convertInlines(node.children, state))
  const plain = plainText(children).trim()
  const heading: Draft<HeadingBlock> = {
    type: 'heading',
    level: node.depth,
    id: state.ids.unique(id ?? headingSlug(plain)),
    plain,
    children,
    numbered: !isUnnumbered,
  }
  // The state keeps this very object, so a number given to it later shows in the tree too.
  state.headings.set(heading.id, heading)
  return heading
}

/** The inlines between the line breaks. */
function linesOf(inlines: readonly DocumentInline[]): DocumentInline[][] {
  // Starts with one empty line, so a paragraph without inlines still gives a line.
  const lines: DocumentInline[][] = [[]]
  for (const inline of inlines) {
    if (inline.type === 'break') lines.push([])
    else lines.at(-1)?.push(inline)
  }
  return lines
}

/** The only formula in a line, when it is one that is set by itself. */
function formulaAlone(line: readonly DocumentInline[]): string | undefined {
  // Blank text around the formula doesn't count as company.
  const [only, ...others] = line.filter((inline) => inline.type !== 'text' || inline.value.trim() !== '')
  return only?.type === 'math' && only.display && others.length === 0 ? only.tex : undefined
}

/** A paragraph, or several where formulas stand in lines of their own between its words. */
function convertParagraph(node: Paragraph, state: ParseState): DocumentBlock[] {
  // Has to come before the words are converted, and only once: figureOf also numbers the figure it
  // finds.
  const figure = figureOf(node, state)
  if (figure) return [figure]
  const blocks: DocumentBlock[] = []
  // The children of the paragraph pushed last, so adding to them lengthens that block. A formula
  // clears it: words, a formula line and more words give a paragraph, a formula and a second
  // paragraph.
  let words: DocumentInline[] | undefined
  for (const line of linesOf(convertInlines(node.children, state))) {
    const tex = formulaAlone(line)
    if (tex !== undefined) {
      blocks.push({ type: 'math', tex })
      words = undefined
    } else if (words) words.push({ type: 'break' }, ...line)
    else if (line.length > 0 || blocks.length === 0) {
      // An empty line after a formula opens nothing, but an empty first line does, so that an
      // empty paragraph keeps a block.
      words = line
      blocks.push({ type: 'paragraph', children: words })
    }
  }
  return blocks
}

function convertTable({ align, children }: Table, caption: CaptionRecord | undefined, state: ParseState): TableBlock {
  const [header = [], ...rows] = children.map((row) => row.children.map((cell) => convertInlines(cell.children, state)))
  // Under a header of three cells, a row of two gets an empty third, and a row of four loses its
  // last.
  return {
    type: 'table',
    align: header.map((_, column) => align?.[column] ?? null),
    header,
    // Rows may be written shorter or longer than the header. A page draws as many cells as the header has.
    rows: rows.map((row) => header.map((_, column) => row[column] ?? [])),
    ...(caption && { caption }),
  }
}

function convertHtml({ value }: Html, state: ParseState): DocumentBlock[] {
  const html = withoutComments(value)
  // Leaves before the check for lost markup, so these cases give no notice.
  if (html === '' || isLineBreak(html)) return []
  if (losesMarkup(html)) state.notifyOnce(HTML_STRIPPED)
  const words = withWrittenMath(htmlWords(html), state)
  return words === '' ? [] : [{ type: 'paragraph', children: [{ type: 'text', value: words }] }]
}

/** "- 1. May: the fair" begins with a date. As a list in the item, it would stand below an empty bullet. */
function withWrittenDate(children: ListItem['children']): ListItem['children'] {
  const [list, ...others] = children
  // Two or more numbered items are taken for a real list and stay one.
  if (list?.type !== 'list' || !list.ordered || list.children.length > 1) return children
  const [words, ...below] = list.children[0]?.children ?? []
  if (words?.type !== 'paragraph') return children
  // The parser took the number out of the words, so it is written back: start 1 and `May: the
  // fair` become `1. May: the fair`.
  const date: Paragraph = { ...words, children: [{ type: 'text', value: `${list.start}. ` }, ...words.children] }
  return [date, ...below, ...others]
}

function convertBlock(node: RootContent, state: ParseState): readonly DocumentBlock[] {
  switch (node.type) {
    case 'heading':
      return [convertHeading(node, state)]
    case 'paragraph':
      return convertParagraph(node, state)
    case 'list': {
      const items = node.children.map(({ checked, children }) => ({
        ...(typeof checked === 'boolean' && { checked }),
        children: convertBlocks(withWrittenDate(children), state),
      }))
      return [{ type: 'list', ordered: node.ordered ?? false, start: node.start ?? 1, items }]
    }
    case 'blockquote': {
      const callout = node.data?.callout
      return [{ type: 'blockquote', ...(callout && { callout }), children: convertBlocks(node.children, state) }]
    }
    case 'code':
      return [{ type: 'code', lang: node.lang ?? '', value: withWrittenMath(node.value, state) }]
    case 'thematicBreak':
      return [{ type: 'rule' }]
    case 'html':
      return convertHtml(node, state)
    // Tables end here too, because convertBlocks handles them before it calls this.
    default:
      return []
  }
}

export function convertBlocks(nodes: readonly RootContent[], state: ParseState): DocumentBlock[] {
  const blocks: DocumentBlock[] = []
  for (let index = 0; index < nodes.length; index++) {
    const node = nodes[index]
    const next = nodes[index + 1]
    if (!node) continue
    // A caption above wins. With one above and one below, the lower goes to the next table or
    // stays a paragraph.
    if (isTableCaption(node) && next?.type === 'table') {
      blocks.push(convertTable(next, tableCaption(node, state), state))
      index++
    } else if (node.type === 'table') {
      const caption = isTableCaption(next) ? tableCaption(next, state) : undefined
      blocks.push(convertTable(node, caption, state))
      if (caption) index++
    } else blocks.push(...convertBlock(node, state))
  }
  return blocks
}
