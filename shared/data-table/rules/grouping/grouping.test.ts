/*
 * Follows grouping from rows to pages: first the order and labels of a single level, then nested
 * levels, and at last which heads and rows a page shows. Groups and pages are written as short
 * texts, so that order, counts and marks are compared in one go.
 */
import { expect, test } from 'vitest'
import { type GroupLevel, groupRowsByLevels, groupRowsByValue } from './group-rows'
import { groupingOf } from './grouping-of'
import { type GroupedEntry, pageGroupedRows } from './page-groups'

interface Order {
  readonly id: number
  readonly status?: unknown
  readonly client?: string
}

/**
 * Ids are the positions in the list.
 */
const rowsOf = (...statuses: unknown[]): Order[] => statuses.map((status, id) => ({ id, status }))
const byStatus = { columnId: 'status', readCell: ({ status }: Order) => status }
const byClient = { columnId: 'client', readCell: ({ client }: Order) => client }

// Each row holds a name, the statuses, the order and the expected labels with their counts. An
// undefined order falls back to ascending values. In the first row null, "", undefined and [] fall
// into one group of four.
test.for<[string, unknown[], string | undefined, string[]]>([
  [
    'empty values last, whatever the order',
    ['b', null, 'a', '', undefined, []],
    'value-desc',
    ['b 1', 'a 1', 'No value 4'],
  ],
  ['a text and a number are two values', ['10', 10, 9], 'value-asc', ['9 1', '10 1', '10 1']],
  ['equal counts as they came', ['b', 'a', 'a', 'b', 'c'], 'count-desc', ['b 2', 'a 2', 'c 1']],
  ['any other order as they came', ['b', 'c', 'a'], 'own', ['b 1', 'c 1', 'a 1']],
  ['a yes before a no', [true, false, true], 'count-desc', ['Yes 2', 'No 1']],
  ['names of an object’s own members', ['__proto__', 'constructor'], undefined, ['__proto__ 1', 'constructor 1']],
])('groups: %s', ([, statuses, order, expected]) => {
  const groups = groupRowsByValue({ ...byStatus, rows: rowsOf(...statuses), order })
  expect(groups.map(({ label, rows }) => `${label} ${rows.length}`)).toEqual(expected)
})

// "bad" makes the reader throw and shows as itself; null gets "" from it and shows as "Nothing".
test('a label that fails gives way to the value’s own, and an empty one to the label of the empty group', () => {
  const labelOf = (value: unknown) => {
    if (value === 'bad') throw new Error('no label')
    return value === null ? '' : `${value}!`
  }
  const groups = groupRowsByValue({ ...byStatus, rows: rowsOf('bad', 'good', null), labelOf, emptyLabel: 'Nothing' })
  expect(groups.map(({ label }) => label)).toEqual(['bad', 'good!', 'Nothing'])
})

const ORDERS: Order[] = [
  { id: 1, status: 'open', client: 'Ann' },
  { id: 2, status: 'open', client: 'Ann' },
  { id: 3, status: 'open', client: 'Bo' },
  { id: 4, status: 'shut', client: 'Ann' },
  { id: 5, status: 'shut', client: 'Cy' },
]
/**
 * Status is the outermost level, and the given ones lie inside it.
 */
const nested = (...levels: GroupLevel<Order>[]) =>
  // biome-ignore lint/suspicious/noThenProperty: it holds no function, so nobody takes it for a promise.
  groupRowsByLevels({ ...byStatus, rows: ORDERS, then: levels })

/**
 * Rows are written as their ids. A head has one ">" for each group around it, "…" if it began on
 * an earlier page and "+" if it is collapsed.
 */
const written = (entries: readonly GroupedEntry<Order>[]) =>
  entries
    .map((entry) =>
      entry.kind === 'row'
        ? entry.row.id
        : `${'>'.repeat(entry.level)}${entry.group.label}${entry.continued ? '…' : ''}${entry.collapsed ? '+' : ''}`,
    )
    .join(' ')

test('groups stand in the order of what people read, on each level', () => {
  // By code, the order would be Shipped, Open, Packed; by label it is Open, Packed, Shipped, so
  // sorting by the wrong one shows.
  const names: Readonly<Record<string, string>> = { s1: 'Shipped', s2: 'Open', s3: 'Packed' }
  const column = (id: 'status' | 'client') => ({
    id,
    accessorKey: id,
    editOptions: Object.entries(names).map(([value, label]) => ({ value, label })),
    sortValue: (order: Order) => names[String(order[id])],
  })
  // Every status meets both clients once, which makes six groups of one row. Client s1 comes first
  // in the data but must stand last, as Shipped.
  const rows = ['s1', 's2', 's3'].flatMap((status, id) => [
    { id, status, client: 's1' },
    { id: id + 3, status, client: 's3' },
  ])
  const grouping = groupingOf<Order>(rows, [column('status'), column('client')], ['status', 'client'])
  const groups = grouping && groupRowsByLevels(grouping)
  expect(groups?.map(({ label, ancestors }) => `${ancestors?.[0]?.label} ${label}`)).toEqual(
    ['Open', 'Packed', 'Shipped'].flatMap((status) => [`${status} Packed`, `${status} Shipped`]),
  )
})

test('at most three levels, each group with those around it', () => {
  // Three further levels are asked for, and the last is cut off: the key has three parts, not
  // four.
  const [first] = nested(byClient, byClient, byStatus)
  expect(first?.key).toBe('s:open>s:Ann>s:Ann')
  // Three of the orders are open, and two of those are Ann's.
  expect(first?.ancestors?.map(({ label, rows }) => [label, rows.length])).toEqual([
    ['open', 3],
    ['Ann', 2],
  ])
})

const TWO_LEVELS = nested(byClient)

// Each row holds the collapsed keys, the offset, the count and the page as text. Offset and count
// are in visible rows; heads take no place. From 1, two rows are the orders 2 and 3: "open" and
// "Ann" began at 0 and are continued, while "Bo" begins at 2 and isn't. With "s:shut>s:Ann"
// collapsed, its place is 3, just past a page of rows 0 to 2, so its head waits for the next page.
test.for<[string[], number, number, string]>([
  [[], 0, 2, 'open >Ann 1 2'],
  [[], 1, 2, 'open… >Ann… 2 >Bo 3'],
  [[], 2, 2, 'open… >Bo 3 shut >Ann 4'],
  [['s:open'], 0, 25, 'open+ shut >Ann 4 >Cy 5'],
  [['s:open>s:Ann'], 0, 1, 'open >Ann+ >Bo 3'],
  // Between two pages, the group shows on the one where its place falls.
  [['s:shut>s:Ann'], 0, 3, 'open >Ann 1 2 >Bo 3'],
  [['s:shut>s:Ann'], 3, 3, 'shut >Ann+ >Cy 5'],
  // After the last row, on the last page.
  [['s:shut'], 0, 3, 'open >Ann 1 2 >Bo 3 shut+'],
  [['s:open', 's:shut'], 0, 25, 'open+ shut+'],
  [['s:open', 's:shut'], 25, 25, ''],
])('collapsed %j, rows from %i, %i of them', ([collapsed, offset, count, expected]) => {
  expect(written(pageGroupedRows(TWO_LEVELS, new Set(collapsed), offset, count))).toBe(expected)
})
