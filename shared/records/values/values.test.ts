/*
 * Pins how values turn into their stored form and how they are read back. The tables feed single
 * functions with a value and the expected result, and the last one checks the record search.
 */
import type { TableField } from '@quendal/data/types'
import { expect, test } from 'vitest'
import { filterCandidates } from '../query/candidates'
import { chosenKeys, levelReaches, sourceArchivedMarker, storedValueOf } from '.'

const RELATION = { type: 'relation' }
const TO_TASKS = { ...RELATION, config: { allowed_types: ['task'] } }

// One link without allowed types is unwrapped to its id, two stay a list, and none becomes null.
// The number 7 is one item but yields no link, so the counts differ and it comes back as it was.
test.for<[Partial<TableField>, unknown, unknown]>([
  [RELATION, [{ token: 'record', id: 'a', label: 'A' }], 'a'],
  [RELATION, [], null],
  [RELATION, ['a', 'b'], ['a', 'b']],
  [RELATION, 7, 7],
  [{ ...RELATION, multi: true }, 'a', ['a']],
  [TO_TASKS, 'a', { token: 'task', id: 'a' }],
  [{ type: 'text' }, ['a'], ['a']],
])('%j stores %j as %j', ([field, written, stored]) => {
  expect(storedValueOf(field, written)).toEqual(stored)
})

// A name outside the list, such as 'owner', reaches no level.
test.for([
  ['commenter', false],
  ['edit_content', true],
  ['admin', true],
  ['owner', false],
  [null, false],
] as const)('whether the level %s may edit content: %s', ([level, mayEdit]) => {
  expect(levelReaches(level, 'edit_content')).toBe(mayEdit)
})

test('chosen keys come from one value or several', () => {
  expect(['a', ['a', '', 'a', 1, 'b'], null].map(chosenKeys)).toEqual([['a'], ['a', 'b'], []])
})

test('the marker of an archived source', () => {
  const marker = { __unavailable: 'source_archived', reads: 'link', table: 'Boats' }
  expect([{ ...marker, reads: 'x', label: '' }, { reads: 'link' }].map(sourceArchivedMarker)).toEqual([
    marker,
    undefined,
  ])
})

// Words match in any order, across cells, and without regard to case or accents. 'emile leeds'
// finds nothing because its words stand in different rows.
test.for([
  [' ', 2],
  ['LYON emile', 1],
  ['emile leeds', 0],
] as const)('the search "%s" leaves %i candidates', ([search, count]) => {
  expect(
    filterCandidates(
      [
        ['Café Émile', 'Lyon'],
        ['Deli', 'Leeds'],
      ],
      search,
      (words) => words,
    ),
  ).toHaveLength(count)
})
