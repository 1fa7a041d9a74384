import type { Element, Nodes } from 'hast'
import { tableColumnWidths } from '../document/pdf/column-widths'
import { textOfHtml } from '../safe-html'

/** Points between the usual margins of a letter. */
const WIDEST = 468
const LETTER = { usual: 5.8, bold: 6.4 }
const PADDING = 16
const PIXELS_PER_POINT = 96 / 72

const elementsIn = (node: Nodes, names: readonly string[]): Element[] => {
  if (node.type === 'element' && names.includes(node.tagName)) return [node]
  return 'children' in node ? node.children.flatMap((child) => elementsIn(child, names)) : []
}

const measure = (text: string, isHeader: boolean) => text.length * (isHeader ? LETTER.bold : LETTER.usual)

/** Word processors make columns of a pasted table so narrow that words break, unless the table names their widths. */
export function nameColumnWidths(table: Element): void {
  const rows = elementsIn(table, ['tr']).map((row) => elementsIn(row, ['th', 'td']))
  const [header = [], ...others] = rows.map((cells) => cells.map((cell) => textOfHtml(cell).trim()))
  const texts = { header, rows: others }
  const longest = header.map((text, column) =>
    Math.max(measure(text, true), ...others.map((row) => measure(row[column] ?? '', false))),
  )
  const natural = longest.reduce((sum, width) => sum + width + PADDING, 0)
  const widths = tableColumnWidths(texts, Math.min(WIDEST, natural), measure, PADDING)
  for (const [column, cell] of (rows[0] ?? []).entries()) {
    cell.properties.width = Math.round((widths[column] ?? 0) * PIXELS_PER_POINT)
  }
}
