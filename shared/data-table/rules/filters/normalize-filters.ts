import { withoutUndefined } from '@quendal/kit/without-undefined'
import type { ColumnFilter, ColumnFilterKind } from './column-filter'

/** In the order in which they are stored, so that equal filters are stored alike. */
const FIELDS: Readonly<Record<ColumnFilterKind, readonly string[]>> = {
  text: ['value', 'mode', 'negated'],
  select: ['value', 'values', 'negated'],
  boolean: ['value', 'negated'],
  number: ['min', 'max', 'negated', 'op'],
  date: ['preset', 'since', 'until', 'anchor'],
}

function normalizeFilter(filter: ColumnFilter): ColumnFilter {
  const fields = FIELDS[filter.kind].map((name) => [name, Reflect.get(filter, name)])
  return withoutUndefined({ kind: filter.kind, ...Object.fromEntries(fields) }) as unknown as ColumnFilter
}

/** The filters as views store them: without absent ones, each with the fields of its kind alone. */
export const normalizeColumnFilters = (
  filters: Readonly<Record<string, ColumnFilter | null | undefined>>,
): Readonly<Record<string, ColumnFilter>> =>
  Object.fromEntries(Object.entries(filters).flatMap(([id, filter]) => (filter ? [[id, normalizeFilter(filter)]] : [])))
