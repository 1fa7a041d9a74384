/*
 * Decides which kinds of chart a table allows and which one to start with. It all rests on the
 * roles of the columns: one may hold the categories, the others the values. A requested type is
 * taken only if the roles allow it; otherwise the choice falls to a time axis first, then to
 * shares of a whole, then to bars.
 */
import type { DelimitedTable } from './delimited-table'
import { cellText, columnValues, detectTableRoles, looksLikeTimeAxis, numbersIn, type TableRoles } from './roles'

export type TableChartType = 'bar' | 'line' | 'area' | 'pie' | 'scatter'

const MOST_SLICES = 8
const SHARE_HEADER = /share|percent|%|portion|split|mix/i

/**
 * A scatter chart needs a value column for each axis.
 */
const typesFor = ({ valueCols }: TableRoles): TableChartType[] => [
  'bar',
  'line',
  'area',
  'pie',
  ...(valueCols.length > 1 ? (['scatter'] as const) : []),
]

/** None for a table that can't be charted. */
export function chartableTypes(table: DelimitedTable): TableChartType[] {
  const roles = detectTableRoles(table)
  return roles ? typesFor(roles) : []
}

export const isChartable = (table: DelimitedTable): boolean => detectTableRoles(table) !== null

/** Whether the values are parts of one whole. */
function saysShares(table: DelimitedTable, column: number): boolean {
  const { headers, rows } = table
  const numbers = numbersIn(table, column)
  // One cell without a number, or below zero, is enough to rule out a pie by default.
  if (rows.length > MOST_SLICES || numbers.some((number) => number === null || number < 0)) return false
  const sum = numbers.reduce<number>((total, number) => total + (number ?? 0), 0)
  // Leaves room for rounding: 33, 33 and 33 make 99 and still count as a whole.
  const isHundred = Math.abs(sum - 100) <= 1
  return isHundred || SHARE_HEADER.test(headers[column] ?? '') || rows.some((row) => /%$/.test(cellText(row[column])))
}

export function defaultChartType(table: DelimitedTable, { categoryCol, valueCols }: TableRoles): TableChartType {
  const [value = 0, second] = valueCols
  // With no categories, two value columns can be set against each other; one alone gets bars.
  if (categoryCol === null) return second === undefined ? 'bar' : 'scatter'
  if (looksLikeTimeAxis(table.headers[categoryCol] ?? '', columnValues(table, categoryCol))) return 'line'
  return second === undefined && saysShares(table, value) ? 'pie' : 'bar'
}

/** The type that was asked for, where the table can be drawn so, else the one that fits it best. */
export const chosenChartType = (table: DelimitedTable, roles: TableRoles, requested?: string | null): TableChartType =>
  typesFor(roles).find((type) => type === requested) ?? defaultChartType(table, roles)

interface NegativeValue {
  readonly row: number
  readonly value: number
}

/** What no pie can show. */
export const negativeValues = (table: DelimitedTable, { valueCols: [first = 0] }: TableRoles): NegativeValue[] =>
  numbersIn(table, first).flatMap((value, row) => (value !== null && value < 0 ? [{ row, value }] : []))
