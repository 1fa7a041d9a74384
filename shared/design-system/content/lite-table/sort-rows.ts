import { hasValue, valueIn } from '@quendal/design-system/rows/column-value'
import { sortRows } from '@quendal/design-system/rows/sort-rows'
import { knownColumns, type LiteColumn, type SortDirection } from './columns'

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

/** The rows in the order of the sort. Those without a value come last in both directions. */
export function sortLiteRows<Row>(
  rows: readonly Row[],
  columns: readonly LiteColumn<Row>[],
  sort: LiteSort | null | undefined,
): readonly Row[] {
  const column = sort && knownColumns(columns).find(({ id }) => id === sort.id)?.column
  if (!column || !(column.sortValue || hasValue(column))) return rows
  return sortRows(rows, (row) => (column.sortValue ? column.sortValue(row) : valueIn(column, row)), sort.direction)
}
