import { scriptedRecords } from '@quendal/records/testing/scripted-store'
import { expect, test } from 'vitest'
import { declareFields, declareTable, ensureTable, fieldSpecOf, tableSlug, tableSpecOf } from '.'

test.for<[name: string, slug: string]>([
  ['Customer Orders (2026)!', 'customer_orders_2026'],
  ['Café', 'caf'],
  ['2026', '2026'],
  [' ', 'table'],
  [`${'a'.repeat(47)} b`, `${'a'.repeat(47)}_`],
])('%j has the slug %s', ([name, slug]) => expect(tableSlug(name)).toBe(slug))

test('names without Latin letters have slugs of their own', () => {
  const slugs = ['Заказы', 'Клиенты', 'Заказы 2026', 'Клиенты 2026', '注文', '!!!', '???'].map(tableSlug)
  expect(new Set(slugs).size).toBe(slugs.length)
  for (const slug of slugs) expect(slug).toMatch(/^table_[\da-f]{8}$/)
  expect(tableSlug(' ЗАКАЗЫ')).toBe(slugs[0])
})

test('a table gets what every new one gets, and what is said of it', () => {
  expect(tableSpecOf({ name: 'Orders', description: ' ', platformOwned: false, codeDepends: true })).toEqual({
    name: 'Orders',
    slug: 'orders',
    type: 'entity',
    label_singular: 'Orders',
    label_plural: 'Orders',
    display: 'list',
    weight: 'light',
    ordered: false,
    row_order: 'manual',
    title_field: 'title',
    retention_days: 365,
    agent_writable: true,
    default_sort: [{ field: 'title', direction: 'asc' }],
    kept_by_the_app: false,
  })
  const fields = [{ key: 'a' }, { key: 'b' }]
  expect(tableSpecOf({ name: 'x', fields, titleField: 'b' })).toMatchObject({
    default_sort: [{ field: 'b', direction: 'asc' }],
  })
  expect(tableSpecOf({ name: 'x', fields, unsorted: true, typedTable: 't', codeDepends: true })).toMatchObject({
    default_sort: [],
    app_table: 't',
    code_depends: true,
  })
})

test.for([
  [{ type: 'String', config: { multiline: true } }, { type: 'long_text' }],
  [{ type: 'String' }, { type: 'string', sort: 100, required: false, multi: false }],
  [{ optionsTableId: 'o', config: { a: 1 } }, { config: { a: 1, options_table_id: 'o' } }],
  [{ unique: true }, { rules: [{ kind: 'unique' }] }],
  [{ type: 'text', declaration: { type: 'rollup' } }, { type: 'rollup' }],
])('%j', ([field, spec]) => expect(fieldSpecOf({ key: 'k', ...field })).toMatchObject({ key: 'k', ...spec }))

test('what the store answers is passed on, and nothing is sent without need', async () => {
  const { records, argsOf, doors } = scriptedRecords({
    table_create: { table_id: 't', home_id: 'h' },
    table_ensure: { table_id: 't', home_id: null, created: false, drift: [] },
  })
  expect(await declareTable(records, { name: 'Orders' })).toEqual({ ok: true, data: 't', homeId: 'h' })
  expect(argsOf('table_create')).toMatchObject([
    { p_spec: { fields: [{ name: 'title' }] }, p_fields: [{ key: 'title', label: 'Title', sort: 10 }] },
  ])
  expect(await ensureTable(records, { name: 'Orders', homeId: 'h' })).toMatchObject({ data: 't', created: false })
  expect(argsOf('table_ensure')).toMatchObject([{ p_spec: { home_id: 'h', fields: [{ key: 'title' }] } }])

  const before = doors().length
  expect(await declareFields(records, 't', [])).toEqual({ ok: true, data: 't' })
  expect(await ensureTable(records, { name: 'Orders', sensitivity: '' })).toMatchObject({
    ok: false,
    error: { code: 'invalid_argument' },
  })
  expect(doors()).toHaveLength(before)
})
