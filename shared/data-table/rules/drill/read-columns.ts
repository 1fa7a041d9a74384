import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import {
  cellValue,
  columnId,
  columnLabel,
  columnsById,
  hasAccessor,
} from '@quendal/data-table/rules/columns/read-column'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { ownValue } from '@quendal/kit/own-value'
import { type ColumnDrillKind, carriesClock, columnDrillKind, isAbsent } from './column-kind'
import { remembered } from './remembered'

export interface DrillColumn<Row> {
  readonly key: string
  readonly label: string
  readonly column: TableColumn<Row>
  readonly kind: ColumnDrillKind | undefined
  /** Its times are days. */
  readonly isDateOnly: boolean
  /** How many different texts there are, and how many at all. */
  readonly distinct: number
  readonly filled: number
}

/** All that takes long about a table's columns: every cell is looked at. */
export interface DrillColumns<Row> {
  /** Those with a value. */
  readonly columns: readonly DrillColumn<Row>[]
  /** Ids of those without. */
  readonly withoutValue: readonly string[]
  read(row: Row, key: string): unknown
  /** By the texts of one field, the first text of the other that each is seen with. */
  labels(key: string, labelFrom: string): ReadonlyMap<string, string>
}

function readColumn<Row>(column: TableColumn<Row>, sample: readonly Row[]): DrillColumn<Row> {
  const values = sample.map((row) => cellValue(row, column)).filter((value) => !isAbsent(value))
  const kind = columnDrillKind(column, values)
  return {
    key: columnId(column),
    label: columnLabel(column),
    column,
    kind,
    isDateOnly: kind === 'time' && !values.some(carriesClock),
    distinct: kind === 'text' ? new Set(values.map(cellText)).size : 0,
    filled: values.length,
  }
}

/** Looks at no more than `ceiling` rows to tell what the columns hold. */
export function readColumns<Row>(
  all: readonly TableColumn<Row>[],
  rows: readonly Row[],
  ceiling: number,
): DrillColumns<Row> {
  const sample = rows.slice(0, ceiling)
  const valued = all.filter((column) => !column.customActions)
  const columns = valued.filter(hasAccessor).map((column) => readColumn(column, sample))
  const dateOnly = new Set(columns.filter(({ isDateOnly }) => isDateOnly).map(({ key }) => key))
  const columnOf = columnsById(all)
  const read = (row: Row, key: string): unknown => {
    const column = columnOf.get(key)
    if (!column) return ownValue(row as Readonly<Record<string, unknown>>, key)
    const value = cellValue(row, column)
    return typeof value === 'string' && dateOnly.has(key) ? value.slice(0, 10) : value
  }
  const labelsOf = remembered((key: string) =>
    remembered((labelFrom: string) => {
      const labels = new Map<string, string>()
      for (const row of rows) {
        const value = cellText(read(row, key))
        if (value === '' || labels.has(value)) continue
        const label = cellText(read(row, labelFrom))
        if (label.trim()) labels.set(value, label)
      }
      return labels
    }),
  )
  return {
    columns,
    withoutValue: valued.filter((column) => !hasAccessor(column)).map(columnId),
    read,
    labels: (key, labelFrom) => labelsOf(key)(labelFrom),
  }
}
