import type { Db } from '../../connection/db'
import type { RestRequest } from '../../rest/client'
import { type AnyTable, qualified } from '../declarations'
import { assertColumnPath } from './column-names'

export interface ColumnOrder<Column extends string = string> {
  readonly column: Column
  /** The read's direction when absent. */
  readonly ascending?: boolean
  readonly nullsFirst?: boolean
}

export type Ordering<Column extends string = string> = Column | ColumnOrder<Column>
export type OrderBy<Column extends string = string> = Ordering<Column> | readonly Ordering<Column>[]

/** The named orderings, then the key's other columns as the tiebreak. */
export function orderingsOf(orderBy: OrderBy | undefined, key: readonly string[] = []): ColumnOrder[] {
  const named = [orderBy ?? []].flat().map((order) => (typeof order === 'string' ? { column: order } : order))
  const tiebreak = key.filter((column) => !named.some((order) => order.column === column))
  return [...named, ...tiebreak.map((column) => ({ column }))]
}

const keyWarned = new Set<string>()

/** The database refuses an order by a column outside the reader's grant, and the reader may be a visitor. */
export function readableKey(db: Db, table: AnyTable, key: readonly string[]): readonly string[] {
  const { anonColumns } = table
  if (db.role === 'service' || !anonColumns || (db.signedOut && db.signedOut() !== true)) return key
  const dropped = key.filter((column) => !anonColumns.includes(column))
  const name = qualified(table)
  if (dropped.length > 0 && !keyWarned.has(name)) {
    keyWarned.add(name)
    console.warn(
      `${name}: a visitor has no grant on ${dropped.join(',')}, so ties are not ordered; give the read an orderBy on a unique column`,
    )
  }
  return key.filter((column) => anonColumns.includes(column))
}

export function orderAll(door: string, query: RestRequest, list: readonly Ordering[], ascending = true): RestRequest {
  return orderingsOf(list).reduce((rows, order) => {
    assertColumnPath(door, order.column)
    return rows.order(order.column, { ascending: order.ascending ?? ascending, nullsFirst: order.nullsFirst })
  }, query)
}

/** Ends the order on the key, so that windows neither repeat nor skip a row. */
export function ordered(
  door: string,
  db: Db,
  query: RestRequest,
  table: AnyTable,
  orderBy?: OrderBy,
  ascending = true,
  tiebreakByKey = true,
): RestRequest {
  const named = orderingsOf(orderBy)
  const rest = orderingsOf(named, tiebreakByKey || named.length === 0 ? table.pk : []).slice(named.length)
  const tiebreak = readableKey(
    db,
    table,
    rest.map(({ column }) => column),
  )
  return orderAll(door, query, [...named, ...tiebreak], ascending)
}
