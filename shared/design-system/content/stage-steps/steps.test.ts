/*
 * Checks the arithmetic behind the steps without drawing them: which places a folded row shows,
 * and what states, percents and captions come from ordinary and odd numbers.
 */
import { expect, test } from 'vitest'
import { stageStates, stepsBarPercent } from '.'
import { stageCaption } from './step-words'
import { stepsWindow } from './steps-window'

/**
 * Writes a window as one line, with places from 1 and a run as its length: { from: 1, to: 4 }
 * becomes "+4".
 */
const shown = (...given: Parameters<typeof stepsWindow>) =>
  stepsWindow(...given)
    .map((entry) => (typeof entry === 'number' ? entry + 1 : `+${entry.to - entry.from + 1}`))
    .join(' ')

// The arguments are count, centre and maxVisible. In the fourth case 99 is held at the last place
// and 2.9 is raised to the least of 5, which leaves one stage between the ends.
test.for<[Parameters<typeof stepsWindow>, string]>([
  [[10, 5, 5], '1 +4 6 +3 10'],
  [[10, 0, 7], '1 2 3 4 +5 10'],
  [[10, 9, 7], '1 +5 7 8 9 10'],
  [[10, 99, 2.9], '1 +7 9 10'],
  [[10, Number.NaN, 5], '1 2 +7 10'],
  [[5, 2, 1], '1 2 3 4 5'],
  [[6, 3], '1 2 3 4 5 6'],
  [[6, 3, Number.NaN], '1 2 3 4 5 6'],
  [[0, 0, 5], ''],
])('%j shows %s', ([given, entries]) => {
  expect(shown(...given)).toBe(entries)
})

test('states, percents and captions', () => {
  expect([stageStates(3, 1), stageStates(2, 0, true), stageStates(2, 2)]).toEqual([
    ['done', 'current', 'open'],
    ['done', 'done'],
    ['done', 'done'],
  ])
  expect(
    [
      [1, 3],
      [9, 3],
      [-1, 3],
      [1, 0],
    ].map(([done = 0, total = 0]) => stepsBarPercent(done, total)),
  ).toEqual([33, 100, 0, 0])
  const caption = (...rest: [current: number, complete?: boolean]) => stageCaption(['Order', 'Pay'], ...rest)
  expect([caption(1), caption(-1), caption(Number.NaN), caption(2), caption(0, true)]).toEqual([
    'Step 2 of 2: Pay',
    'Step 1 of 2: Order',
    'Step 1 of 2: Order',
    'All 2 steps done',
    'All 2 steps done',
  ])
})
