import { textOf } from '@quendal/kit/unknown-value'
import { parseColumnNumbers } from './cell-number'
import type { DelimitedTable } from './delimited-table'

export interface TableRoles {
  /** The column that names the rows; nothing when all columns hold numbers. */
  readonly categoryCol: number | null
  /** Those that are charted, in their order. */
  readonly valueCols: readonly number[]
}

const NUMERIC_SHARE = 0.6
const TIME_SHARE = 0.8

const TIME_HEADER = /^(?:year|month|date|day|week|quarter|period|time|fy|q)\b/i
const MOMENTS = [
  /^(?:19|20)\d{2}$/,
  /^(?:jan|feb|mar|apr|may|jun|jul|aug|sept?|oct|nov|dec)[a-z]*\.?\s*(?:\d{2,4})?$/i,
  /^q[1-4]\b/i,
  /^\d{4}-\d{2}(?:-\d{2})?$/,
  /^\d{1,2}\/\d{1,2}\/\d{2,4}$/,
]

export const cellText = (value: unknown): string => (value === null || value === undefined ? '' : textOf(value).trim())

/** As phone numbers and postcodes begin. Nobody wants to see how large they are. */
const isCode = (cell: unknown) => /^0\d/.test(cellText(cell))

const isFilled = (text: string) => text !== '' && !/^[-—–]$/.test(text)

export function numericColumns({ headers, rows }: DelimitedTable): number[] {
  return headers.flatMap((_, column) => {
    const filled = rows.map((row) => row[column]).filter((cell) => isFilled(cellText(cell)))
    if (filled.every(isCode)) return []
    const numbers = parseColumnNumbers(filled).filter((number) => number !== null)
    return filled.length > 0 && numbers.length >= filled.length * NUMERIC_SHARE ? [column] : []
  })
}

/** Whether a column says when, so that its rows follow each other. */
export function looksLikeTimeAxis(header: string, values: readonly unknown[]): boolean {
  if (TIME_HEADER.test(header.trim())) return true
  const texts = values.map(cellText).filter(Boolean)
  const moments = texts.filter((text) => MOMENTS.some((moment) => moment.test(text)))
  return texts.length >= 2 && moments.length >= texts.length * TIME_SHARE
}

export const columnValues = ({ rows }: DelimitedTable, column: number): unknown[] => rows.map((row) => row[column])

/** What the cells of the column say, from the first row on. */
export const numbersIn = (table: DelimitedTable, column: number): readonly (number | null)[] =>
  parseColumnNumbers(columnValues(table, column))

export function detectTableRoles(table: DelimitedTable): TableRoles | null {
  const { headers, rows } = table
  if (headers.length === 0 || rows.length === 0) return null
  const numeric = numericColumns(table)
  // Years are numbers, and nobody wants to see how large they are.
  const time =
    numeric.length > 1 ? numeric.find((column) => looksLikeTimeAxis('', columnValues(table, column))) : undefined
  const valueCols = numeric.filter((column) => column !== time)
  if (valueCols.length === 0) return null
  const first = headers.findIndex((_, column) => !valueCols.includes(column))
  return { categoryCol: time ?? (first === -1 ? null : first), valueCols }
}
