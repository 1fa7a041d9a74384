import { textOf } from '../../values/unknown-value'
import { isGuardedFormula, looksLikeFormula } from './formulas'

interface DelimitedWriteOptions {
  /** `csv` unless it is given. */
  readonly format?: string
  readonly delimiter?: string
  /** Whether an apostrophe goes before what a spreadsheet would run as a formula. */
  readonly spreadsheetSafe?: boolean
}

interface DelimitedCellOptions extends DelimitedWriteOptions {
  readonly forceQuote?: boolean
}

export interface DelimitedTextOptions extends DelimitedWriteOptions {
  readonly lineEnding?: string
  readonly trailingNewline?: boolean
  /** Hears of each cell that got an apostrophe. */
  readonly onEscaped?: (row: number, column: number) => void
}

export const isSpreadsheetFormat = (format: string): boolean => format === 'csv' || format === 'tsv'

/** Spreadsheets part a line at these too, unless they stand in quotes: half a cell would be another, or a formula. */
const OTHER_SEPARATORS = /[;\t]/

const delimiterOf = ({ format, delimiter }: DelimitedWriteOptions) => delimiter ?? (format === 'tsv' ? '\t' : ',')

/** One value as it stands in a file, and whether it got an apostrophe. */
export function delimitedCell(value: unknown, options: DelimitedCellOptions = {}): { text: string; escaped: boolean } {
  const { format = 'csv', spreadsheetSafe = isSpreadsheetFormat(format), forceQuote = false } = options
  if (value === undefined || value === null) return { text: forceQuote ? '""' : '', escaped: false }
  const escaped = typeof value === 'string' && spreadsheetSafe && (looksLikeFormula(value) || isGuardedFormula(value))
  const text = escaped ? `'${value}` : textOf(value)
  const delimiter = delimiterOf(options)
  const isParted = spreadsheetSafe && delimiter === ',' && OTHER_SEPARATORS.test(text)
  const isQuoted = forceQuote || isParted || /["\r\n]/.test(text) || text.includes(delimiter)
  return { text: isQuoted ? `"${text.replaceAll('"', '""')}"` : text, escaped }
}

export function delimitedText(rows: readonly (readonly unknown[])[], options: DelimitedTextOptions = {}): string {
  const { lineEnding = '\n', trailingNewline = false, onEscaped } = options
  const delimiter = delimiterOf(options)
  const lines = rows.map((row, rowIndex) => {
    const cells = row.map((value, column) => {
      const { text, escaped } = delimitedCell(value, options)
      if (escaped) onEscaped?.(rowIndex, column)
      return text
    })
    return cells.join(delimiter)
  })
  // One empty cell alone would read back as no row at all.
  const text = rows.length === 1 && rows[0]?.length === 1 && lines[0] === '' ? '""' : lines.join(lineEnding)
  return trailingNewline && rows.length > 0 ? text + lineEnding : text
}
