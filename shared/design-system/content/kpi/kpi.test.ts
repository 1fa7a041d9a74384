import { expect, test } from 'vitest'
import { goalPercent } from './goal'
import { kpiFixedColumns, kpiGridCountStyle } from './kpi-grid'
import { trendPoints } from './kpi-trend'

test.for([
  [30, 0, 100],
  [0, null, 0],
  [150, 100, 100],
  [49.6, 100, 50],
  [-5, 100, 0],
  [Number.NaN, 100, 0],
] as const)('%d of %s is %d %%', ([current, target, percent]) => {
  expect(goalPercent({ current, target })).toBe(percent)
})

test('a trend uses the height that its changes deserve', () => {
  expect(trendPoints([0, 1])).toEqual({ points: '0.0,18.0 64.0,2.0', isFlat: false })
  expect(trendPoints([100, 101])).toEqual({ points: '0.0,18.0 64.0,16.4', isFlat: false })
  expect(trendPoints([5, 5, 5])).toEqual({ points: '0.0,10.0 32.0,10.0 64.0,10.0', isFlat: true })
})

test('tiles are shared out evenly', () => {
  expect([3, 4, 7, 9].map((count) => Object.values(kpiGridCountStyle(count)))).toEqual([
    [0, 0],
    [4, 2],
    [7, 4],
    [0, 0],
  ])
  expect([1, 2, 3, 5, 6, undefined].map(kpiFixedColumns)).toEqual([1, 2, 3, 4, 3, 4])
})
