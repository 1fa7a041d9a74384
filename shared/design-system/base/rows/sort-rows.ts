import { caselessNumericCollator } from '@quendal/kit/format'
import { cellText } from './cell-text'

/** A value, readied once for many comparisons. */
export interface SortKey {
  readonly value: unknown
  readonly text: string
  /** There is nothing to compare: no text, or no number. */
  readonly isBlank: boolean
}

export function sortKeyOf(value: unknown): SortKey {
  const text = cellText(value)
  return { value, text, isBlank: text.trim() === '' || Number.isNaN(value) }
}

const order = (one: number, other: number) => Number(one > other) - Number(one < other)

function compareFilled(one: SortKey, other: SortKey): number {
  const [a, b] = [one.value, other.value]
  if (typeof a === 'number' && typeof b === 'number') return order(a, b)
  if (typeof a === 'boolean' && typeof b === 'boolean') return order(Number(a), Number(b))
  if (a instanceof Date && b instanceof Date) return order(a.getTime(), b.getTime())
  return caselessNumericCollator.compare(one.text, other.text)
}

/** Negative where the first comes before the other. Blanks come last in both directions. */
export function compareSortKeys(one: SortKey, other: SortKey, direction: 'asc' | 'desc'): number {
  if (one.isBlank || other.isBlank) return Number(one.isBlank) - Number(other.isBlank)
  return (direction === 'desc' ? -1 : 1) * compareFilled(one, other)
}

/** The rows in the order of these values, each of which is asked for once. Equal ones stay as they are. */
export function sortRows<Row>(
  rows: readonly Row[],
  readValue: (row: Row) => unknown,
  direction: 'asc' | 'desc',
): readonly Row[] {
  const keyed = rows.map((row) => ({ row, key: sortKeyOf(readValue(row)) }))
  return keyed.sort((one, other) => compareSortKeys(one.key, other.key, direction)).map(({ row }) => row)
}
