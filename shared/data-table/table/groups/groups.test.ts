import { expect, test, vi } from 'vitest'
import { levelChoices, NO_GROUPING } from './group-levels'
import { groupSelection } from './use-group-head'

const COLUMNS = ['a', 'b', 'c'].map((value) => ({ value, label: value.toUpperCase() }))

test('each further level waits for the one above, and offers no column twice', () => {
  const shown = (then: readonly string[]) =>
    levelChoices(COLUMNS, 'a', then).map(({ value, options }) => [value, ...options.map(({ label }) => label)])
  expect(shown([])).toEqual([[NO_GROUPING, 'No sub-groups', 'Then by B', 'Then by C']])
  expect(shown(['b'])).toEqual([
    ['b', 'No sub-groups', 'Then by B', 'Then by C'],
    [NO_GROUPING, 'No third level', 'Then by C'],
  ])
  const [second, third] = levelChoices(COLUMNS, 'a', ['b', 'c'])
  expect([second?.choose(NO_GROUPING), third?.choose(NO_GROUPING), third?.choose('a')]).toEqual([[], ['b'], ['b', 'a']])
})

test('a group ticks the rows that can be ticked, and leaves all others as they are', () => {
  const set = vi.fn()
  const selectionOf = (...ids: string[]) => ({
    ids: new Set(ids),
    idOf: (row: string) => row,
    isSelectable: (row: string) => row !== 'locked',
    set,
  })
  const group = { label: 'North', rows: ['x', 'locked', 'y'] }
  const some = groupSelection(group, selectionOf('x', 'other'))
  expect(some).toMatchObject({ state: 'indeterminate', label: 'Select all in North' })
  some?.onToggle()
  const all = groupSelection(group, selectionOf('x', 'y', 'other'))
  expect(all).toMatchObject({ state: true, label: 'Clear selection in North' })
  all?.onToggle()
  expect(set.mock.calls).toEqual([[['other', 'x', 'y']], [['other']]])
  expect(groupSelection({ label: '', rows: ['locked'] }, selectionOf())).toBeUndefined()
})
