import type { ReadTable } from '../read/table-reader'
import { plainCell } from '../rows/plain-cells'

/** Enough to know what a column holds. */
const MEASURED_ROWS = 200
const SHORT_CHARS = 16
const LONG_CHARS = 28
const WEIGHTS = { least: 6, most: 40 }

type Measured = Pick<ReadTable, 'headers' | 'rows'>

const longest = ({ headers, rows }: Measured, column: number): number =>
  rows
    .slice(0, MEASURED_ROWS)
    .reduce((most, row) => Math.max(most, plainCell(row[column] ?? '').length), plainCell(headers[column] ?? '').length)

interface ColumnMeasure {
  /** Its cells stay on one line. */
  readonly isShort: boolean
  /** Below it the words of a long column would stand one on a line. */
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

/** By the first rows that have arrived, in characters, so that no column moves while the others come. */
export const columnWeights = (table: Measured): number[] =>
  table.headers.map((_, column) => Math.min(WEIGHTS.most, Math.max(WEIGHTS.least, longest(table, column) + 2)))
