/*
 * Checks the counts that countedLanes puts on lanes, taken from the host or from rows, and when
 * countLanes reports a conflict. A row is a string that names its lanes.
 */
import { expect, test } from 'vitest'
import { countedLanes, countLanes, type LaneCounts, type ScopeLane } from './lane-counts'

const lane = (value: string, more: Partial<ScopeLane> = {}): ScopeLane => ({ value, ...more })
/**
 * The 99 is replaced by the sum of the other lanes, which is 2 because platform lanes are left
 * out.
 */
const LANES = [lane('all', { count: 99 }), lane('own', { count: 2 }), lane('platform_x', { count: 7 })]
const lanesOf = (row: string) => row.split('+')

// In the last case "own" has 2 and then 3. The later one wins, so "all" is 3 and not 5.
test.for<[string, readonly ScopeLane[], LaneCounts | undefined, (number | undefined)[]]>([
  ['counts of the host', LANES, undefined, [2, 2, 7]],
  ['one that is unknown', [...LANES, lane('team')], undefined, [undefined, 2, 7, undefined]],
  ['rows at hand', LANES, countLanes({ rows: ['own', 'own', 'other'], lanesOf }), [2, 2, 0]],
  ['rows under way', LANES, countLanes({ lanesOf }), [undefined, undefined, undefined]],
  ['no lane but all', [lane('all'), lane('own', { disabled: true })], countLanes({ rows: [], lanesOf }), [0, 0]],
  ['a lane that stands there twice', [...LANES, lane('own', { count: 3 })], undefined, [3, 2, 7, 3]],
])('%s', ([, lanes, counted, counts]) => {
  expect(countedLanes(lanes, counted).map(({ count }) => count)).toEqual(counts)
})

test('a record in two lanes makes every count wrong', () => {
  expect(countLanes({ rows: ['own', 'own+team'], lanesOf })).toEqual({ state: 'conflict' })
  // "all" is dropped before lanes are compared, which leaves one.
  expect(countLanes({ rows: ['all+own'], lanesOf })).toMatchObject({ state: 'ready' })
})
