import type { Element, Nodes } from 'hast'
import { letterScale, PICTURE_WIDTH, tableColumnWidths, widthElsewhere } from '../document/pdf/column-widths'
import { textOfHtml } from '../safe-html'

/** Points between the usual margins of a letter. */
const WIDEST = 468
const PADDING = 16
const PIXELS_PER_POINT = 96 / 72

/** Of a table's letters, in points: the usual size, and what a table with many long words may have. */
const CELL_SIZES = [10, 9, 8] as const
export type CellSize = (typeof CELL_SIZES)[number]
const [USUAL] = CELL_SIZES

export const elementsIn = (node: Nodes, names: readonly string[]): Element[] => {
  if (node.type === 'element' && names.includes(node.tagName)) return [node]
  return 'children' in node ? node.children.flatMap((child) => elementsIn(child, names)) : []
}

const cellText = (cell: Element) =>
  textOfHtml(cell).trim() || (elementsIn(cell, ['img']).length > 0 ? PICTURE_WIDTH : '')

/**
 * Word processors make columns of a pasted table so narrow that words break, unless the table names their widths. Answers how
 * large its letters may be.
 */
export function nameColumnWidths(table: Element): CellSize {
  const rows = elementsIn(table, ['tr']).map((row) => elementsIn(row, ['th', 'td']))
  const [header = [], ...others] = rows.map((cells) => cells.map(cellText))
  const texts = { header, rows: others }
  const measureAt = (size: number) => (text: string) => size * widthElsewhere(text)
  const scale = letterScale(texts, WIDEST, measureAt(USUAL), PADDING)
  const size = CELL_SIZES.find((one) => one <= scale * USUAL) ?? CELL_SIZES[2]
  const measure = measureAt(size)
  const longest = header.map((text, column) =>
    Math.max(measure(text), ...others.map((row) => measure(row[column] ?? ''))),
  )
  // A column without a word below its head is there to be written in.
  const isForm = others.length > 0 && header.some((_, column) => others.every((row) => !row[column]))
  const natural = isForm ? WIDEST : longest.reduce((sum, width) => sum + width + PADDING, 0)
  const widths = tableColumnWidths(texts, Math.min(WIDEST, natural), measure, PADDING)
  for (const [column, cell] of (rows[0] ?? []).entries()) {
    cell.properties.width = Math.round((widths[column] ?? 0) * PIXELS_PER_POINT)
  }
  return size
}
