import type { Heading, Html, Paragraph, RootContent, Table } from 'mdast'
import { takeAttributes } from './attribute-block'
import { figureOf, isTableCaption, tableCaption } from './captions'
import type { CaptionRecord, DocumentBlock, HeadingBlock, TableBlock } from './document-tree'
import { headingSlug } from './element-ids'
import { htmlWords, isLineBreak, losesMarkup, withoutComments } from './html-words'
import { convertInlines, HTML_STRIPPED, withWrittenMath } from './inlines'
import type { Draft, ParseState } from './parse-state'
import { plainText } from './plain-text'

function convertHeading(node: Heading, state: ParseState): HeadingBlock {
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
  state.headings.set(heading.id, heading)
  return heading
}

function convertParagraph(node: Paragraph, state: ParseState): DocumentBlock {
  const figure = figureOf(node, state)
  if (figure) return figure
  const children = convertInlines(node.children, state)
  const filled = children.filter((child) => child.type !== 'text' || child.value.trim() !== '')
  const [only] = filled
  if (filled.length === 1 && only?.type === 'math' && only.display) return { type: 'math', tex: only.tex }
  return { type: 'paragraph', children }
}

function convertTable({ align, children }: Table, caption: CaptionRecord | undefined, state: ParseState): TableBlock {
  const [header = [], ...rows] = children.map((row) => row.children.map((cell) => convertInlines(cell.children, state)))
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
  if (html === '' || isLineBreak(html)) return []
  if (losesMarkup(html)) state.notifyOnce(HTML_STRIPPED)
  const words = withWrittenMath(htmlWords(html), state)
  return words === '' ? [] : [{ type: 'paragraph', children: [{ type: 'text', value: words }] }]
}

function convertBlock(node: RootContent, state: ParseState): readonly DocumentBlock[] {
  switch (node.type) {
    case 'heading':
      return [convertHeading(node, state)]
    case 'paragraph':
      return [convertParagraph(node, state)]
    case 'list': {
      const items = node.children.map(({ checked, children }) => ({
        ...(typeof checked === 'boolean' && { checked }),
        children: convertBlocks(children, state),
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
