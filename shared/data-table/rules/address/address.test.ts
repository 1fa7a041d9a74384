/*
 * Checks the way of a table's state into the address and back, and the rules around it. One helper
 * writes a state as short text, and the first tests use it on both sides of a reading, so that
 * they compare addresses and not objects. The others cover merging changes, telling typing from
 * other changes, links that carry a table's keys, and ids. Held ids outlive a single test, so
 * whoever holds one has to let go of it.
 */
import type { ColumnFilter } from '@quendal/data-table/rules/filters/column-filter'
import type { FilterLayer } from '@quendal/data-table/rules/filters/filter-layer'
import { describe, expect, test } from 'vitest'
import { automaticAddressId, freeAddressId, holdAddressId } from './address-ids'
import { carryTableState, changesTableState } from './carry-table-state'
import type { TableQueryState } from './query-state'
import { isTextChange, readTableState, tableStateParams, withChange } from './table-state'

/**
 * `START` has this same page size and sort, which is why it is written as the empty text.
 */
const DEFAULTS = { pageSize: 25, sort: { id: 'name', direction: 'asc' } } as const
const START: TableQueryState = {
  page: 1,
  pageSize: 25,
  search: '',
  searchMatchMode: 'contains',
  anyOf: '',
  layeredFilters: [],
  columnFilters: {},
  sort: DEFAULTS.sort,
}
const LAYER: FilterLayer = { id: 'l1', field: 'a', operator: 'contains', value: 'x' }
const OPEN: ColumnFilter = { kind: 'select', value: 'Open', values: ['Open'] }

/**
 * Drops empty values and the key prefix. Nothing is percent-encoded here, so a search for " ann"
 * stays "q= ann".
 */
function written(state: TableQueryState): string {
  const texts = Object.entries(tableStateParams(state, 'crm', DEFAULTS))
  return texts.flatMap(([key, text]) => (text ? [`${key.replace('table.crm.', '')}=${text}`] : [])).join('&')
}

describe('a state', () => {
  // Page size 0 has to be written, as it is not the same as none. In "a.b.desc" the direction
  // follows the last dot, since a column id may hold dots itself. `JSON.parse` makes "__proto__" a
  // key of the object's own, where a literal would set the prototype.
  test.for<[change: Partial<TableQueryState>, address: string]>([
    [{}, ''],
    [{ searchScope: 'all', columnFilters: { a: undefined } }, ''],
    [{ page: 2, pageSize: 0, search: ' ann' }, 'p=2&ps=0&q= ann'],
    [{ searchMatchMode: 'whole_words', searchScope: 'name', anyOf: 'x' }, 'match=whole_words&scope=name&any=x'],
    [{ sort: { id: 'a.b', direction: 'desc' } }, 'sort=a.b.desc'],
    [{ layeredFilters: [LAYER] }, `lf=${JSON.stringify([LAYER])}`],
    [
      {
        columnFilters: JSON.parse(
          `{"__proto__":${JSON.stringify(OPEN)},"constructor":{"kind":"boolean","value":true}}`,
        ),
      },
      `f={"__proto__":${JSON.stringify(OPEN)},"constructor":{"kind":"boolean","value":true}}`,
    ],
  ])('%o is written as "%s", and read again', ([change, address]) => {
    const state = { ...START, ...change }
    expect(written(state)).toBe(address)
    const params = new URLSearchParams(
      Object.entries(tableStateParams(state, 'crm', DEFAULTS)).flatMap(([key, text]) => (text ? [[key, text]] : [])),
    )
    // Texts are compared because a filter that is undefined leaves no trace in the address and
    // can't come back as a key.
    expect(written(readTableState(params, 'crm', DEFAULTS))).toBe(address)
  })

  // A value that doesn't fit falls back to the default: "p=0&p=7" doesn't go on to the 7, and a
  // sort needs a known direction. In lists each entry is judged alone, so one bad layer doesn't
  // cost its neighbour, and the unknown key `x` goes while its filter stays.
  test.for([
    ['p=-1&ps=1e9', ''],
    ['p=0&p=7&ps=12.5', ''],
    ['p=99999999999', ''],
    ['match=words&sort=name&sort=x.up', ''],
    ['lf={}&f=[]', ''],
    ['lf=[&f={', ''],
    [
      `lf=[1,${JSON.stringify(LAYER)},{"id":"","field":"a","operator":"drop","value":""}]`,
      `lf=[${JSON.stringify(LAYER)}]`,
    ],
    [
      `f={"a":{"kind":"select"},"b":${JSON.stringify(OPEN)},"c":{"kind":"date","preset":"soon"},"d":{"kind":"text","value":"","x":1}}`,
      `f={"b":${JSON.stringify(OPEN)},"d":{"kind":"text","value":""}}`,
    ],
  ])('of a stranger, %s, keeps what fits', ([address = '', kept]) => {
    // Cut at the first "=" only. The cases must not hold "&" within a value.
    const params = new URLSearchParams(
      address.split('&').map((part) => [`table.crm.${part.split('=')[0]}`, part.slice(part.indexOf('=') + 1)]),
    )
    expect(written(readTableState(params, 'crm', DEFAULTS))).toBe(kept)
  })
})

test('two changes that were made from one drawing both stay, and a new choice of rows begins at page 1', () => {
  const drawn = { ...START, page: 3, columnFilters: { a: OPEN, b: OPEN } }
  // Both changes are compared with `drawn`. The first takes out `a` and adds `c`; the second takes
  // out `b`. It has `a` just as drawn, so it doesn't bring `a` back, and it leaves `c` alone.
  const first = withChange(drawn, drawn, { ...drawn, columnFilters: { b: OPEN, c: OPEN } })
  const second = withChange(first, drawn, { ...drawn, search: 'x', columnFilters: { a: OPEN } })
  expect(second).toEqual({ ...drawn, page: 1, search: 'x', columnFilters: { a: undefined, b: undefined, c: OPEN } })
  // Another page size keeps page 3, and a page given along with a new search wins over page 1.
  expect(withChange(drawn, drawn, { ...drawn, pageSize: 50 }).page).toBe(3)
  expect(withChange(drawn, drawn, { ...drawn, search: 'x', page: 2 }).page).toBe(2)
})

test.for<[change: Partial<TableQueryState>, isText: boolean]>([
  [{}, false],
  [{ search: 'a', anyOf: 'b' }, true],
  [{ search: 'a', page: 1 }, true],
  [{ search: 'a', page: 2 }, false],
  [{ search: 'a', sort: null }, false],
  [{ layeredFilters: [{ ...LAYER, value: 'xy' }] }, true],
  [{ layeredFilters: [{ ...LAYER, operator: 'equals' }] }, false],
  [{ layeredFilters: [] }, false],
])('%o is typed: %s', ([change, isText]) => {
  // It starts at page 3, so that going to page 1 along with the text is a real change and still
  // counts as typing, while page 2 doesn't.
  const from = { ...START, page: 3, layeredFilters: [LAYER] }
  expect(isTextChange(from, { ...from, ...change })).toBe(isText)
})

test.for([
  ['/contacts/7#notes', '/contacts/7?table.crm.q=ann#notes'],
  ['/contacts/7?a=1&table.crm.q=bo', '/contacts/7?a=1&table.crm.q=bo'],
  ['contacts?', 'contacts?table.crm.q=ann'],
  ['https://orvek.example/x', 'https://orvek.example/x?table.crm.q=ann'],
  ['https://elsewhere.example/x', 'https://elsewhere.example/x'],
  ['//elsewhere.example/x', '//elsewhere.example/x'],
  ['mailto:ann@orvek.example', 'mailto:ann@orvek.example'],
  ['javascript:alert(1)', 'javascript:alert(1)'],
  ['#notes', '#notes'],
  ['https://', 'https://'],
])('the link %s carries a table as %s', ([href = '', carried]) => {
  // `row` and `window` are never carried, "table.crm2." is another table in spite of the like
  // beginning, and `other` is no table's key. A key that the link already has keeps its value.
  const params = new URLSearchParams('table.crm.q=ann&table.crm.row=7&table.crm.window=8&table.crm2.q=x&other=1')
  expect(carryTableState(href, params, 'crm', 'https://orvek.example/crm?table.crm.q=ann')).toBe(carried)
})

test.for([
  ['?applet=desk&table.crm.any=bo', true],
  ['?applet=desk&table.crm.q=ann&tab=2', false],
  ['?applet=desk', false],
  ['/contacts/7?table.crm.any=bo', false],
  ['https://elsewhere.example/crm?table.crm.any=bo', false],
] as const)('whether the link %s shows other rows in a table of its page: %s', ([href, changes]) => {
  // Only keys in the link are compared: one that lacks the search counts as no change, and neither
  // does `tab`, which is no table's key.
  expect(changesTableState(href, 'https://orvek.example/crm?applet=desk&table.crm.q=ann')).toBe(changes)
})

test('tables of one name get ids of their own', () => {
  expect(['orders', ' a b/c.ä_1- ', ' '].map(automaticAddressId)).toEqual(['orders', 'a-b-c--_1-', ''])
  const letGo = holdAddressId('orders')
  // This holds "orders-2", so the next free id is "orders-3". Once the first is let go, "orders"
  // is free again although the second is still held.
  const letGoOfSecond = holdAddressId(freeAddressId('orders'))
  expect(freeAddressId('orders')).toBe('orders-3')
  letGo()
  expect(freeAddressId('orders')).toBe('orders')
  letGoOfSecond()
})
