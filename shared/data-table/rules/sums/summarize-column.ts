/*
 * Reduces a column to one figure and a label such as "Sum 12". Cells are read once per row and the
 * empty ones set aside; the kind then picks the reckoning from the filled cells and the number of
 * rows. A figure that can't be had is null rather than 0, and the label is still written.
 */
import { cellNumber } from '@quendal/data-table/rules/values/cell-number'
import { isEmptyValue } from '@quendal/data-table/rules/values/empty-value'
import { groupValueKey } from '@quendal/data-table/rules/values/value-key'
import { formatCount, formatPercent } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'

/**
 * Two kinds share the word "Filled"; the percent sign in the text tells them apart.
 */
const KIND_LABELS = {
  count: 'Rows',
  sum: 'Sum',
  average: 'Average',
  min: 'Least',
  max: 'Greatest',
  empty: 'Empty',
  filled: 'Filled',
  unique: 'Unique',
  checked: 'Checked',
  unchecked: 'Unchecked',
  percentFilled: 'Filled',
} as const

export type SummaryKind = keyof typeof KIND_LABELS

interface SummarySpec {
  readonly kind: SummaryKind
  /** In place of the kind's own word. */
  readonly label?: string
  /** How the column shows its values: for sums, averages, the least and the greatest. */
  format?(value: number): string
}

export interface Aggregate<Row> {
  readonly spec: SummarySpec
  readCell(row: Row): unknown
}

export interface ColumnSummary {
  readonly kind: SummaryKind
  readonly value: number | null
  readonly label: string
}

/** One pass: a spread of the numbers into `Math.max` would overflow the stack. */
export function numberTotals(values: Iterable<unknown>) {
  let [count, sum, min, max] = [0, 0, Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY]
  for (const value of values) {
    const number = cellNumber(value)
    // Passed over, not taken as 0, so the average divides by the numbers alone: 2, "n/a" and 4
    // give 3.
    if (number === null) continue
    count++
    sum += number
    min = Math.min(min, number)
    max = Math.max(max, number)
  }
  // Without a number the starting infinities would come out as the least and greatest, and the
  // average as NaN.
  return count === 0 ? { sum: null, average: null, min: null, max: null } : { sum, average: sum / count, min, max }
}

function summaryValue(kind: SummaryKind, rowCount: number, filled: readonly unknown[]): number | null {
  switch (kind) {
    case 'count':
      return rowCount
    case 'sum':
    case 'average':
    case 'min':
    case 'max':
      // These four kinds are also the names of the totals, so a new name must change in both
      // places.
      return numberTotals(filled)[kind]
    case 'empty':
      return rowCount - filled.length
    case 'filled':
      return filled.length
    case 'unique':
      // Compares keys rather than the values, so that objects with equal content count once.
      return new Set(filled.map(groupValueKey)).size
    case 'checked':
      // Strictly true, so a 1 or the text "true" is not checked. Filled cells that are neither
      // true nor false count on neither side.
      return filled.filter((value) => value === true).length
    case 'unchecked':
      return filled.filter((value) => value === false).length
    case 'percentFilled':
      // No rows make no share, rather than a division by zero. One filled of two gives 50.
      return rowCount === 0 ? null : (filled.length / rowCount) * 100
    default:
      return null
  }
}

function valueText({ kind, format }: SummarySpec, value: number | null): string {
  if (value === null) return formatCount(value)
  // The figure is kept as 50 for half, while the formatter takes 0.5.
  if (kind === 'percentFilled') return formatPercent(value / 100)
  const isOfValues = kind === 'sum' || kind === 'average' || kind === 'min' || kind === 'max'
  // The column's format is for its values, not for numbers of cells. An empty text from it gives
  // way to the plain number.
  return (isOfValues && format?.(value)) || formatCount(value)
}

export function summarizeColumn<Row>(rows: readonly Row[], { spec, readCell }: Aggregate<Row>): ColumnSummary {
  const filled = rows.map((row) => readCell(row)).filter((value) => !isEmptyValue(value))
  const value = summaryValue(spec.kind, rows.length, filled)
  // Only an absent label gives way to the kind's word; an empty one stays.
  const name = spec.label ?? ownValue(KIND_LABELS, spec.kind) ?? spec.kind
  return { kind: spec.kind, value, label: `${name} ${valueText(spec, value)}` }
}
