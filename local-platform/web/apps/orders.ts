/*
 * Adds up the orders for the app pages with one statement that returns a single JSON object. The
 * statement first gathers the orders and customers that are not deleted, then builds each part of
 * Orders from them. readOrders runs it in the name of one person and hands the object on
 * unchecked, so the keys in the SQL and the fields of Orders must be changed together.
 */
import type { Database } from '../../database'
import { DEMO_TABLES } from '../../demo'

interface Sum {
  readonly orders: number
  readonly worth: number
}

export interface Orders {
  /**
   * Counts by status name. Orders without a known status are left out.
   */
  readonly statuses: Readonly<Record<string, number>>
  /**
   * At most twelve, the latest day first and orders without a day last. `customer` is null when
   * the customer was deleted.
   */
  readonly newest: readonly {
    readonly name: string
    readonly customer: string | null
    readonly status: string | null
    readonly amount: number | null
  }[]
  /**
   * Highest worth first. A customer without orders does not appear.
   */
  readonly customers: readonly (Sum & { readonly name: string; readonly city: string | null })[]
  /** Counted back from today, as a year that has just begun would have next to none. */
  readonly quarters: readonly (Sum & { readonly name: string })[]
  readonly month: Sum
}

/**
 * Shared by every part that yields a Sum. sum over no rows is null, so coalesce makes it 0; count
 * is 0 by itself.
 */
const SUM = `'orders', count(*), 'worth', coalesce(sum(amount), 0)`

/**
 * Dates subtract to whole days and the division drops the rest, so an order from 100 days ago
 * falls in group 1 (100 / 92). A future day counts as 0, and least puts everything from 276 days
 * back into group 3. Ids are compared as text, so a malformed one in the data matches nothing
 * instead of failing a cast. Grouping by c.id keeps customers of the same name apart.
 */
const STATEMENT = `with orders as (
    select o.place, o.data ->> 'name' as name, (o.data ->> 'amount')::numeric as amount,
      (o.data ->> 'ordered_on')::date as day, o.data ->> 'customer' as customer_id, status.data ->> 'name' as status
    from store.records o left join store.records status on status.id::text = o.data ->> 'status'
    where o.table_id = $1 and o.deleted_at is null
  ), customers as (
    select id::text, data ->> 'name' as name, data ->> 'city' as city from store.records
    where table_id = $2 and deleted_at is null
  )
  select jsonb_build_object(
    'statuses', (select coalesce(jsonb_object_agg(status, count), '{}')
      from (select status, count(*) from orders where status is not null group by 1) counted),
    'newest', (select coalesce(jsonb_agg(newest), '[]') from (
      select o.name, c.name as customer, status, amount from orders o left join customers c on c.id = customer_id
      order by day desc nulls last, o.name desc limit 12) newest),
    'customers', (select coalesce(jsonb_agg(sums order by sums -> 'worth' desc), '[]') from (
      select jsonb_build_object('name', c.name, 'city', city, ${SUM}) as sums
      from customers c join orders on c.id = customer_id group by c.id, c.name, city) customers),
    'quarters', (select coalesce(jsonb_agg(sums order by begin), '[]') from (
      select min(day) as begin, jsonb_build_object('name', to_char(min(day), 'FMMonth FMDD, YYYY'), ${SUM}) as sums
      from orders where day is not null group by least(greatest(now()::date - day, 0) / 92, 3)) quarters),
    'month', (select jsonb_build_object(${SUM}) from orders where day > now()::date - 30)) as facts`

/** What Northwind's orders add up to, from the rows with which the compiled Order Desk works. */
export async function readOrders(database: Database, personId: string): Promise<Orders> {
  const caller = { role: 'authenticated', claims: { sub: personId } } as const
  // The order of the parameters matters: $1 is the orders table, $2 the customers.
  const { orders, customers } = DEMO_TABLES
  const { rows } = await database.as(caller, 'read', (transaction) =>
    transaction.query<{ facts: Orders }>(STATEMENT, [orders.id, customers.id]),
  )
  // The outer select has no table and yields one row even without orders, with empty lists and
  // zeros. No row therefore means a failure, not an empty shop.
  if (!rows[0]) throw new Error('The orders could not be added up.')
  return rows[0].facts
}
