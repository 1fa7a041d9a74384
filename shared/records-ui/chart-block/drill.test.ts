/*
 * Pins down the filter tree behind a chart point: the block's own filter first, then the
 * comparison window, then the point's groups. The helpers build the expected nodes with translated
 * ids, so a key that is passed on untranslated fails the match.
 */
import { expect, test } from 'vitest'
import { drillFilter } from './drill'

const idOf = (key: string) => `id-${key}`
const equals = (field: string, value: unknown) => ({ op: 'eq', args: [{ field: `id-${field}` }, { const: value }] })
const within = (field: string, from: string, to: string) => ({
  op: 'within',
  args: [{ field: `id-${field}` }, { const: { from, to } }],
})

test('a point stands for its group within what the block already asked', () => {
  const block = {
    filter: { city: 'Porto', created_at: { from: '2026-01-01' } },
    bucket: { key: 'created_at', by: 'month' },
  } as const
  // `created_at_month` must lead back to `created_at` and widen to the whole of May. Both cities
  // stay, as a map by field would let Faro replace Porto.
  expect(drillFilter(block, { created_at_month: '2026-05-01T00:00:00Z', status: null, city: 'Faro' }, idOf)).toEqual({
    op: 'and',
    args: [
      equals('city', 'Porto'),
      { op: 'within', args: [{ field: 'id-created_at' }, { const: { from: '2026-01-01' } }] },
      within('created_at', '2026-05-01T00:00:00Z', '2026-06-01T00:00:00Z'),
      { op: 'empty', args: [{ field: 'id-status' }] },
      equals('city', 'Faro'),
    ],
  })
})

test('one condition stands alone, and none is no filter', () => {
  expect(drillFilter({}, { city: 'Faro' }, idOf)).toEqual(equals('city', 'Faro'))
  const link = { token: 'client', id: 'c1' }
  expect(drillFilter({}, { client: link }, idOf)).toEqual(equals('client', link))
  expect(drillFilter({}, {}, idOf)).toBeUndefined()
  const compare = { key: 'paid_at', window: { from: '2026-05-01', to: '2026-06-01' } }
  expect(drillFilter({ compare }, {}, idOf)).toEqual(within('paid_at', '2026-05-01', '2026-06-01'))
})
