// A document as the PDF writer takes it.
import type { ImageMap } from '../export/images/resolve-images'
import { BODY_FONT } from '../fonts/pdf-writer'
import type { PreparedFonts } from '../fonts/prepare-fonts'
import type { HeaderFooterSpec } from '../settings/document-settings'
import { fillTemplate } from '../settings/header-footer'
import type { DocumentSection, DocumentTree } from '../tree/document-tree'
import { allBlocks, filledSections } from '../tree/parts'
import { blockNodes } from './block-nodes'
import { COLUMN_GAP, LINE_HEIGHT, PDF_COLORS, pdfStyles } from './look'
import { columnWidth, coverTitleSize, fitted, LOGO_BOX, pageOf } from './page-measures'
import type { PdfContext } from './pdf-context'
import type { PdfNode, Sides } from './pdf-node'
import { plainNode } from './set-text'

/** What the writer tells of a node when it asks whether a new page begins there. */
interface PlacedNode {
  readonly headlineLevel?: number
  readonly stack: boolean
  readonly pageBreak?: string
}

interface NodesAround {
  getFollowingNodesOnPage(): readonly PlacedNode[]
  getPreviousNodesOnPage(): readonly PlacedNode[]
  getNodesOnNextPage(): readonly PlacedNode[]
}

export interface PdfDefinition {
  readonly content: readonly PdfNode[]
  readonly [setting: string]: unknown
}

const COVER_TOP = 0.28

function coverNode(context: PdfContext): PdfNode {
  const { title = '', subtitle, author, date, logo } = context.tree.settings
  const image = logo === undefined ? undefined : context.images.get(logo)
  const line = (text: string | undefined, more: PdfNode) => (text ? [plainNode(text, context, {}, more)] : [])
  return {
    margin: [0, COVER_TOP * context.pageHeight, 0, 0],
    stack: [
      ...(image ? [{ image: image.dataUrl, ...fitted(image, LOGO_BOX), margin: [0, 0, 0, 24] as Sides }] : []),
      ...line(title, { style: 'coverTitle', fontSize: coverTitleSize(title) }),
      ...line(subtitle, { style: 'coverSubtitle' }),
      ...line(author, { style: 'coverMeta', margin: [0, 36, 0, 0] }),
      ...line(date, { style: 'coverMeta' }),
    ],
  }
}

function sectionNodes({ orientation, columns, blocks }: DocumentSection, context: PdfContext): PdfNode[] {
  const { textWidth, textHeight } = pageOf(context.tree, orientation)
  const width = columnWidth(textWidth, columns)
  const nodes = blockNodes(blocks, { ...context, width, pageHeight: textHeight })
  if (columns === 1) return nodes
  const others = Array.from({ length: columns - 1 }, (): PdfNode => ({ text: '', width }))
  return [{ columns: [{ stack: nodes, width }, ...others], columnGap: COLUMN_GAP, snakingColumns: true }]
}

function runningNode(
  spec: HeaderFooterSpec | undefined,
  top: number,
  context: PdfContext,
  [page, pages]: readonly [page: number, pages: number],
): PdfNode | undefined {
  if (!spec) return undefined
  const { settings } = context.tree
  const { left, right } = settings.page.margins
  const cell = (template: string | undefined, alignment: 'left' | 'center' | 'right'): PdfNode => ({
    ...plainNode(fillTemplate(template ?? '', settings, page, pages), context, { fontSize: 9 }),
    alignment,
  })
  return {
    columns: [cell(spec.left, 'left'), cell(spec.center, 'center'), cell(spec.right, 'right')],
    fontSize: 9,
    color: PDF_COLORS.muted,
    margin: [left, top, right, 0],
  }
}

/** Whether a headline would be the last on its page, while what it belongs to stands on the next one. */
function endsItsPage({ headlineLevel }: PlacedNode, around: NodesAround): boolean {
  const isContent = ({ stack }: PlacedNode) => !stack
  if (headlineLevel === undefined || around.getFollowingNodesOnPage().some(isContent)) return false
  const next = around.getNodesOnNextPage()
  return (
    next.some(isContent) &&
    !next.some(({ pageBreak }, index) => index === 0 && pageBreak === 'before') &&
    around.getPreviousNodesOnPage().some(isContent)
  )
}

interface PdfParts extends PreparedFonts {
  /** A page has begun. The writer begins anew with the first one whenever it has found out where another must end. */
  readonly onPage?: ((page: number) => void) | undefined
  readonly onPageCount?: (pages: number) => void
  /** A character that no font has was left out. */
  readonly onDropped?: () => void
}

export function buildPdfDefinition(
  tree: DocumentTree,
  images: ImageMap,
  { faces, setter, onPage, onPageCount, onDropped = () => {} }: PdfParts,
): PdfDefinition {
  const { settings } = tree
  const { margins } = settings.page
  const sections = filledSections(tree)
  const orientation = settings.cover ? settings.page.orientation : (sections[0]?.orientation ?? 'portrait')
  const { textWidth, textHeight } = pageOf(tree, orientation)
  const blocks = allBlocks(tree)
  const levels = blocks.map((block) => (block.type === 'heading' ? block.level : 7))
  const context: PdfContext = {
    tree,
    images,
    faces,
    setter,
    width: textWidth,
    pageHeight: textHeight,
    tocIds: new Set(blocks.some(({ type }) => type === 'toc') ? tree.toc.map(({ id }) => id) : []),
    minLevel: Math.min(7, ...levels),
    onDropped,
  }
  const cover = settings.cover ? [coverNode(context)] : []
  const content = sections.flatMap((section, index): PdfNode[] => {
    const [first, ...others] = sectionNodes(section, context)
    if (!first || (index === 0 && !settings.cover)) return first ? [first, ...others] : []
    return [{ stack: [first], pageBreak: 'before', pageOrientation: section.orientation }, ...others]
  })
  const isBare = (page: number) => page === 1 && settings.differentFirstPage
  const { width, height } = settings.page
  return {
    content: cover.length + content.length > 0 ? [...cover, ...content] : [{ text: ' ' }],
    pageSize: { width, height },
    pageOrientation: orientation,
    pageMargins: [margins.left, margins.top, margins.right, margins.bottom],
    language: settings.lang,
    info: {
      title: settings.title ?? 'Document',
      ...(settings.author && { author: settings.author }),
      ...(settings.subtitle && { subject: settings.subtitle }),
      creator: 'Quendal',
      producer: '@quendal/print',
    },
    // The writer asks for it as soon as a page has begun.
    background: (page: number) => void onPage?.(page),
    header(page: number, pages: number) {
      onPageCount?.(pages)
      const top = Math.max(14, margins.top / 2 - 6)
      return isBare(page) ? undefined : runningNode(settings.header, top, context, [page, pages])
    },
    footer(page: number, pages: number) {
      const top = Math.max(10, margins.bottom / 2 - 6)
      return isBare(page) ? undefined : runningNode(settings.footer, top, context, [page, pages])
    },
    pageBreakBefore: endsItsPage,
    defaultStyle: {
      font: BODY_FONT,
      fontSize: settings.fontSize,
      color: PDF_COLORS.text,
      lineHeight: LINE_HEIGHT,
    },
    styles: pdfStyles(settings.fontSize),
  }
}
