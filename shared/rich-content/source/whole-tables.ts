// Models miscount the cells of their tables. A strict parser then takes the whole table for prose, or drops cells.
import { fenceLineRoles } from './code-ranges'
import { findInlineMathClose } from './math-delimiters'
import { isTableDelimiterRow, splitTableCells, startsWithPipe } from './pipe-tables'

const widthOf = (row: string): number => splitTableCells(row).length

const CODE_OR_FORMULA = /(`+)[^`]+\1|\\\(.+?\\\)|(?<!\\)\$(?! )[^$`]*[^ $`]\$/g

/** The row's own signs end its code and its formulas, too, unless they are escaped. */
const withPartsWhole = (row: string): string =>
  row.replace(CODE_OR_FORMULA, (part, _, at: number) =>
    part.startsWith('$') && findInlineMathClose(row, at) === -1 ? part : part.replace(/(?<!\\)\|/g, '\\|'),
  )

/**
 * The start of an arriving row, up to a bar that may belong to its code or to a formula. Only the whole row tells whether that
 * ends a cell.
 */
function beyondDoubt(row: string): string {
  const formula = row.search(/(?<!\\)\$\|/)
  const [code] = [...row.matchAll(/(`+)[^`]*/g)].flatMap((part, index) => {
    const bar = index % 2 === 0 ? part[0].search(/(?<!\\)\|/) : -1
    return bar === -1 ? [] : part.index + bar
  })
  return row.slice(0, Math.min(formula === -1 ? row.length : formula, code ?? row.length))
}

/** The row with as many cells as that; further ones get these words. */
function widened(row: string, width: number, words: string): string {
  const missing = width - widthOf(row)
  if (missing <= 0) return row
  const end = row.trimEnd()
  return `${end.endsWith('|') ? end : `${end} |`}${` ${words} |`.repeat(missing)}`
}

const narrowed = (row: string, width: number): string => `| ${splitTableCells(row).slice(0, width).join(' | ')} |`

/** `drawn`: the text is whole, and was drawn while it arrived. Its tables keep as many columns as they had then. */
type Arrival = 'arriving' | 'drawn' | 'whole'

/**
 * The text with a delimiter below each cell of its tables' heads, and a head above each cell. While it is still arriving,
 * its last line and the number of its rows' cells may change, so no head grows yet.
 */
export function withWholeTables(text: string, arrival: Arrival = 'whole'): string {
  if (!text.includes('|') || !text.includes('-')) return text
  const lines = text.split('\n')
  const known = arrival === 'arriving' ? lines.length - 1 : lines.length
  let roles: ReturnType<typeof fenceLineRoles> | undefined
  let isChanged = false
  const write = (index: number, line: string) => {
    isChanged ||= lines[index] !== line
    lines[index] = line
  }
  for (let index = 1; index < known; index++) {
    const [written = '', delimiter = ''] = [lines[index - 1], lines[index]]
    if (!startsWithPipe(written) || !isTableDelimiterRow(delimiter)) continue
    let end = index + 1
    while (end < known && startsWithPipe(lines[end] ?? '')) end++
    const [last = ''] = end === known ? lines.slice(known) : []
    const shownLast = startsWithPipe(last) ? beyondDoubt(last) : last
    const head = widthOf(written) > widthOf(delimiter) ? withPartsWhole(written) : written
    const width = widthOf(head)
    const isOdd = (row: string) => widthOf(row) > width
    const hasWholeHead = head === written && widthOf(delimiter) === width
    if (hasWholeHead && shownLast === last && !lines.slice(index + 1, end).some(isOdd)) continue
    roles ??= fenceLineRoles(text)
    if (roles[index] !== 'prose') continue

    for (let row = index + 1; row < end; row++) {
      const line = lines[row] ?? ''
      if (isOdd(line)) write(row, withPartsWhole(line))
    }
    if (shownLast !== last) write(known, shownLast)
    const rows = arrival === 'whole' ? lines.slice(index + 1, end) : []
    const widest = Math.max(width, ...rows.map(widthOf))
    write(index - 1, widened(head, widest, ' '))
    write(index, widened(widthOf(delimiter) > widest ? narrowed(delimiter, widest) : delimiter, widest, '---'))
    index = end
  }
  return isChanged ? lines.join('\n') : text
}
