import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { filterKindForFormat, isDated } from '@quendal/data-table/rules/filters/filter-kind'
import { isFiniteNumber } from '@quendal/kit/unknown-value'

export type ColumnDrillKind = 'number' | 'time' | 'boolean' | 'text'

export const isAbsent = (value: unknown): boolean => value === null || value === undefined || value === ''

const isText = (value: unknown) => typeof value === 'string' || isFiniteNumber(value)

/** What a drill can do with a column: measure it, or group by it. Nothing for a column whose values are of many kinds. */
export function columnDrillKind<Row>(
  { format, filter, editable }: TableColumn<Row>,
  values: readonly unknown[],
): ColumnDrillKind | undefined {
  const formatKind = filterKindForFormat(format?.id)
  if (formatKind === 'number') return 'number'
  if (formatKind === 'date') return 'time'
  if (formatKind === 'boolean' || filter === 'boolean') return 'boolean'
  if (filter === 'number' || editable === 'number') return 'number'
  if (filter === 'date') return 'time'
  const present = values.filter((value) => !isAbsent(value))
  if (present.length === 0) return filter === 'select' ? 'text' : undefined
  if (present.every(isFiniteNumber)) return 'number'
  if (present.every((value) => typeof value === 'boolean')) return 'boolean'
  if (present.every(isDated)) return 'time'
  return present.every(isText) ? 'text' : undefined
}

/** A midnight at the end of a text is how a column of moments holds a day. */
const MIDNIGHT = /T00:00(?::00(?:\.0+)?)?(?:Z|[+-]00:?00)?$/

export const carriesClock = (value: unknown): boolean =>
  value instanceof Date || (typeof value === 'string' && value.length > 10 && !MIDNIGHT.test(value))
