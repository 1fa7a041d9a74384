import { Paragraph, Table, TableCell, TableRow } from 'docx'
import { isRtlText } from '../pdf/bidi'
import { letterScale, tableColumnWidths, tableTexts, widthElsewhere } from '../pdf/column-widths'
import type { TableCell as CellInlines, TableBlock } from '../tree/document-tree'
import { CELL_PICTURE, hasHeads, lonePicture } from '../tree/parts'
import { plainText } from '../tree/plain-text'
import { areBlocksFromRight } from '../tree/reading-side'
import type { DocxContext } from './docx-context'
import { inlineChildren } from './inline-children'
import { DOCX_COLORS, halfPoints, TWIPS_PER_POINT, twips } from './look'
import { pictureRun } from './picture-run'

/** Tables with more rows may flow over several pages. */
const MOST_ROWS_TOGETHER = 20
/** Word opens no table that has more. What is left over stands in the last one. */
const MOST_COLUMNS = 63

/** Beside the text of a cell. */
const PADDING = 5

const NO_LINE = { style: 'none', size: 0, color: 'auto' } as const

/** The cells by Word's columns. */
const columnsOf = (cells: readonly CellInlines[]): readonly (readonly CellInlines[])[] =>
  cells.length <= MOST_COLUMNS
    ? cells.map((cell) => [cell])
    : [...cells.slice(0, MOST_COLUMNS - 1).map((cell) => [cell]), cells.slice(MOST_COLUMNS - 1)]

export function tableChild(table: TableBlock, indent: number, context: DocxContext): Table {
  const { fontSize } = context.tree.settings
  const texts = tableTexts({
    ...table,
    header: table.header.slice(0, MOST_COLUMNS),
    rows: table.rows.map((row) => row.slice(0, MOST_COLUMNS)),
  })
  const width = context.width - indent / 20
  const measureAt = (size: number) => (text: string) => size * widthElsewhere(text)
  const scale = letterScale(texts, width, measureAt(fontSize), 2 * PADDING)
  const widths = tableColumnWidths(texts, width, measureAt(scale * fontSize), 2 * PADDING).map(twips)
  const look = scale < 1 ? { size: halfPoints(scale * fontSize) } : {}
  const isFromRight = areBlocksFromRight([table])
  const staysTogether = table.rows.length <= MOST_ROWS_TOGETHER

  const row = (cells: readonly CellInlines[], isHeader: boolean, isLast: boolean) =>
    new TableRow({
      tableHeader: isHeader,
      cantSplit: true,
      children: columnsOf(cells).map((texts, column) => {
        const line = isHeader ? { size: 10, color: DOCX_COLORS.heading } : { size: 4, color: DOCX_COLORS.thinLine }
        return new TableCell({
          width: { size: widths[column] ?? 0, type: 'dxa' },
          margins: { top: 60, bottom: 60, left: twips(PADDING), right: twips(PADDING) },
          borders: { top: NO_LINE, left: NO_LINE, right: NO_LINE, bottom: { style: 'single', ...line } },
          ...(isHeader && { shading: { type: 'clear', fill: DOCX_COLORS.shade } }),
          children: texts.map((text) => {
            const words = plainText(text)
            const picture = lonePicture(text)
            const image = context.images.get(picture?.url ?? '')
            const box = { ...CELL_PICTURE, width: (widths[column] ?? 0) / TWIPS_PER_POINT - 2 * PADDING }
            const alignment = table.align[column] ?? (isFromRight ? 'right' : undefined)
            return new Paragraph({
              ...(alignment && { alignment }),
              bidirectional: isRtlText(words),
              keepNext: staysTogether && !isLast,
              spacing: { after: 0 },
              children: image
                ? [pictureRun(image, box, picture?.alt ?? '')]
                : inlineChildren(text, context, isHeader ? { ...look, bold: true } : look),
            })
          }),
        })
      }),
    })
  return new Table({
    width: { size: widths.reduce((sum, width) => sum + width, 0), type: 'dxa' },
    layout: 'fixed',
    ...(isFromRight && { visuallyRightToLeft: true }),
    columnWidths: widths,
    ...(indent > 0 && { indent: { size: indent, type: 'dxa' } }),
    rows: [
      ...(hasHeads(table) ? [row(table.header, true, table.rows.length === 0)] : []),
      ...table.rows.map((cells, index) => row(cells, false, index === table.rows.length - 1)),
    ],
  })
}
