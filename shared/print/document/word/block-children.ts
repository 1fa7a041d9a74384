import {
  Bookmark,
  BuilderElement,
  type FileChild,
  InternalHyperlink,
  type IParagraphOptions,
  PageBreak,
  Paragraph,
  type ParagraphChild,
  SimpleField,
  Tab,
  TableOfContents,
  TextRun,
} from 'docx'
import { CALLOUT_COLORS } from '../colors'
import { isRtlText } from '../pdf/bidi'
import type { CaptionRecord, DocumentBlock, FigureBlock, HeadingBlock, ListItem } from '../tree/document-tree'
import { announcesBlock } from '../tree/parts'
import { plainText } from '../tree/plain-text'
import { areBlocksFromRight } from '../tree/reading-side'
import type { DocxContext } from './docx-context'
import { inlineChildren, mathChild, textRuns } from './inline-children'
import { DEEPEST_LEVEL, numberingReference } from './list-numbering'
import {
  CODE_FONT,
  DOCX_COLORS,
  hex,
  LIST_INDENT,
  MARKER_INDENT,
  MARKER_WIDTH,
  PARAGRAPH_GAP,
  TWIPS_PER_POINT,
  twips,
} from './look'
import { pictureRun } from './picture-run'
import { tableChild } from './table-children'

type BlockOf<Type extends DocumentBlock['type']> = Extract<DocumentBlock, { type: Type }>

interface Bar {
  readonly color: string
  /** Where the quote's text begins, in twips. */
  readonly indent: number
}

/** Where the blocks stand. */
interface Place {
  /** In twips. */
  readonly indent: number
  /** Beside a quote. */
  readonly bar?: Bar
  /** Of a list that begins here. */
  readonly level: number
}

const TOP: Place = { indent: 0, level: 0 }
const MOST_CODE_LINES_TOGETHER = 45
const HIGHEST_PICTURE = 0.6
const BAR_SPACE = 8
/** Word takes no more space between a bar and its text. */
const WIDEST_BAR_SPACE = 31

/** Word measures from each paragraph's first letter, and the bar is to be one line. */
function barBorder({ color, indent }: Bar, textStart: number) {
  const space = Math.min(WIDEST_BAR_SPACE, BAR_SPACE + Math.round((textStart - indent) / TWIPS_PER_POINT))
  return { style: 'single', size: 18, color, space } as const
}

const paragraph = (options: IParagraphOptions, { indent, bar }: Place = TOP, hanging = 0): Paragraph =>
  new Paragraph({
    ...options,
    ...(indent > 0 && { indent: { left: indent, hanging } }),
    // The text of a quote that is read from the right begins there, and so does its bar.
    ...(bar && { border: { [options.bidirectional ? 'right' : 'left']: barBorder(bar, indent - hanging) } }),
  })

function heading({ level, id, number, plain, children }: HeadingBlock, context: DocxContext): Paragraph {
  const style = `Heading${Math.min(6, Math.max(1, level - context.minLevel + 1))}`
  const before = number ? textRuns(`${number}  `, { color: DOCX_COLORS.muted }) : []
  return new Paragraph({
    style,
    keepNext: true,
    keepLines: true,
    bidirectional: isRtlText(plain),
    children: [
      new Bookmark({ id: context.bookmarkOf(id), children: [...before, ...inlineChildren(children, context)] }),
    ],
  })
}

const isRtl = (block: BlockOf<'paragraph'>) => isRtlText(plainText(block.children))

function list({ ordered, start, items }: BlockOf<'list'>, place: Place, context: DocxContext): FileChild[] {
  const reference = numberingReference(ordered, start)
  const instance = context.nextList()
  // An item in another script stays below the others, with its number.
  const isFromRight = areBlocksFromRight(items.flatMap(({ children }) => children))
  const level = Math.min(place.level, DEEPEST_LEVEL)
  const item = ({ checked, children }: ListItem): FileChild[] => {
    const [first, ...others] = children
    const text = first?.type === 'paragraph' ? first : undefined
    const words = text ? inlineChildren(text.children, context) : []
    const look = { bidirectional: isFromRight || (text !== undefined && isRtl(text)), widowControl: true }
    const box = new TextRun({ text: checked ? '☒ ' : '☐ ', font: 'Segoe UI Symbol' })
    const indent = place.indent + LIST_INDENT * (level + 1) + MARKER_INDENT
    // At the page's edge the list's own definition says where its items stand.
    const itemPlace = { ...place, indent: place.indent > 0 ? indent : 0 }
    const line =
      checked === undefined
        ? paragraph(
            { ...look, numbering: { reference, level, instance }, children: words },
            itemPlace,
            itemPlace.indent > 0 ? MARKER_WIDTH : 0,
          )
        : paragraph({ ...look, children: [box, ...words] }, { ...place, indent: indent - MARKER_INDENT })
    return [
      line,
      ...(text ? others : children).flatMap((block) =>
        blockChild(block, block.type === 'list' ? { ...place, level: level + 1 } : { ...place, indent }, context),
      ),
    ]
  }
  return items.flatMap(item)
}

function code({ value }: BlockOf<'code'>, place: Place): Paragraph[] {
  const lines = value.replace(/\n$/, '').split('\n')
  const staysTogether = lines.length <= MOST_CODE_LINES_TOGETHER
  return lines.map((line, index) => {
    const text = line.replaceAll('\t', '    ') || ' '
    const isLast = index === lines.length - 1
    const run = new TextRun({ text, font: CODE_FONT })
    const together = { keepLines: true, keepNext: staysTogether && !isLast }
    // The lines of the code follow each other without a gap, and so would the text below them.
    const spacing = isLast && { spacing: { after: PARAGRAPH_GAP } }
    return paragraph({ style: 'SourceCode', ...together, ...spacing, children: [run] }, place)
  })
}

function caption({ kind, id, number, children }: CaptionRecord, context: DocxContext): Paragraph {
  const isFigure = kind === 'fig'
  const word = isFigure ? 'Figure' : 'Table'
  const label: ParagraphChild[] = [
    new TextRun({ text: `${word} `, bold: true }),
    new SimpleField(`SEQ ${word} \\* ARABIC`, String(number)),
  ]
  const key = `${kind}:${id}`
  return new Paragraph({
    style: 'Caption',
    alignment: isFigure ? 'center' : 'left',
    keepLines: true,
    keepNext: !isFigure,
    bidirectional: isRtlText(plainText(children)),
    children: [
      ...(id === undefined ? label : [new Bookmark({ id: context.bookmarkOf(key), children: label })]),
      ...(children.length > 0 ? [new TextRun(': '), ...inlineChildren(children, context)] : []),
    ],
  })
}

function figure({ url, alt, caption: words }: FigureBlock, context: DocxContext): Paragraph[] {
  const image = context.images.get(url)
  const box = { width: context.width, height: HIGHEST_PICTURE * context.pageHeight }
  const picture = image
    ? [pictureRun(image, box, alt)]
    : textRuns(`[Image unavailable: ${alt || url}]`, { italics: true, color: DOCX_COLORS.muted })
  return [
    new Paragraph({ alignment: 'center', keepLines: true, keepNext: words !== undefined, children: picture }),
    ...(words ? [caption(words, context)] : []),
  ]
}

/** A contents list that Word can make anew, filled with what is known now. */
function contents(context: DocxContext): FileChild[] {
  const { tree, width, headingPages, bookmarkOf } = context
  const { title, depth } = tree.settings.toc
  const entries = tree.toc.map(({ id, level, text }) => {
    const page = headingPages?.get(id)
    const number = page === undefined ? [] : [new TextRun({ children: [new Tab(), String(page)] })]
    return new Paragraph({
      style: `TOC${Math.min(6, level)}`,
      tabStops: [{ type: 'right', position: twips(width), leader: 'dot' }],
      children: [new InternalHyperlink({ anchor: bookmarkOf(id), children: [...textRuns(text), ...number] })],
    })
  })
  return [
    new Paragraph({ style: 'TOCHeading', keepNext: true, children: textRuns(title) }),
    new TableOfContents(title, {
      hyperlink: true,
      headingStyleRange: `1-${depth}`,
      beginDirty: false,
      // Without any child the library would make entries, and bookmarks, of its own.
      contentChildren: entries.length > 0 ? entries : [new Paragraph({})],
    }),
  ]
}

function notes(context: DocxContext): FileChild[] {
  return context.tree.notes.flatMap(({ n, children }) => {
    const [first, ...others] = children
    const text = first?.type === 'paragraph' ? first : undefined
    const number = new TextRun({ children: [`${n}.`, new Tab()], color: DOCX_COLORS.muted })
    return [
      new Paragraph({
        indent: { left: LIST_INDENT, hanging: LIST_INDENT },
        bidirectional: text !== undefined && isRtl(text),
        children: [
          new Bookmark({ id: context.bookmarkOf(`note-${n}`), children: [number] }),
          ...(text ? inlineChildren(text.children, context) : []),
        ],
      }),
      ...blockChildren(text ? others : children, context, { ...TOP, indent: LIST_INDENT }),
    ]
  })
}

const bibliography = (isRepeated: boolean, context: DocxContext): Paragraph[] =>
  context.tree.bibliography.map(({ id, children }) => {
    const mark = isRepeated ? [] : [new Bookmark({ id: context.bookmarkOf(`ref-${id}`), children: [] })]
    return new Paragraph({
      indent: { left: 720, hanging: 720 },
      spacing: { after: 120 },
      children: [...mark, ...inlineChildren(children, context)],
    })
  })

function blockChild(block: DocumentBlock, place: Place, context: DocxContext, next?: DocumentBlock): FileChild[] {
  switch (block.type) {
    case 'heading':
      return [heading(block, context)]
    case 'paragraph': {
      const children = inlineChildren(block.children, context)
      const keepNext = announcesBlock(block, next)
      return [paragraph({ bidirectional: isRtl(block), widowControl: true, keepNext, children }, place)]
    }
    case 'list':
      return list(block, place, context)
    case 'blockquote': {
      const indent = place.indent + LIST_INDENT
      const color = block.callout ? hex(CALLOUT_COLORS[block.callout]) : DOCX_COLORS.rule
      return blockChildren(block.children, context, { ...place, indent, bar: { color, indent } })
    }
    case 'code':
      return code(block, place)
    case 'table':
      return [
        ...(block.caption ? [caption(block.caption, context)] : []),
        tableChild(block, place.indent, context),
        new Paragraph({ spacing: { after: 60 } }),
      ]
    case 'figure':
      return figure(block, context)
    case 'rule':
      return [new Paragraph({ border: { bottom: { style: 'single', size: 6, color: DOCX_COLORS.rule, space: 1 } } })]
    case 'pageBreak':
      return [new Paragraph({ children: [new PageBreak()] })]
    case 'math': {
      const formula = mathChild(block.tex, true, context)
      const child =
        formula instanceof TextRun ? formula : new BuilderElement({ name: 'm:oMathPara', children: [formula] })
      return [new Paragraph({ alignment: 'center', keepLines: true, children: [child as ParagraphChild] })]
    }
    case 'toc':
      return contents(context)
    case 'notes':
      return notes(context)
    case 'bibliography':
      return bibliography(block.isRepeated, context)
  }
}

export const blockChildren = (
  blocks: readonly DocumentBlock[],
  context: DocxContext,
  place: Place = TOP,
): FileChild[] => blocks.flatMap((block, index) => blockChild(block, place, context, blocks[index + 1]))
