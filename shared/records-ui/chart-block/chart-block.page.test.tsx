import '@quendal/design-system/styles.css'
import { scriptedSource } from '@quendal/records/testing/scripted-store'
import { registerKindHost } from '@quendal/rich-content/host'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { RecordsProvider } from '../reads'
import { ChartBlock, type MetricBlock } from '.'

const MARA = '2f1d1c5e-8f0b-4f2f-9d6a-1b2c3d4e5f60'
const row = (groups: object, count: number) => ({ groups, measures: { count }, row_count: count })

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
  ['not shared', { refused: 'no', sqlstate: '42501' }, 'Not shared with you'],
  ['a member from a stranger', { kind: 'constructor', rows: 'none' as never }, 'CountNo data yet'],
])('%s', async ([, block, text]) => {
  const { container } = await render(<ChartBlock block={block} />)
  expect(container.textContent).toBe(text)
})

test('a point is named after its record, and opens what lies behind it', async () => {
  const openRecords = vi.fn()
  onTestFinished(registerKindHost({ openRecords }))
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
  expect(openRecords).toHaveBeenCalledWith({
    tableId: 'orders',
    label: 'Orders · Mara',
    filter: { op: 'eq', args: [{ field: 'f1' }, { const: MARA }] },
  })
  await expect.element(page.getByRole('button', { name: 'No customer 1' })).toBeVisible()
})
