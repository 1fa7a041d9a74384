// 2,000 orders of two years, the same each time.
import type { TableColumn } from '@quendal/data-table/rules/columns/column'

/**
 * A null total is an order without an amount, which differs from 0. Region and notes use the empty
 * string for nothing.
 */
export interface Order {
  readonly id: string
  readonly client: string
  readonly status: string
  readonly total: number | null
  readonly placed: string
  readonly due: string
  readonly paid: boolean
  readonly region: string
  readonly notes: string
}

const CLIENTS = ['Acme', 'Bolt & Daughters', 'Cobalt Labs', 'Dune', 'Ember Bakery', 'Fjord', 'Grove', 'Harbor', 'Iris']
const STATUSES = ['Open', 'Packed', 'Shipped', 'Delivered', 'Returned']
const REGIONS = ['North', 'South', 'East', 'West', '']
const NOTES = ['', 'Call before delivery', 'Leave with the neighbours', 'Gift wrap, pricing agreed by phone']
const DAY_MS = 86_400_000
const FIRST_DAY = Date.UTC(2024, 0, 1)

/** A number below the limit. Neighbours don't look alike. */
const pick = (seed: number, limit: number) => Math.floor((Math.abs(Math.sin(seed * 12.9898) * 43_758.5453) % 1) * limit)
/**
 * An empty string in the list is a pick like any other. The fallback matters only for an empty
 * list, where the index is 0 and finds nothing.
 */
const among = (list: readonly string[], seed: number) => list[pick(seed, list.length)] ?? ''

/**
 * Everything derives from the position, without Math.random, so ids and values are equal on each
 * load. Ids run from SO-10001 to SO-12000. The day offset is 0 to 730, and 366 + 365 = 731 days
 * cover 2024 and 2025 exactly. The due date falls 3 to 32 days after placing and keeps only its
 * first ten characters, as in 2024-01-04. About one total in 40 is null; the others lie between 0
 * and 4,999.99.
 */
export const ORDERS: readonly Order[] = Array.from({ length: 2000 }, (_, at) => {
  const placed = FIRST_DAY + pick(at + 1, 731) * DAY_MS + pick(at + 5, 1440) * 60_000
  return {
    id: `SO-${10_001 + at}`,
    client: among(CLIENTS, at + 2),
    status: among(STATUSES, at * 3 + 1),
    total: pick(at + 9, 40) === 0 ? null : pick(at + 4, 500_000) / 100,
    placed: new Date(placed).toISOString(),
    due: new Date(placed + (3 + pick(at + 7, 30)) * DAY_MS).toISOString().slice(0, 10),
    paid: pick(at + 6, 3) > 0,
    region: among(REGIONS, at + 8),
    notes: among(NOTES, at * 7 + 3),
  }
})

/**
 * Shared by the other sections, which also look columns up by id. Total asks for descending as its
 * first sort direction; a column without that setting starts ascending in the filters section.
 */
export const ORDER_COLUMNS: readonly TableColumn<Order>[] = [
  { accessorKey: 'id', header: 'Order' },
  { accessorKey: 'client', header: 'Client' },
  { accessorKey: 'status', header: 'Status' },
  { accessorKey: 'total', header: 'Total', format: { id: 'currency' }, align: 'right', defaultSortDirection: 'desc' },
  { accessorKey: 'placed', header: 'Placed', format: { id: 'datetime' } },
  { accessorKey: 'due', header: 'Due', format: { id: 'date' } },
  { accessorKey: 'paid', header: 'Paid', format: { id: 'boolean' } },
  { accessorKey: 'region', header: 'Region' },
  {
    accessorKey: 'notes',
    header: 'Notes',
    sortable: false,
    sortRefusal: 'Notes are whole sentences, which have no order.',
  },
]
