import type { AnyRow } from '../../rest/client'
import { type ColumnOrder, type OrderBy, orderingsOf } from '../rules/ordering'

/** The columns that rows must carry to be merged. */
export const mergeColumns = (orderBy: OrderBy | undefined, key: readonly string[]) => [
  ...new Set(orderingsOf(orderBy, key).map(({ column }) => column)),
]

function compareValues(a: unknown, b: unknown): number {
  if (a === b) return 0
  if (typeof a === 'string' && typeof b === 'string') return a.localeCompare(b)
  return Number((a as number) > (b as number)) - Number((a as number) < (b as number))
}

function compareBy(order: ColumnOrder, ascending: boolean, first: AnyRow, second: AnyRow): number {
  const a = first[order.column] ?? null
  const b = second[order.column] ?? null
  if (a !== null && b !== null) return ascending ? compareValues(a, b) : compareValues(b, a)
  if (a === b) return 0
  // PostgreSQL takes null for the greatest value.
  return (a === null) === (order.nullsFirst ?? !ascending) ? -1 : 1
}

/** The rows in the order that one read would have given them. */
export function sortLikeTheDatabase<Row extends AnyRow>(
  rows: readonly Row[],
  orderBy: OrderBy | undefined,
  key: readonly string[],
  ascending = true,
): Row[] {
  const orderings = orderingsOf(orderBy, key)
  return rows.toSorted((first, second) => {
    for (const order of orderings) {
      const result = compareBy(order, order.ascending ?? ascending, first, second)
      if (result !== 0) return result
    }
    return 0
  })
}
