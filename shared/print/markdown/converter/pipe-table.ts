import { splitTableCells } from '@quendal/rich-content/pipe-tables'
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
    const cells = splitTableCells(line).map((cell) => renderCellInline(cell, skin, store))
    return [
      openingTag('tr', skin.tr),
      ...styles.map((style, column) => element(name, skin[name], cells[column] ?? '', { style })),
      '</tr>',
    ]
  }
  const body = [openingTag('tbody', skin.tbody), ...rows.flatMap((row) => rowOf(row, 'td')), '</tbody>']
  return [
    openingTag('table', skin.table),
    openingTag('thead', skin.thead),
    ...rowOf(header, 'th'),
    '</thead>',
    ...(rows.length > 0 ? body : []),
    '</table>',
    '',
  ].join('\n')
}
