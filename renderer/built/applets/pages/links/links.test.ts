import { expect, test } from 'vitest'
import { resolvePlaceLink } from './place-link'
import { parseRecordsPath, recordsLinkHref } from './records-link'

const ID = '5b0ed4d4-4a2c-4d53-9a3a-2f0e7b1d9c11'
const TABLE = `/data/tables/${ID}`

test.for([
  [{ filter: { status: 'New' } }, '/kanban?group=status&filter=%7B%22status%22%3A%22New%22%7D'],
  [{ filter: { status: 'New', none: null }, as: 'list' }, '?filter=%7B%22status%22%3A%22New%22%7D'],
  [{ viewId: 'grid', label: ' Desk ', record: 'r' }, '?from=Desk&record=r'],
  [{ viewId: ID.toUpperCase() }, `/${ID}`],
] as const)('the address of a table with %j', ([options, rest]) => {
  expect(recordsLinkHref({ tableId: ID, ...options })).toBe(TABLE + rest)
})

test.for([
  ['/data/x', { tableId: 'x', view: null, dashboard: null }],
  ['/data/tables/x/kanban', { tableId: 'x', view: 'kanban', dashboard: null }],
  ['/data/tables/x/dashboards/d', { tableId: 'x', view: 'dashboards', dashboard: 'd' }],
  ['/data/tables/x/kanban/d', null],
  ['/data/tables/x/r', null],
  ['/data/tables', null],
  ['/data/%', null],
  ['/tasks/x', null],
] as const)('%s', ([path, place]) => expect(parseRecordsPath(path)).toEqual(place))

test.for([
  ['task', { id: ID }, `/tasks/${ID}`],
  [`/tasks/${ID}`, undefined, `/tasks/${ID}`],
  [`/data/tables/pick-lists/${ID}`, undefined, `/data/tables/pick-lists/${ID}`],
  [`${TABLE}/kanban?group=a`, undefined, `${TABLE}/kanban?group=a`],
  ['table', { tableId: ID, as: 'list' }, TABLE],
  ['/portal/messages/', undefined, '/portal/messages/'],
  ['portal', undefined, '/portal'],
  ['task', {}, 'A link to Task needs id.'],
  ['table', { tableId: 'orders' }, '"orders" is not the id of a table, so the link was not opened.'],
  ['table', { tableId: ID, colour: 1 }, "A records link doesn't take colour, so it was not opened."],
  [
    `${TABLE}?filter=[]`,
    undefined,
    `A records link's filter is {column: value} as JSON (e.g. {"status":"Booked"}), so the link was not opened.`,
  ],
  ['//evil.example', undefined, 'This link has no clear address, so it was not opened.'],
  ['/\\evil.example', undefined, 'This link has no clear address, so it was not opened.'],
  ['/nowhere', undefined, '"/nowhere" is not a page of the app or of a company site, so it was not opened.'],
  ['constructor', undefined, '"constructor" is not a place in the app with an address, so it was not opened.'],
  [' ', undefined, 'This link names no place in the app.'],
] as const)('%s with %j', ([place, options, expected]) => {
  const link = resolvePlaceLink(place, options)
  expect('error' in link ? link.error : link.href).toBe(expected)
})
