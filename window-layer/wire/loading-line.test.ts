import { expect, test } from 'vitest'
import { loadingLineAt } from './loading-line'

test.for<[what: string, endedAt: number, shown: readonly number[]]>([
  ['comes at once', 200, []],
  ['takes a little longer', 400, [300, 500]],
  ['is slow', 2100, [300, 500, 1000, 2000]],
  ['never comes', Number.POSITIVE_INFINITY, [300, 500, 1000, 2000, 600_000]],
])('a line for a page that %s', ([, endedAt, shown]) => {
  const times = [0, 200, 300, 500, 1000, 2000, 600_000]
  expect(times.filter((time) => loadingLineAt(time, 0, endedAt) > 0)).toEqual(shown)
})

test('it goes on ever more slowly, and never arrives', () => {
  const parts = [300, 3000, 6000, 600_000].map((time) => loadingLineAt(time, 0, Number.POSITIVE_INFINITY))
  expect(parts).toEqual([0.075, 0.45, 0.675, 0.9])
})
