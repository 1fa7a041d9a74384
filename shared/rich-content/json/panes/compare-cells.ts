/*
 * Sorts table cells. A press on a column head moves the order through its states, and the
 * comparison picks its rule by what both values are. Missing values come first when rising and
 * last when falling, two numbers compare by value, two booleans put false before true, and
 * whatever is left compares as text.
 */
import { cachedCollator } from '@quendal/kit/format'
import { isExactNumber } from '../../source/json-text/format'
import { cellText } from './cells'

export interface CellOrder {
  readonly column: string
  readonly isRising: boolean
}

/** What a press on a column's head leads to: rising, falling, and then the rows' own order again. */
export function nextCellOrder(order: CellOrder | undefined, column: string): CellOrder | undefined {
  if (order?.column !== column) return { column, isRising: true }
  return order.isRising ? { column, isRising: false } : undefined
}

let collator: Intl.Collator | undefined

const isMissing = (value: unknown) => value === null || value === undefined
const isNumber = (value: unknown) => typeof value === 'number' || isExactNumber(value)
const WHOLE = /^-?\d+$/

function compareNumbers(one: string, other: string): number {
  // Two whole numbers go through BigInt, because as plain numbers 9007199254740993 and
  // 9007199254740992 would come out equal.
  if (WHOLE.test(one) && WHOLE.test(other)) {
    const [a, b] = [BigInt(one), BigInt(other)]
    return a < b ? -1 : Number(a > b)
  }
  // 1e999 and 2e999 both read as Infinity, whose difference is NaN; that becomes 0, a tie.
  return Number(one) - Number(other) || 0
}

export function compareCells(one: unknown, other: unknown, isRising: boolean): number {
  return isRising ? compareRising(one, other) : -compareRising(one, other)
}

function compareRising(one: unknown, other: unknown): number {
  if (isMissing(one) || isMissing(other)) return Number(isMissing(other)) - Number(isMissing(one))
  if (isNumber(one) && isNumber(other)) return compareNumbers(cellText(one), cellText(other))
  if (typeof one === 'boolean' && typeof other === 'boolean') return Number(one) - Number(other)
  collator ??= cachedCollator()
  return collator.compare(cellText(one), cellText(other))
}
