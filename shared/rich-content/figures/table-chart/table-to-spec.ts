import { textOf } from '@quendal/kit/unknown-value'
import { type ChartRow, type ChartSpec, chartColor } from '../chart-spec/chart-spec'
import { arePercents } from './cell-number'
import { chosenChartType, negativeValues } from './chart-types'
import type { DelimitedTable } from './delimited-table'
import { detectTableRoles, numbersIn, type TableRoles } from './roles'

interface Column {
  readonly index: number
  /** Its own among all columns: two that share a name would be drawn as one. */
  readonly key: string
  readonly label: string
}

/** Without a column of names, the rows are counted under this one. */
const COUNTED = '#'

function columnsOf({ headers }: DelimitedTable, reserved: readonly string[]): Column[] {
  const labels = headers.map((header, index) => header.trim() || `Column ${index + 1}`)
  const names = new Set([...labels, ...reserved])
  const given = new Set(reserved)
  return labels.map((label, index) => {
    let key = label
    for (let count = 2; given.has(key) || (key !== label && names.has(key)); count++) key = `${label} (${count})`
    given.add(key)
    return { index, key, label }
  })
}

export const plainCell = (value: unknown): string =>
  value === null || value === undefined ? '' : textOf(value).replaceAll('**', '').trim()

const seriesOf = (columns: readonly Column[]) =>
  columns.map(({ key, label }, position) => ({ key, label, color: chartColor(position) }))

/** The table as a chart; nothing when it has no column of numbers. */
export function tableToChartSpec(table: DelimitedTable, requested?: string | null): ChartSpec | null {
  const roles = detectTableRoles(table)
  if (!roles) return null
  const wanted = chosenChartType(table, roles, requested)
  const type = wanted === 'pie' && negativeValues(table, roles).length > 0 ? 'bar' : wanted
  const columns = columnsOf(table, roles.categoryCol === null ? [COUNTED] : [])
  const values = columns.filter(({ index }) => roles.valueCols.includes(index))
  return type === 'scatter'
    ? scatterOf(table, columns, values, roles)
    : categoriesOf(table, columns, values, roles, type)
}

/** The numbers of the columns in one row, under the columns' keys. */
function valuesReader(table: DelimitedTable, columns: readonly Column[]) {
  const read = columns.map(({ key, index }) => ({ key, numbers: numbersIn(table, index) }))
  return (row: number) => read.map(({ key, numbers }) => [key, numbers[row] ?? null] as const)
}

function scatterOf(
  table: DelimitedTable,
  columns: readonly Column[],
  values: readonly Column[],
  { categoryCol }: TableRoles,
): ChartSpec {
  const category = categoryCol === null ? undefined : columns[categoryCol]
  const valuesOf = valuesReader(table, values)
  return {
    type: 'scatter',
    xKey: values[0]?.key ?? '',
    ...(category && { dotKey: category.key }),
    series: seriesOf(values.slice(1)),
    data: table.rows.map((row, index) =>
      Object.fromEntries([...valuesOf(index), ...(category ? [[category.key, row[category.index]] as const] : [])]),
    ),
    stacked: false,
  }
}

function categoriesOf(
  table: DelimitedTable,
  columns: readonly Column[],
  values: readonly Column[],
  { categoryCol }: TableRoles,
  type: 'bar' | 'line' | 'area' | 'pie',
): ChartSpec {
  const category = categoryCol === null ? undefined : columns[categoryCol]
  const xKey = category?.key ?? COUNTED
  const valuesOf = valuesReader(table, values)
  const data = table.rows.map(
    (row, index): ChartRow =>
      Object.fromEntries([
        [xKey, category ? plainCell(row[category.index]) : String(index + 1)] as const,
        ...valuesOf(index),
      ]),
  )
  if (type !== 'pie') return { type, xKey, series: seriesOf(values), data, stacked: false }
  const valueKey = values[0]?.key ?? ''
  const isSlice = (row: ChartRow) => typeof row[valueKey] === 'number' && row[valueKey] >= 0
  const isPercent = arePercents(table.rows.map((row) => row[values[0]?.index ?? 0]))
  const pie = { labelKey: xKey, valueKey, ...(isPercent && { isPercent }) }
  return { type, xKey, series: [], data: data.filter(isSlice), stacked: false, pie }
}
