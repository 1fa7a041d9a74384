/*
 * Pins down how values of any shape become a short text, and how content that can be drawn is told
 * apart from data.
 */
import { createElement } from 'react'
import { expect, test } from 'vitest'
import { drawable, isCollectedValue, valueSummary } from './value-summary'

const circular: unknown[] = []
// The array contains itself, so a summary that followed every level would never end.
circular.push(circular)

// Repeated items are named once, and at most three are named. In the object with five entries the
// empty `e` is not counted, so "+1 more" stands for `d` alone.
test.for<[unknown, string]>([
  [undefined, ''],
  [0, '0'],
  [false, 'false'],
  [[], '0 items'],
  [[{}, null, []], '3 items'],
  [['a', 'a', 'b'], '3 items · a, b'],
  [[{ name: ' ' }, 7], '2 items · 7'],
  [[{ url: 'u', title: 'T' }], '1 item · T'],
  [['a', 'b', 'c', 'd', 'e'], '5 items · a, b, c…'],
  [{}, 'Empty'],
  [{ a: null, b: '' }, 'a, b — all empty'],
  [{ a: [1], b: {}, c: 'x', d: 4, e: [] }, 'a: 1 item · b: … · c: x · +1 more'],
  [circular, '1 item'],
])('%o is summarised as "%s"', ([value, summary]) => {
  expect(valueSummary(value)).toBe(summary)
})

test('what can be drawn is drawn, and data is told apart from it', () => {
  const drawn = ['3', ' of ', createElement('b', { key: 'b' }, 7)]
  expect([drawn, { a: 1 }, [{ name: 'x' }], circular].map(drawable)).toEqual([drawn, 'a: 1', '1 item · x', '1 item'])
  expect([null, 'a', 1, createElement('b', { key: 'b' }), [], {}].map(isCollectedValue)).toEqual([
    false,
    false,
    false,
    false,
    true,
    true,
  ])
})
