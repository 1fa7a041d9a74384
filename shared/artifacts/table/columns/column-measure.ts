import { shownWidth } from '@quendal/kit/shown-width'
import type { ReadTable } from '../read/table-reader'
import { plainCell } from '../rows/plain-cells'

/** So many rows are enough to know how wide a column's texts are. */
const MEASURED_ROWS = 200
/** Up to here texts stay on one line; longer ones wrap, and need no more than this. */
const SHORT_CHARS = 16
const WEIGHTS = { least: 6, most: 40 }
/** The characters that an answer's width has room for, with some to spare. */
const ROOM_CHARS = 84
const PADDING_CHARS = 2
/** The room, in characters, of the two buttons beside each heading. */
const HEADING_BUTTONS = 6

type Measured = Pick<ReadTable, 'headers' | 'rows'>

const widthOf = (cell: string | undefined): number => shownWidth(plainCell(cell ?? ''))

const longest = ({ headers, rows }: Measured, column: number): number =>
  rows.slice(0, MEASURED_ROWS).reduce((most, row) => Math.max(most, widthOf(row[column])), widthOf(headers[column]))

interface ColumnMeasure {
  /** Its cells stay on one line. */
  readonly isShort: boolean
  /** In a narrower column, long texts would have one word on each line. */
  readonly minWidth: string | undefined
}

export function measureColumns(table: Measured): ColumnMeasure[] {
  return table.headers.map((_, column) => {
    const chars = longest(table, column)
    return chars <= SHORT_CHARS
      ? { isShort: true, minWidth: undefined }
      : { isShort: false, minWidth: `${SHORT_CHARS}ch` }
  })
}

/**
 * The shares of the columns in the width, from the lengths of their longest texts. Their sum is the table's least width
 * in characters, so long texts leave room for the other columns. Only the first rows count, so that no column moves while
 * the others arrive.
 */
export function columnWeights(table: Measured): number[] {
  const columns = table.headers.map((header, column) => {
    const heading = Math.max(WEIGHTS.least, widthOf(header) + HEADING_BUTTONS)
    const wanted = Math.min(WEIGHTS.most, Math.max(heading, longest(table, column))) + PADDING_CHARS
    return { wanted, least: Math.min(wanted, Math.max(heading + PADDING_CHARS, SHORT_CHARS)) }
  })
  const sum = (name: 'wanted' | 'least') => columns.reduce((all, column) => all + column[name], 0)
  const beyondLeast = sum('wanted') - sum('least')
  const share = beyondLeast === 0 ? 0 : Math.min(1, Math.max(0, ROOM_CHARS - sum('least')) / beyondLeast)
  return columns.map(({ wanted, least }) => least + (wanted - least) * share)
}
