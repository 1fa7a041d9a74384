import { expect, test } from 'vitest'
import { parseStatsText } from './read-stats'

const NO_OBJECT = { error: 'Stats needs a JSON object with a `stats` array.' }
const NO_STATS = { error: 'Stats `stats` must be a non-empty array.' }

test.for<[string, object]>([
  [
    '```STATS\n{"title": "June", "stats": [{"name": "Guests", "amount": 12},]}\n```',
    { title: 'June', stats: [{ label: 'Guests', value: '12' }] },
  ],
  [
    '[{"label": "Rate", "count": 0, "hint": "per day"}]',
    { title: undefined, stats: [{ label: 'Rate', value: '0', hint: 'per day' }] },
  ],
  [
    '{"metrics": [{"label": "Income", "value": 8421.5, "prefix": "$", "changeType": "decrease"}]}',
    { stats: [{ value: '$8421.5', trend: 'down', hint: undefined }] },
  ],
  ['[7, null]', { stats: [] }],
  ['{"stats": []}', NO_STATS],
  ['{"title": "June"}', NO_STATS],
  ['"stats"', NO_OBJECT],
  ['{"stats": [', NO_OBJECT],
])('%j reads as %j', ([text, stats]) => {
  expect(parseStatsText(text)).toMatchObject(stats)
})

test.for<[string, string | undefined, string | undefined]>([
  ['-3%', undefined, 'down'],
  ['−3%', undefined, 'down'],
  ['+12', undefined, 'up'],
  ['12 ▲', undefined, 'up'],
  ['+5 ↓', undefined, 'down'],
  ['0', undefined, undefined],
  ['-3%', 'flat', 'flat'],
])('a change of %j with the trend %j goes %j', ([change, trend, shown]) => {
  expect(parseStatsText(JSON.stringify([{ change, trend }]))).toMatchObject({ stats: [{ trend: shown }] })
})
