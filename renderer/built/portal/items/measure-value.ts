/*
 * Works out one measure, such as a sum, a median or a share of filled values, over a group of
 * rows. `measureValue` answers the ops that count rows or stored values, and leaves the others to
 * `ofNumbers`, which sees only numbers. `rowCount` has to be the length of `rows`, since what is
 * empty is found as the difference between `rowCount` and the filled values. Null means that there
 * is nothing to measure.
 */
import { ownValue } from '@quendal/kit/own-value'
import { jsonOf } from '@quendal/kit/unknown-value'
import type { PortalRow } from '../reads/portal-doors'

/**
 * Zero and false count as filled, while blank text and an empty list do not.
 */
const isFilled = (value: unknown) =>
  value != null && !(typeof value === 'string' && value.trim() === '') && !(Array.isArray(value) && value.length === 0)

const sumOf = (numbers: readonly number[]) => numbers.reduce((sum, number) => sum + number, 0)
/**
 * Without a start value `reduce` throws on an empty list, here and in `greatestOf`, so `ofNumbers`
 * has to return null for one beforehand.
 */
const leastOf = (numbers: readonly number[]) => numbers.reduce((least, number) => Math.min(least, number))
const greatestOf = (numbers: readonly number[]) => numbers.reduce((greatest, number) => Math.max(greatest, number))

function medianOf(numbers: readonly number[]): number {
  const sorted = numbers.toSorted((one, other) => one - other)
  // Takes the one middle number or the two around the middle. Of [1, 3, 8, 9] it is `slice(1, 3)`,
  // so 3 and 8, which give 5.5; of [1, 3, 8] it is `slice(1, 2)`, so 3.
  const middle = sorted.slice((sorted.length - 1) >> 1, (sorted.length >> 1) + 1)
  return sumOf(middle) / middle.length
}

function ofNumbers(op: string, numbers: readonly number[]): number | null {
  if (numbers.length === 0) return null
  switch (op) {
    case 'median':
      return medianOf(numbers)
    case 'range':
      return greatestOf(numbers) - leastOf(numbers)
    case 'sum':
      return sumOf(numbers)
    case 'avg':
      return sumOf(numbers) / numbers.length
    case 'min':
      return leastOf(numbers)
    default:
      return greatestOf(numbers)
  }
}

/** One measure over rows. `numbers` are those that the measured field holds. */
export function measureValue(
  op: string,
  numbers: readonly number[],
  rowCount: number,
  rows: readonly PortalRow[],
  key: string | null,
): number | null {
  const values = rows.map(({ document }) => ownValue(document, key))
  const filled = () => values.filter(isFilled).length
  const percent = (count: number) => (rowCount === 0 ? null : (100 * count) / rowCount)
  switch (op) {
    case 'count':
      return rowCount
    case 'unique':
      // Compared as JSON text, because a `Set` would keep two objects with the same content apart.
      return key ? new Set(values.filter((value) => value != null && value !== '').map(jsonOf)).size : null
    case 'filled':
      return filled()
    case 'empty':
      return rowCount - filled()
    case 'percent_filled':
      return percent(filled())
    case 'percent_empty':
      return percent(rowCount - filled())
    default:
      return ofNumbers(op, numbers)
  }
}
