/*
 * Checks that elements can be kept when only their handlers changed and still call the newest
 * ones, and that four other differences make a new toolbar. `toolbar` creates a new button at each
 * call, so a match can't come from identity.
 */
import { createElement } from 'react'
import { expect, test, vi } from 'vitest'
import { sameElementOptions, stabilizeElementOptions } from './stable-elements'

const toolbar = (onClick: () => void, more = {}) => ({
  title: 'Orders',
  actions: [createElement('button', { key: 'a', type: 'button', onClick, ...more }, 'Add')],
})

test('the former elements call the latest functions', () => {
  const [first, second] = [vi.fn(), vi.fn()]
  const handlers = new Map()
  const given = toolbar(first)
  const stable = stabilizeElementOptions(given, handlers)
  const latest = sameElementOptions(given, toolbar(second))
  // The map has one entry, under '/actions/0/onClick'. Setting it redirects the function that
  // already sits inside `stable`.
  for (const [place, handler] of latest ?? []) handlers.set(place, handler)
  stable.actions[0]?.props.onClick()
  expect([first.mock.calls.length, second.mock.calls.length, stable.title]).toEqual([0, 1, 'Orders'])
})

/**
 * `render` isn't named like a handler, so it is compared by identity and a new function counts as
 * a difference.
 */
const draws = { render: () => null }
test.for([
  ['another text', toolbar(vi.fn()), { ...toolbar(vi.fn()), title: 'New' }],
  ['a function that draws', toolbar(vi.fn(), draws), toolbar(vi.fn(), { render: () => null })],
  [
    'another key',
    toolbar(vi.fn()),
    { ...toolbar(vi.fn()), actions: [createElement('button', { key: 'b', type: 'button' }, 'Add')] },
  ],
  ['one more member', toolbar(vi.fn()), { ...toolbar(vi.fn()), search: undefined }],
] as const)('%s is another toolbar', ([, one, other]) => {
  expect(sameElementOptions(one, other)).toBeUndefined()
})

test('what holds no function is left as it is', () => {
  const plain = { title: createElement('b', null, 'Orders'), list: [1, { two: 2 }] }
  expect(stabilizeElementOptions(plain, new Map())).toBe(plain)
})
