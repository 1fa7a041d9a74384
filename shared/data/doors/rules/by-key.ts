import type { ColumnOf, Filters, FilterValue } from '../../rest/client'
import { type AnyTable, qualified } from '../declarations'

/** The value of a row's key, or the value of each column of a key that has several. */
export type RowKey<Row = Record<string, unknown>> =
  string | number | { readonly [Column in ColumnOf<Row>]?: FilterValue }

export function byPk<Query extends Filters>(query: Query, table: AnyTable, id: RowKey<never>): Query {
  const isWhole = typeof id !== 'object'
  if (isWhole && table.pk.length <= 1) return query.eq(table.pk[0] ?? 'id', id)
  if (table.pk.length === 0) {
    throw new Error(`${qualified(table)} has no key of its own: address one row by its id, not by key columns`)
  }
  return table.pk.reduce((rows, column) => {
    const value = isWhole ? undefined : id?.[column]
    // Sent on, it would be compared as the word "undefined".
    if (value === undefined) throw new Error(`${qualified(table)}: the key names no value for ${column}`)
    return rows.eq(column, value)
  }, query)
}
