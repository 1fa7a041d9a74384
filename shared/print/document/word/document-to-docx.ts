import {
  Document,
  type FileChild,
  Footer,
  Header,
  type ISectionOptions,
  Packer,
  PageBreak,
  PageNumber,
  Paragraph,
  type ParagraphChild,
  Tab,
  TextRun,
} from 'docx'
import type { ImageMap } from '../export/images/resolve-images'
import { isRtlText } from '../pdf/bidi'
import { COLUMN_GAP } from '../pdf/look'
import { columnWidth, coverTitleSize, LOGO_BOX, pageOf } from '../pdf/page-measures'
import type { DocumentSettings, HeaderFooterSpec } from '../settings/document-settings'
import { templateParts } from '../settings/header-footer'
import type { DocumentSection, DocumentTree } from '../tree/document-tree'
import { allBlocks, filledSections } from '../tree/parts'
import { blockChildren } from './block-children'
import { bookmarkNames } from './bookmark-names'
import type { DocxContext } from './docx-context'
import { textRuns } from './inline-children'
import { listNumbering } from './list-numbering'
import { DOCX_COLORS, halfPoints, PARAGRAPH_GAP, paragraphStyles, twips } from './look'
import { patchDocx } from './patch-docx'
import { pictureRun } from './picture-run'

export interface DocxOptions {
  readonly images: ImageMap
  readonly headingPages?: ReadonlyMap<string, number> | undefined
}

const RUNNING_LOOK = { size: halfPoints(9), color: DOCX_COLORS.muted }

/** A header or footer: its three texts at the left, in the middle and at the right. */
function runningLine(spec: HeaderFooterSpec, settings: DocumentSettings, width: number): Paragraph {
  const part = (template = ''): ParagraphChild[] =>
    templateParts(template, settings).map((piece) => {
      if ('text' in piece) return new TextRun({ ...RUNNING_LOOK, text: piece.text })
      const number = piece.field === 'page' ? PageNumber.CURRENT : PageNumber.TOTAL_PAGES
      return new TextRun({ ...RUNNING_LOOK, children: [number] })
    })
  const tab = () => new TextRun({ ...RUNNING_LOOK, children: [new Tab()] })
  return new Paragraph({
    tabStops: [
      { type: 'center', position: twips(width / 2) },
      { type: 'right', position: twips(width) },
    ],
    children: [...part(spec.left), tab(), ...part(spec.center), tab(), ...part(spec.right)],
  })
}

function cover({ tree, images, pageHeight }: DocxContext, isFollowed: boolean): Paragraph[] {
  const { title = '', subtitle, author, date, logo } = tree.settings
  const image = logo === undefined ? undefined : images.get(logo)
  const line = (text: string | undefined, before = 0) =>
    text
      ? [
          new Paragraph({
            spacing: { before },
            bidirectional: isRtlText(text),
            children: textRuns(text, { size: halfPoints(12), color: DOCX_COLORS.cover }),
          }),
        ]
      : []
  return [
    new Paragraph({ spacing: { before: twips(0.28 * pageHeight) } }),
    ...(image ? [new Paragraph({ spacing: { after: 480 }, children: [pictureRun(image, LOGO_BOX, '')] })] : []),
    new Paragraph({
      style: 'Title',
      bidirectional: isRtlText(title),
      children: textRuns(title, { size: halfPoints(coverTitleSize(title)) }),
    }),
    ...(subtitle
      ? [new Paragraph({ style: 'Subtitle', bidirectional: isRtlText(subtitle), children: textRuns(subtitle) })]
      : []),
    ...line(author, 720),
    ...line(date),
    // The next section begins a page by itself.
    ...(isFollowed ? [new Paragraph({ children: [new PageBreak()] })] : []),
  ]
}

function sectionOptions(
  { orientation, columns }: DocumentSection,
  isFirst: boolean,
  children: readonly FileChild[],
  tree: DocumentTree,
): ISectionOptions {
  const { settings } = tree
  const { page, header, footer, differentFirstPage } = settings
  const { top, right, bottom, left } = page.margins
  const { textWidth } = pageOf(tree, orientation)
  const hasOwnFirstPage = isFirst && differentFirstPage
  const blank = () => [new Paragraph({})]
  const edge = (margin: number) => twips(Math.max(18, margin / 2 - 6))
  return {
    properties: {
      type: 'nextPage',
      titlePage: hasOwnFirstPage,
      page: {
        size: { width: twips(page.width), height: twips(page.height), orientation },
        margin: {
          top: twips(top),
          right: twips(right),
          bottom: twips(bottom),
          left: twips(left),
          header: edge(top),
          footer: edge(bottom),
        },
      },
      ...(columns > 1 && { column: { count: columns, space: twips(COLUMN_GAP), equalWidth: true } }),
    },
    headers: {
      ...(header && { default: new Header({ children: [runningLine(header, settings, textWidth)] }) }),
      ...(hasOwnFirstPage && { first: new Header({ children: blank() }) }),
    },
    footers: {
      ...(footer && { default: new Footer({ children: [runningLine(footer, settings, textWidth)] }) }),
      ...(hasOwnFirstPage && { first: new Footer({ children: blank() }) }),
    },
    children: children.length > 0 ? children : blank(),
  }
}

function sectionsOf(tree: DocumentTree, { images, headingPages }: DocxOptions): ISectionOptions[] {
  const [first] = tree.sections
  const filled = filledSections(tree)
  const hasCover = tree.settings.cover
  const sections = first && (filled.length === 0 || (hasCover && !filled.includes(first))) ? [first, ...filled] : filled
  const bookmarkOf = bookmarkNames()
  let lists = 0
  const levels = allBlocks(tree).map((block) => (block.type === 'heading' ? block.level : 7))
  return sections.map((section, index) => {
    const { textWidth, textHeight } = pageOf(tree, section.orientation)
    const context: DocxContext = {
      tree,
      images,
      bookmarkOf,
      nextList: () => ++lists,
      width: columnWidth(textWidth, section.columns),
      pageHeight: textHeight,
      minLevel: Math.min(7, ...levels),
      headingPages,
    }
    const isFirst = index === 0
    const before = isFirst && hasCover ? cover(context, section.blocks.length > 0) : []
    return sectionOptions(section, isFirst, [...before, ...blockChildren(section.blocks, context)], tree)
  })
}

export async function documentToDocx(tree: DocumentTree, options: DocxOptions): Promise<Uint8Array> {
  const { author, title, subtitle, hyphenate, fontSize, lang } = tree.settings
  const hasContents = allBlocks(tree).some(({ type }) => type === 'toc')
  const file = new Document({
    creator: author ?? 'Quendal',
    title: title ?? 'Document',
    ...(subtitle && { description: subtitle }),
    // Word asks before it updates fields, which only a contents list is worth.
    ...(hasContents && { features: { updateFields: true } }),
    hyphenation: { autoHyphenation: hyphenate, doNotHyphenateCaps: true },
    numbering: { config: listNumbering(tree) },
    styles: {
      default: {
        document: {
          run: {
            font: { ascii: 'Cambria', hAnsi: 'Cambria', cs: 'Arial', eastAsia: 'Yu Gothic' },
            size: halfPoints(fontSize),
            sizeComplexScript: halfPoints(fontSize),
            color: DOCX_COLORS.text,
            language: { value: lang },
          },
          paragraph: { spacing: { after: PARAGRAPH_GAP, line: 300, lineRule: 'auto' } },
        },
      },
      paragraphStyles: paragraphStyles(fontSize),
    },
    sections: sectionsOf(tree, options),
  })
  return patchDocx(new Uint8Array(await Packer.toArrayBuffer(file)))
}
