/*
 * Checks how a selection resolves to tiles while proposals are answered and leave, without
 * rendering anything. Each letter is one item's id, so 'ac' means the items a and c, both as input
 * and as the expected result.
 */
import type { DeckView } from '@quendal/design-system/deck-answers/deck-controller'
import type { DeckItem } from '@quendal/design-system/deck-rules/records'
import { expect, test } from 'vitest'
import { ALL, NONE, tilesOf, toggled, withoutAnswered } from './selection'

const items = ['a', 'b', 'c', 'd'].map((id) => ({ id, text: id, kicker: 'Keep?' }) as DeckItem)
const viewOf = (answered: string) =>
  ({
    items,
    state: { answers: Object.fromEntries([...answered].map((id) => [id, 'yes'])) },
    setAside: new Set(),
  }) as unknown as DeckView

const idsOf = (shown: readonly DeckItem[]) => shown.map(({ id }) => id).join('')

// The view's answers and the selection vary apart. In the fifth case the view still has a open, so
// only `withoutAnswered` can have dropped it; in the last, a is still named but answered in the
// view.
test.for([
  ['all', ALL, '', 'abcd'],
  ['all but one', toggled(ALL, 'b'), '', 'acd'],
  ['all but one, once others are answered', withoutAnswered(toggled(ALL, 'b'), new Set('ac')), 'ac', 'd'],
  ['two', toggled(toggled(NONE, 'c'), 'a'), '', 'ac'],
  ['two, once one is answered', withoutAnswered(toggled(toggled(NONE, 'c'), 'a'), new Set('a')), '', 'c'],
  ['one that was answered meanwhile', toggled(NONE, 'a'), 'a', ''],
] as const)('with %s selected', ([, selection, answered, selected]) => {
  expect(idsOf(tilesOf(viewOf(answered), selection, undefined).selected)).toBe(selected)
})

test('an answered tile is shown until it has left, and the shared question with it', () => {
  // Items b and c are answered but not leaving, so they stay hidden both times.
  const shown = [undefined, new Set('a')].map((leaving) => tilesOf(viewOf('abc'), NONE, leaving))
  expect(shown.map((tiles) => [idsOf(tiles.shown), tiles.question])).toEqual([
    ['d', undefined],
    ['ad', 'Keep?'],
  ])
})
