import { refused, scriptedRecords } from '@quendal/records/testing/scripted-store'
import { expect, test } from 'vitest'
import { askPublicTotals } from './public-totals'

const door = { applet_id: 'a', alias: 'orders' }

test('totals for visitors come from the door that the applet opened', async () => {
  const { records, sent } = scriptedRecords({ applet_public_totals: [{ measures: { count: 2 }, row_count: 2 }] })
  const answer = await askPublicTotals(records, door, { measures: [{ op: 'count' }], splitMulti: true })
  expect(answer).toEqual({ ok: true, data: [{ groups: {}, measures: { count: 2 }, row_count: 2 }] })
  expect(sent).toMatchObject([
    {
      args: { p_door: door, p_group_by: [], p_bucket: null, p_filter: {}, p_limit: 200, p_split_multi: true },
      options: { schema: 'app' },
    },
  ])
})

test.for([
  ['a door that is closed', null, { code: 'door', detail: { reason: 'not_public' } }],
  ['a refusal', refused('42501'), { code: 'door' }],
  ['no answer', () => Promise.reject(new TypeError('Failed to fetch')), { code: 'unreachable' }],
] as const)('%s', async ([, answer, error]) => {
  const { records } = scriptedRecords({ applet_public_totals: answer as never })
  expect(await askPublicTotals(records, door, {})).toMatchObject({ ok: false, error })
})
