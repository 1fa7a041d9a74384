import type { Element, Nodes } from 'hast'
import { PICTURE_WIDTH, tableColumnWidths } from '../document/pdf/column-widths'
import { textOfHtml } from '../safe-html'

/** Points between the usual margins of a letter. */
const WIDEST = 468
/** Of bold letters, since any cell may hold some. */
const LETTER = { usual: 6.4, wide: 9.5, narrow: 3.4 }
const PADDING = 16
const PIXELS_PER_POINT = 96 / 72

export const elementsIn = (node: Nodes, names: readonly string[]): Element[] => {
  if (node.type === 'element' && names.includes(node.tagName)) return [node]
  return 'children' in node ? node.children.flatMap((child) => elementsIn(child, names)) : []
}

const countOf = (text: string, letters: RegExp) => text.match(letters)?.length ?? 0

function measure(text: string): number {
  const [wide, narrow] = [countOf(text, /[mwMW%@\u1100-\uffff]/g), countOf(text, /[ijltfrI1.,:;!'|() ]/g)]
  return (text.length - wide - narrow) * LETTER.usual + wide * LETTER.wide + narrow * LETTER.narrow
}

const cellText = (cell: Element) =>
  textOfHtml(cell).trim() || (elementsIn(cell, ['img']).length > 0 ? PICTURE_WIDTH : '')

/** Word processors make columns of a pasted table so narrow that words break, unless the table names their widths. */
export function nameColumnWidths(table: Element): void {
  const rows = elementsIn(table, ['tr']).map((row) => elementsIn(row, ['th', 'td']))
  const [header = [], ...others] = rows.map((cells) => cells.map(cellText))
  const texts = { header, rows: others }
  const longest = header.map((text, column) =>
    Math.max(measure(text), ...others.map((row) => measure(row[column] ?? ''))),
  )
  const natural = longest.reduce((sum, width) => sum + width + PADDING, 0)
  const widths = tableColumnWidths(texts, Math.min(WIDEST, natural), measure, PADDING)
  for (const [column, cell] of (rows[0] ?? []).entries()) {
    cell.properties.width = Math.round((widths[column] ?? 0) * PIXELS_PER_POINT)
  }
}
