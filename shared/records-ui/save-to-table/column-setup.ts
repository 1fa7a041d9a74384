import { distinctWords } from '@quendal/kit/any-case'
import { currencyOfColumn } from '@quendal/kit/written-number'
import type { RecordsError } from '@quendal/records'
import { flaggedRows } from '../import-panel'
import { ownRefusal } from '../refusals'
import { type CandidateRow, type ColumnGuess, guessColumnType } from '../table-candidates'
import { type FieldDeclaration, fieldKeysOf } from '../table-declaration'

/** How a column goes into a new table. */
export interface ColumnSetup {
  readonly header: string
  readonly label: string
  readonly use: boolean
  readonly guess: ColumnGuess
  /** The choices, separated by commas. */
  readonly options: string
}

export interface SavedRows {
  readonly headers: readonly string[]
  readonly rows: readonly CandidateRow[]
  /** The places of lines that were found but are no rows. */
  readonly leftOut?: readonly number[]
}

/** Exports repeat their headers on each page. As rows, these would turn every column into texts. */
export function withoutRepeatedHeaders<Saved extends SavedRows>({ headers, rows, ...more }: Saved) {
  const repeated = new Set(flaggedRows(rows, headers))
  return {
    ...more,
    headers,
    rows: repeated.size === 0 ? rows : rows.filter((_, index) => !repeated.has(index)),
    /** The places of the lines that are gone. */
    leftOut: [...repeated],
  }
}

export const valuesOf = ({ rows }: SavedRows, header: string): string[] => rows.map((row) => row[header] ?? '')

export const columnSetups = (saved: SavedRows): ColumnSetup[] =>
  saved.headers.map((header) => {
    const guess = guessColumnType(valuesOf(saved, header), header)
    return { header, label: header, use: true, guess, options: guess.options?.join(', ') ?? '' }
  })

/** The column with another type. A list of choices begins with the column's own values. */
export function withType(column: ColumnSetup, type: ColumnGuess['type'], saved: SavedRows): ColumnSetup {
  const values = valuesOf(saved, column.header)
  const own = guessColumnType(values)
  if (type !== 'select') {
    const unit = type === 'currency' ? currencyOfColumn(values) : undefined
    const guess: ColumnGuess =
      own.type === type ? own : { type, ...(unit && { unit }), ...(type === 'datetime' && { kind: 'date' }) }
    return { ...column, guess }
  }
  const options = own.options ?? [...distinctWords(values.flatMap((value) => value.trim() || []))]
  return { ...column, guess: { type, options }, options: column.options.trim() ? column.options : options.join(', ') }
}

/** As long as nobody changes their text, choices may hold commas themselves. */
function choicesOf({ guess, options }: ColumnSetup): readonly string[] {
  if (guess.options?.join(', ') === options) return guess.options
  return options
    .split(',')
    .map((word) => word.trim())
    .filter(Boolean)
}

const nameOf = ({ label, header }: ColumnSetup) => label.trim() || header

/** Why no table can be made of these columns. */
export function setupProblem(columns: readonly ColumnSetup[]): RecordsError | undefined {
  const names = columns.filter(({ use }) => use).map((column) => nameOf(column).toLowerCase())
  if (names.length === 0) {
    return ownRefusal('invalid_argument', 'Every column is left out.', 'Keep at least one column, then make the table.')
  }
  return new Set(names).size < names.length
    ? ownRefusal('invalid_argument', 'Two columns have the same name.', 'Rename one of them, then make the table.')
    : undefined
}

/** The fields of the kept columns, by their headers. */
export function declarationsOf(columns: readonly ColumnSetup[]): ReadonlyMap<string, FieldDeclaration> {
  const kept = columns.filter(({ use }) => use)
  const keys = fieldKeysOf(kept.map(nameOf))
  return new Map(
    kept.map((column, index) => {
      const { type, unit, kind } = column.guess
      const field: FieldDeclaration = {
        key: keys[index] ?? column.header,
        label: nameOf(column),
        type,
        sort: 10 * (index + 1),
        ...(type === 'select' && { options: choicesOf(column) }),
        ...(type === 'currency' && unit && { unit }),
        ...(type === 'datetime' && kind && { kind }),
      }
      return [column.header, field]
    }),
  )
}
