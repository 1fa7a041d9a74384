import { caselessNumericCollator } from '@quendal/kit/format'
import { liteCellText } from './cell-text'
import { hasValue, knownColumns, type LiteColumn, type SortDirection, valueIn } from './columns'

export interface LiteSort {
  readonly id: string
  readonly direction: SortDirection
}

const opposite = (direction: SortDirection): SortDirection => (direction === 'asc' ? 'desc' : 'asc')

/** The sort after a press on a header: the column's first direction, then the other, then none. */
export function nextLiteSort(
  sort: LiteSort | null | undefined,
  id: string,
  first: SortDirection = 'asc',
): LiteSort | null {
  if (sort?.id !== id) return { id, direction: first }
  return sort.direction === first ? { id, direction: opposite(first) } : null
}

interface SortKey {
  readonly value: unknown
  readonly text: string
}

const order = (one: number, other: number) => Number(one > other) - Number(one < other)

function compareLiteKeys(one: SortKey, other: SortKey): number {
  const [a, b] = [one.value, other.value]
  if (typeof a === 'number' && typeof b === 'number') return order(a, b)
  if (typeof a === 'boolean' && typeof b === 'boolean') return order(Number(a), Number(b))
  if (a instanceof Date && b instanceof Date) return order(a.getTime(), b.getTime())
  return caselessNumericCollator.compare(one.text, other.text)
}

/** No number and no date either, which nothing can be compared with. */
const isEmptyKey = (value: unknown) =>
  value === null || value === undefined || value === '' || Number.isNaN(value instanceof Date ? value.getTime() : value)

/** The rows in the order of the sort. Those without a value come last in both directions. */
export function sortLiteRows<Row>(
  rows: readonly Row[],
  columns: readonly LiteColumn<Row>[],
  sort: LiteSort | null | undefined,
): readonly Row[] {
  const column = sort && knownColumns(columns).find(({ id }) => id === sort.id)?.column
  if (!column || !(column.sortValue || hasValue(column))) return rows
  const keyed = rows.map((row) => {
    const value = column.sortValue ? column.sortValue(row) : valueIn(column, row)
    return { row, key: { value, text: liteCellText(value) }, isEmpty: isEmptyKey(value) }
  })
  const sign = sort.direction === 'desc' ? -1 : 1
  const [filled, empty] = [keyed.filter(({ isEmpty }) => !isEmpty), keyed.filter(({ isEmpty }) => isEmpty)]
  filled.sort((one, other) => sign * compareLiteKeys(one.key, other.key))
  return [...filled, ...empty].map(({ row }) => row)
}
