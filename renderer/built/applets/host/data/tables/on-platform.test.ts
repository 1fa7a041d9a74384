import type { AppletColumn, LabelledLink } from '@quendal/applets/contract'
import type { DataPort, DataPortResult, DataPortRow, RowsPage } from '@quendal/data/entity'
import type { StoreError } from '@quendal/data/types'
import { heardConsole } from '@quendal/kit/testing/console'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE, DEMO_TABLES } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import type { RecordsRealtime } from '@quendal/records/client/config'
import { doorsCalledBy, madeTable, recordsOnPlatform } from '@quendal/records/testing/on-platform'
import { expect, onTestFinished, test, vi } from 'vitest'
import { createDataPort } from '.'

const platform = await sharedPlatform()
const organizationId = DEMO_ORGANIZATIONS.northwind.id
const { orders, customers } = DEMO_TABLES

const feed = { listeners: [] as Parameters<RecordsRealtime['subscribeRecords']>[1][] }
const realtime: RecordsRealtime = {
  subscribeRecords(_table, listeners) {
    feed.listeners.push(listeners)
    return () => void feed.listeners.pop()
  },
}
const ada = await recordsOnPlatform(platform, DEMO_PEOPLE.ada, { realtime })
const jars = await madeTable(ada, {
  fields: [
    { key: 'how_many', label: 'How many', type: 'number' },
    { key: 'full', label: 'Full', type: 'checkbox' },
    { key: 'buyer', label: 'Buyer', type: 'relation', relation_target: customers.id },
    { key: 'about', label: 'About', type: 'entity_reference', allowed_types: ['project'], multi: true },
  ],
  rows: ['a', 'b', 'c'].map((name) => ({ name })),
})
const sourceOf = (tableId: string, label?: string) =>
  ({ kind: 'table', tableId, organizationId, ...(label && { label }) }) as const
const aliases = {
  jars: sourceOf(jars.table_id, 'Our jars'),
  [customers.id]: sourceOf(customers.id),
  buyers: sourceOf(customers.id),
  orders: sourceOf(orders.id),
  lost: sourceOf(crypto.randomUUID()),
}
const port = createDataPort({ client: ada, aliases })

/** The data of an answer, or its error. */
const said = async <Data>(answer: Promise<DataPortResult<Data>>) => {
  const result = await answer
  return result.ok ? result.data : result.error
}
const pageOf = async (...list: Parameters<DataPort['list']>) => (await said(port.list(...list))) as RowsPage

test('a row is written by the names that people use, and comes back with the names of its links', async () => {
  const [project] = await platform.control.sql<{ id: string; name: string }>(
    'select id, name from projects.projects where organization_id = $1 limit 1',
    [organizationId],
  )
  const [buyer] = (await pageOf('buyers', { where: [{ column: 'name', op: 'eq', value: 'Fjord Foods' }] })).rows
  const values = {
    _id: 'skipped',
    name: 7,
    'how many': '12',
    full: 'true',
    buyer: [{ token: 'record', id: buyer?._id, label: 'Fjord Foods' }],
    about: [{ token: 'project', id: project?.id }],
  }
  const row = (await said(port.create('jars', values))) as DataPortRow
  expect(row).toMatchObject({
    _version: 1,
    _organization_id: organizationId,
    name: '7',
    how_many: 12,
    full: true,
    buyer: [{ token: 'record', id: buyer?._id, label: 'Fjord Foods' }],
    about: [{ token: 'project', id: project?.id, label: project?.name }],
  })
  // The row as it was read can be written again, and an emptied field is empty.
  expect(await said(port.update('jars', row._id, { ...row, how_many: '' }, 1))).toMatchObject({
    ...row,
    how_many: null,
    _version: 2,
  })
  expect(await said(port.update('jars', row._id, { full: false }, 1))).toMatchObject({ code: 'stale_write' })

  expect(await said(port.archive('jars', row._id))).toBeUndefined()
  expect(await said(port.get('jars', row._id))).toBeNull()
  expect(await pageOf('jars', { archived: true, pageSize: 1 })).toMatchObject({
    rows: [{ _id: row._id, _version: 0, name: '7', _archived_by_name: expect.stringContaining('Ada') }],
    cursor: 'archived:1',
  })
  expect(await pageOf('jars', { archived: true, pageSize: 1 }, 'archived:1')).toMatchObject({ rows: [], cursor: null })
  expect(await said(port.restore('jars', row._id))).toBeUndefined()
  expect(await said(port.get('jars', row._id))).toMatchObject({ name: '7' })
})

test('when only an older row can be read after a write, it gets what was written', async () => {
  const { _id: made } = (await said(port.create('jars', { name: 'd', how_many: 13 }))) as DataPortRow
  const records = ada.inOrganization(organizationId)
  const before = await records.listKeyset({ table_id: jars.table_id, ids: [made], limit: 1 })
  const read = vi.spyOn(records, 'listKeyset').mockResolvedValue(before)
  onTestFinished(() => read.mockRestore())
  const tunnel = createDataPort({ client: records, aliases })
  expect(await said(tunnel.update('jars', made, { 'How many': 23 }, 1))).toMatchObject({
    name: 'd',
    how_many: 23,
    _version: 2,
  })
  await said(port.archive('jars', made))
})

test('a list goes on from its cursor, in the order and with the rows that were asked for', async () => {
  const options = {
    where: [{ column: 'Amount', op: 'gte', value: 900 }],
    sort: [{ column: 'amount', direction: 'desc' }],
    pageSize: 5,
  } as const
  const first = await pageOf('orders', options)
  const second = await pageOf('orders', options, first.cursor)
  const amounts = [...first.rows, ...second.rows].map(({ amount }) => Number(amount))
  expect(amounts).toEqual(amounts.toSorted((one, other) => other - one))
  expect(new Set([...first.rows, ...second.rows].map(({ _id }) => _id)).size).toBe(10)

  const sizes = [0, 2.9, 1000, Number.NaN].map(async (pageSize) => (await pageOf('orders', { pageSize })).rows.length)
  expect(await Promise.all(sizes)).toEqual([1, 2, 500, 50])
  expect(await pageOf('jars', { search: ' b ' })).toMatchObject({ rows: [{ name: 'b' }] })
})

const id = jars.id(0)
test.for<[what: string, ask: (port: DataPort) => Promise<DataPortResult<unknown>>, answer: unknown]>([
  ['an unknown alias', (on) => on.list('constructor'), 'This Applet has no data source called "constructor".'],
  ["another organization's rows", (on) => on.list('jars', { org: 'x' }), { rows: [], total: 0, cursor: null }],
  ['no row id', (on) => on.get('jars', 'undefined'), '"undefined" is not a row id.'],
  ['an update without its version', (on) => on.update('jars', id, {}), expect.stringMatching(/which version/)],
  ['an update on half a version', (on) => on.update('jars', id, {}, 1.5), expect.stringMatching(/which version/)],
])('%s is answered without a question to the store', async ([, ask, answer]) => {
  const doors = await doorsCalledBy(platform, async () => {
    const result = await ask(port)
    expect(result.ok ? result.data : result.error.message).toEqual(answer)
  })
  expect(doors).toEqual([])
})

test('rows that are asked for at once are read in one request, and each has its own answer', async () => {
  const ids = [jars.id(1), crypto.randomUUID(), jars.id(2), jars.id(1), jars.id(2).toUpperCase()]
  const doors = await doorsCalledBy(platform, async () => {
    const rows = await Promise.all(ids.map((id) => said(port.get('jars', id))))
    expect(rows).toMatchObject([{ name: 'b' }, null, { name: 'c' }, { name: 'b' }, { name: 'c' }])
  })
  expect(doors).toEqual(['read_records_keyset'])
})

test.for([
  [{ _custom: {} }, 'A custom table has no _custom fields; write its columns by their keys.'],
  [{ colour: 1 }, 'This table has no column "colour".'],
  [{ how_many: 'twelve' }, 'How many takes a number, and it was given a text'],
] as const)('%j is not written', async ([values, message]) => {
  expect(await said(port.create('jars', values))).toMatchObject({ message })
})

test('sources have their names and rights; a table that is named twice is listed once', async () => {
  const rights = { canCreate: true, canUpdate: true }
  expect(await said(port.sources())).toEqual([
    { alias: 'jars', label: 'Our jars', kind: 'table', ...rights },
    { alias: 'buyers', label: 'Customers', kind: 'table', ...rights },
    { alias: 'orders', label: 'Orders', kind: 'table', ...rights },
    { alias: 'lost', label: 'lost', kind: 'table' },
  ])
  const many = Object.fromEntries(Array.from({ length: 25 }, (_, index) => [`t${index}`, sourceOf(orders.id)]))
  expect(await doorsCalledBy(platform, createDataPort({ client: ada, aliases: many }).sources)).toEqual([])
  // What it doesn't wait for goes on behind it, so nothing is counted after this.
  const hasty = createDataPort({ client: ada, aliases, sourcesBudgetMs: 0 })
  expect(await said(hasty.sources())).toMatchObject([{ label: 'Our jars' }, { label: 'buyers' }, {}, {}])
})

test("columns name the applet's own source behind a link, and are read anew when the table's shape changes", async () => {
  const heard = vi.fn()
  const stop = port.subscribe('rows:jars', heard)
  expect(await said(port.columns('jars'))).toMatchObject([
    { key: 'name', title: true },
    { key: 'how_many', type: 'number' },
    { key: 'full' },
    { key: 'buyer', linksTo: customers.id, linksToSource: customers.id },
    { key: 'about' },
  ])
  expect(await doorsCalledBy(platform, async () => void (await port.columns('jars')))).toEqual([])
  async function changeShape() {
    feed.listeners[0]?.records(['x'])
    feed.listeners[0]?.shape()
    await port.columns('jars')
  }
  expect(await doorsCalledBy(platform, changeShape)).not.toEqual([])
  await expect.poll(() => heard.mock.calls).toEqual([[{ ids: ['x'] }], [{ ids: null, shape: true }]])
  stop()
  expect(feed.listeners).toEqual([])
})

test('totals are answered, and only row events can be heard', async () => {
  const question = { measures: [{ op: 'count' }] }
  expect(await said(port.aggregate('orders', question))).toMatchObject({ groups: [{ measures: { count: 2500 } }] })
  for (const event of ['rows:', 'rows:nothing', 'run:jars']) {
    expect(() => port.subscribe(event, () => {})).toThrow(`"${event}" is not an event this Applet's port carries.`)
  }
  const { warn } = heardConsole()
  const silent = createDataPort({ client: await recordsOnPlatform(platform, DEMO_PEOPLE.ada), aliases })
  for (const alias of ['jars', 'orders']) silent.subscribe(`rows:${alias}`, () => {})()
  expect(warn).toHaveLength(1)
})

test('a source is searched and sorted by the names that people read', async () => {
  const page = await pageOf('orders', { search: 'fjord', pageSize: 5 })
  expect(page.total).toBeGreaterThan(5)
  for (const { customer } of page.rows) expect(customer).toMatchObject([{ label: 'Fjord Foods' }])
  const columns = (await said(port.columns('orders'))) as readonly AppletColumn[]
  const status = columns.find(({ key }) => key === 'status')
  const labels = status?.choices?.map(({ label }) => label).toSorted() ?? []
  for (const [direction, label] of [
    ['asc', labels[0]],
    ['desc', labels.at(-1)],
  ] as const) {
    const [first] = (await pageOf('orders', { sort: [{ column: 'status', direction }], pageSize: 1 })).rows
    expect(status?.choices?.find(({ value }) => value === first?.status)?.label).toBe(label)
  }
  const [chosen] = (await pageOf('orders', { search: String(labels[0]), pageSize: 1 })).rows
  expect(status?.choices?.find(({ value }) => value === chosen?.status)?.label).toBe(labels[0])
})

test('labels that get no response stay as they were last read, and those that are refused are left out', async () => {
  let error: StoreError | null = null
  const { dataSource } = ada.config
  const client = await recordsOnPlatform(platform, DEMO_PEOPLE.ada, {
    dataSource: {
      ...dataSource,
      rpc: async (...asked: Parameters<typeof dataSource.rpc>) =>
        error && /label|words/.test(asked[0]) ? { data: null, error } : dataSource.rpc(...asked),
    },
  })
  const own = createDataPort({ client, aliases })
  const [project] = await platform.control.sql<{ id: string }>(
    'select id from projects.projects where organization_id = $1 limit 1',
    [organizationId],
  )
  const [buyer] = (await pageOf('buyers', { pageSize: 1 })).rows
  const values = { name: 'd', buyer: [buyer?._id], about: [{ token: 'project', id: project?.id }] }
  const made = (await said(own.create('jars', values))) as DataPortRow
  const labels = async () => {
    const { buyer, about } = (await said(own.get('jars', made._id))) as DataPortRow
    return [buyer, about].flatMap((links) => (links as LabelledLink[]).map(({ label }) => label))
  }
  const read = await labels()
  expect(read).toEqual([buyer?.name, expect.stringMatching(/./)])

  error = { code: '', message: 'Load failed' }
  expect(await labels()).toEqual(read)
  error = { code: '42501', message: 'Not for you.' }
  expect(await labels()).toEqual([null, null])
})
