/*
 * Renders `ChartBlock` in a real browser and compares the words that a reader gets. The first
 * tests pass bare blocks with no provider, so nothing is looked up. The later ones wrap it in
 * `RecordsProvider` with a scripted source whose answers supply fields and names, and then poll,
 * because names arrive after the first drawing.
 */
import '@quendal/design-system/styles.css'
import { scriptedSource } from '@quendal/records/testing/scripted-store'
import { registerKindHost } from '@quendal/rich-content/host'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { RecordsProvider } from '../reads'
import { ChartBlock, type MetricBlock } from '.'

const MARA = '2f1d1c5e-8f0b-4f2f-9d6a-1b2c3d4e5f60'
/**
 * `count` serves both as the measure and as the number of records, so a row of 3 has the value 3
 * and stands for 3 records.
 */
const row = (groups: object, count: number) => ({ groups, measures: { count }, row_count: count })

// `textContent` joins all parts without spaces, so "Count3Goal5" is the caption, the value, the
// label of the goal and its amount. The average shows a dash for two rows, as two averages can't
// be added up, but still counts 1 + 2 = 3 records. Blocks cast to `never` stand for stored values
// that break the types.
test.for<[string, MetricBlock, string]>([
  ['a number without records', { kind: 'number', rows: [row({}, 0)] }, 'CountNo records yet'],
  ['no rows', { kind: 'number', rows: [] }, 'CountNo data yet'],
  [
    'an average has no total',
    { kind: 'number', measures: [{ op: 'avg', key: 'x' }], rows: [row({}, 1), row({}, 2)] },
    'Average x–from 3 records',
  ],
  [
    'stuck',
    { kind: 'stuck' },
    'Not moving14 daysNothing has sat still this long. This metric goes quiet when the work is moving.',
  ],
  [
    'a goal without a name',
    { kind: 'number', rows: [row({}, 3)], target: { value: 5, label: null as never } },
    'Count3Goal5',
  ],
  [
    'an exact sum, which the database sends as a text',
    { kind: 'number', measures: [{ op: 'sum', key: 'x' }], rows: [{ measures: { sum_x: '1250.50' }, row_count: 2 }] },
    'Total x1,250.5from 2 records',
  ],
  ['not shared', { refused: 'no', sqlstate: '42501' }, 'Not shared with you'],
  [
    'a member from a stranger',
    { kind: 'constructor', title: 5, measures: [null], rows: 'none' } as never,
    'CountNo data yet',
  ],
])('%s', async ([, block, text]) => {
  const { container } = await render(<ChartBlock block={block} />)
  expect(container.textContent).toBe(text)
})

// "Repairs by stage" already names the table, and then a plain count goes without saying. "By
// stage" does not, so the name of the table and "Count" are written around it.
test.for([
  ['Repairs by stage', 'Repairs by stage'],
  ['By stage', 'RepairsBy stageCount'],
])('a chart called %j says each thing once', async ([title, caption]) => {
  const block = { title, group_by: ['stage'], rows: [row({ stage: 'ready' }, 1)] }
  const { container } = await render(<ChartBlock block={block} tableName="Repairs" />)
  expect(container.querySelector('figcaption')?.textContent).toBe(caption)
})

test('a point is named after its record, and opens what lies behind it', async () => {
  const openRecords = vi.fn()
  onTestFinished(registerKindHost({ openRecords }))
  // The field has an id besides its key. Rows are grouped by the key `customer`, but the filter
  // expected below names the id `f1`.
  const fields = [
    { id: 'f1', data: { key: 'customer', label: 'Customer', type: 'relation', relation_target: 'people' } },
  ]
  const { dataSource } = scriptedSource({
    applicable_fields: fields,
    relation_words_many: [{ record_id: MARA, words: 'Mara' }],
  })
  const block = {
    title: 'Orders',
    group_by: ['customer'],
    rows: [row({ customer: MARA }, 3), row({ customer: null }, 1)],
  }
  await render(
    <RecordsProvider config={{ dataSource, organizationId: 'org', actor: { actor: 'user' } }}>
      <ChartBlock block={block} subject="orders" />
    </RecordsProvider>,
  )
  await page.getByRole('button', { name: 'Mara 3' }).click()
  // The label joins the title and the name of the point, while the filter holds the raw id. A
  // filter by "Mara" would also match others of that name.
  expect(openRecords).toHaveBeenCalledWith({
    tableId: 'orders',
    label: 'Orders · Mara',
    filter: { op: 'eq', args: [{ field: 'f1' }, { const: MARA }] },
  })
  await expect.element(page.getByRole('button', { name: 'No customer 1' })).toBeVisible()
})

test('once the names have come, no line of a stage table stays without one', async () => {
  // The test holds the answer back itself, so the state before the names is certain to be seen and
  // not a matter of timing.
  const names = Promise.withResolvers<object[]>()
  // `replace` with a text changes the first match only, which gives three ids that differ in their
  // first digit.
  const ids = [MARA, MARA.replace('2f', '3f'), MARA.replace('2f', '4f')]
  const { dataSource } = scriptedSource({
    applicable_fields: [
      { id: 'f1', data: { key: 'customer', type: 'relation', relation_target: 'people' } },
      { id: 'f2', data: { key: 'status', type: 'list', format: 'status' } },
    ],
    relation_words_many: () => names.promise,
  })
  const rows = ids.map((customer) => row({ customer, status: 'open' }, 1))
  const { container } = await render(
    <RecordsProvider config={{ dataSource, organizationId: 'org', actor: { actor: 'user' } }}>
      <ChartBlock block={{ kind: 'table', group_by: ['customer', 'status'], rows }} subject="stages" />
    </RecordsProvider>,
  )
  const lines = () => [...container.querySelectorAll('tbody th')].map(({ textContent }) => textContent)
  // Polling for the three dots must come before `resolve`; otherwise the test would pass without a
  // waiting state.
  await expect.poll(lines).toEqual(['…', '…', '…'])
  names.resolve(ids.map((record_id, place) => ({ record_id, words: `Mara ${place}` })))
  await expect.poll(lines).toEqual(['Mara 0', 'Mara 1', 'Mara 2'])
})

// Four ids from one pattern, each with another first digit, stand for four cases: a task with a
// label, a task whose label is null, a choice that was deleted, and an id that no answer mentions.
test('platform items and choices that are gone have names too, and what has none is not waited for', async () => {
  const [task, hidden, gone, lost] = ['1', '2', '3', '4'].map((digit) => MARA.replace('2', digit))
  const { dataSource } = scriptedSource({
    applicable_fields: [
      { id: 'f1', data: { key: 'about', type: 'relation', config: { allowed_types: ['task'] } } },
      { id: 'f2', data: { key: 'state', type: 'list', public_choices: [{ key: 'open', label: 'Open' }] } },
    ],
    link_labels: [
      { token: 'task', id: task, label: 'Call Mara' },
      { token: 'task', id: hidden, label: null },
    ],
    field_options: [{ id: gone, label: 'Parked', deleted_at: '2026-01-01' }],
  })
  // The null label and the unknown id both end as the first eight characters of the id, "2f1d1c5e"
  // and "4f1d1c5e". The deleted choice keeps its name "Parked", and a missing link reads "Not
  // set".
  const rows = [
    row({ about: { token: 'task', id: task }, state: 'open' }, 1),
    row({ about: { token: 'task', id: hidden }, state: gone }, 1),
    row({ about: null, state: lost }, 1),
  ]
  const { container } = await render(
    <RecordsProvider config={{ dataSource, organizationId: 'org', actor: { actor: 'user' } }}>
      <ChartBlock block={{ kind: 'donut', group_by: ['about', 'state'], rows }} subject="gone" />
    </RecordsProvider>,
  )
  const labels = () => [...container.querySelectorAll('tbody th')].map(({ textContent }) => textContent)
  await expect.poll(labels).toEqual(['Call Mara · Open', '2f1d1c5e · Parked', 'Not set · 4f1d1c5e'])
})
