/*
 * Checks the plain functions behind the row actions without drawing anything. Rows are written as
 * strings with one letter per action, and results are joined back into strings, so each table line
 * reads as input and outcome.
 */
import { expect, test } from 'vitest'
import { type IconAction, iconCount, lookOf, menuOrder, mergeActionSlots } from './actions'

const action = (id: string, more: Partial<IconAction> = {}): IconAction => ({
  id,
  label: id,
  icon: () => null,
  onClick() {},
  ...more,
})
const actions = (ids: string) => [...ids].map((id) => action(id))
const places = (slots: readonly IconAction[] | undefined) => slots?.map(({ id }) => id).join('')

// In the third case "a" gives a, then "b" goes in at the front and gives ba, and "ac" finds a and
// puts c behind it: bac. Rows that agree, or no rows, give undefined.
test.for([
  [['ed', 'esd'], 'esd'],
  [['ab', 'ba'], 'ab'],
  [['a', 'b', 'ac'], 'bac'],
  [['ed', 'ed'], undefined],
  [[], undefined],
] as const)('the rows %j share the places %s', ([rows, merged]) => {
  expect(places(mergeActionSlots(rows.map(actions)))).toBe(merged)
})

// NaN counts as not given, so the three actions are cut to two. In the last case the slots are
// counted and not the single action, since blanks take up room too.
test.for([
  [{}, 2],
  [{ inline: 0 }, 0],
  [{ inline: 1.9 }, 1],
  [{ inline: -3 }, 0],
  [{ inline: Number.NaN }, 2],
  [{ inline: 5 }, 2],
  [{ actions: actions('a'), slots: actions('abc') }, 2],
] as const)('%j shows %i icons', ([given, count]) => {
  expect(iconCount({ actions: actions('abc'), ...given })).toBe(count)
})

test('the menu leaves out what does not apply, and ends with what destroys', () => {
  const [destroys, applies] = [{ tone: 'destructive' }, false]
  expect(places(menuOrder([action('d', destroys), action('a'), action('x', { applies }), action('b')]))).toBe('abd')
})

// "constructor" exists on every plain object by inheritance, so a simple lookup would find it.
// Only own keys of the tone table make a button solid.
test.for([
  [{}, false, 'muted'],
  [{ variant: 'link', tone: 'success' }, false, 'success'],
  [{ variant: 'outline' }, true, 'neutral'],
  [{ variant: 'default', tone: 'destructive' }, true, 'destructive'],
  [{ variant: 'constructor' as 'link' }, false, 'muted'],
] as const)('%j looks solid: %s, in the tone %s', ([more, isSolid, tone]) => {
  expect(lookOf(action('a', more))).toEqual({ isSolid, tone })
})
