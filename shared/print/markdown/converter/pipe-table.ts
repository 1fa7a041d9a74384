import { splitTableCells } from '@quendal/rich-content/pipe-tables'
import { isWholeFigure } from '../../whole-figure'
import { element, openingTag } from './elements'
import { renderCellInline } from './inline-text'
import type { PlaceholderStore } from './placeholders'
import type { SkinClasses } from './skins'

/** Nothing for a column that says nothing, or says left. */
function alignmentOf(delimiter: string): string | undefined {
  if (!delimiter.endsWith(':')) return undefined
  return `text-align:${delimiter.startsWith(':') ? 'center' : 'right'}`
}

/** The table of these lines: its header, the line below that, and its rows. */
export function renderPipeTable(lines: readonly string[], skin: SkinClasses, store: PlaceholderStore): string {
  const [header = '', delimiters = '', ...rows] = lines
  const styles = splitTableCells(delimiters).map(alignmentOf)
  const rowOf = (line: string, name: 'th' | 'td') => {
    const written = splitTableCells(line)
    const cells = written.map((cell) => renderCellInline(cell, skin, store))
    const classOf = (column: number) =>
      isWholeFigure(written[column]?.replaceAll('*', '').trim() ?? '') ? `${skin[name]} orvek-whole`.trim() : skin[name]
    return [
      openingTag('tr', skin.tr),
      ...styles.map((style, column) => element(name, classOf(column), cells[column] ?? '', { style })),
      '</tr>',
    ]
  }
  // Markdown has no table without a row for its heads, so people leave that empty.
  const hasHeads = rows.length === 0 || splitTableCells(header).some((cell) => cell.trim() !== '')
  const body = [openingTag('tbody', skin.tbody), ...rows.flatMap((row) => rowOf(row, 'td')), '</tbody>']
  return [
    openingTag('table', skin.table),
    ...(hasHeads ? [openingTag('thead', skin.thead), ...rowOf(header, 'th'), '</thead>'] : []),
    ...(rows.length > 0 ? body : []),
    '</table>',
    '',
  ].join('\n')
}
