import type { ReadTable } from '../read/table-reader'
import { plainCell } from '../rows/plain-cells'

/** So many rows are enough to know how wide a column's texts are. */
const MEASURED_ROWS = 200
const SHORT_CHARS = 16
const LONG_CHARS = 28
const WEIGHTS = { least: 6, most: 40 }
/** The room, in characters, of the two buttons beside each heading. */
const HEADING_BUTTONS = 8

type Measured = Pick<ReadTable, 'headers' | 'rows'>

const longest = ({ headers, rows }: Measured, column: number): number =>
  rows
    .slice(0, MEASURED_ROWS)
    .reduce((most, row) => Math.max(most, plainCell(row[column] ?? '').length), plainCell(headers[column] ?? '').length)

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
      : { isShort: false, minWidth: `${Math.min(LONG_CHARS, chars)}ch` }
  })
}

/**
 * The shares of the columns in the width, from the lengths of their longest texts. Only the first rows count, so that
 * no column moves while the others arrive.
 */
export const columnWeights = (table: Measured): number[] =>
  table.headers.map((header, column) => {
    const heading = plainCell(header).length + HEADING_BUTTONS
    return Math.min(WEIGHTS.most, Math.max(WEIGHTS.least, heading, longest(table, column)) + 2)
  })
