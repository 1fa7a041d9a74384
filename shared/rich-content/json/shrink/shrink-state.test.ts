/*
 * Checks the state behind the tool without a page: which rules the settings yield, what becomes of
 * rules and hand edits when the input changes, and how fields are found and sorted. The generators
 * are run to their end with atOnce, so no test has to wait.
 */
import { expect, test } from 'vitest'
import { atOnce } from '../../source/json-text/format'
import { FIRST_VIEW, type FieldsView, findInFields, sortedBy, sortFields } from './fields-in-view'
import { automaticRules, savingOf, shrunkText, startWith, withInput, withoutRules, withRules } from './shrink-state'
import { sortInSlices } from './sort-in-slices'

/**
 * A round trip through plain JavaScript values would harm this text: the long number would lose
 * digits, 1.50 its zero, and the name "1" would move before "2".
 */
const TEXT = '{"2": 12345678901234567890, "1": 1.50, "note": "abcdefghij", "list": [1, 2, 3, 4]}'
const SETTINGS = {
  autoTruncate: false,
  autoThreshold: 9,
  leadChars: 2,
  tailChars: 1,
  autoArrays: false,
  arrayKeepN: 3,
  maxDepth: undefined,
}

test('without rules the result is the text itself, laid out', () => {
  const { source } = startWith(TEXT)
  expect(source && atOnce(shrunkText(source, {}))).toContain('{\n  "2": 12345678901234567890,\n  "1": 1.50,')
})

test('automatic rules cut what is longer than their limits', () => {
  const { source } = startWith(TEXT)
  const rules = automaticRules(source, { ...SETTINGS, autoTruncate: true, autoArrays: true })
  expect([[...rules.truncations.keys()], [...rules.slices.keys()]]).toEqual([['note'], ['list']])
  expect(source && atOnce(shrunkText(source, rules))).toContain('"note": "ab... [TRUNCATED] ...j"')
  // The note has 10 characters, and a text must be longer than the threshold: 9 cuts it, 10
  // doesn't.
  const atLimit = automaticRules(source, { ...SETTINGS, autoTruncate: true, autoThreshold: 10 })
  expect(atLimit.truncations.size).toBe(0)
})

test('rules outlive a text that is half typed, and go with the next whole one', () => {
  const ruled = withRules({ ...startWith('[1]'), handEdit: 'mine' }, { stubs: new Map([['a', '']]) })
  expect(ruled.handEdit).toBeUndefined()
  const broken = withInput(ruled, '[1')
  // The broken text can't give a new result, so the hand edit survives a change of rules here,
  // unlike above.
  expect(withRules({ ...broken, handEdit: 'mine' }, { stubs: new Map() })).toMatchObject({ handEdit: 'mine' })
  expect([broken.stubs.size, broken.parseError]).toEqual([1, expect.stringContaining('line 1, column 3')])
  // A whole text starts from the empty state, and the stub is gone.
  expect(withInput(broken, '[12]')).toMatchObject({ input: '[12]', stubs: new Map() })
  expect(withInput(broken, ' ').source).toBeUndefined()
  expect(withoutRules(ruled).stubs.size).toBe(0)
})

test('fields are found by name or path, and sorted', () => {
  const fields = startWith('{"b": {"BIO": "xx"}, "a": "xxx", "c": "xx"}').source?.fields ?? []
  function paths(view: Partial<FieldsView>) {
    const sorted = atOnce(sortFields({ ...FIRST_VIEW, ...view, fields }))
    return atOnce(findInFields({ ...FIRST_VIEW, ...view, fields: sorted })).map(({ pathStr }) => pathStr)
  }
  expect(paths({})).toEqual(['a', 'b.BIO', 'c'])
  expect(paths({ search: ' bıo ' })).toEqual(['b.BIO'])
  expect(paths({ minSize: 3 })).toEqual(['a'])
  expect(paths(sortedBy(FIRST_VIEW, 'path'))).toEqual(['c', 'b.BIO', 'a'])
  // The first view goes by size from the largest, so choosing size again turns the direction
  // round.
  expect(sortedBy(FIRST_VIEW, 'size').direction).toBe('asc')
})

// 50 of 200 leaves a quarter, so 75 % is saved. A result that grew gives 0 and no negative number,
// and an empty start isn't divided by.
test.for([
  [200, 50, 75],
  [10, 20, 0],
  [0, 4, 0],
] as const)('of %i characters, %i are left: %i %% saved', ([before, after, saving]) => {
  expect(savingOf(before, after)).toBe(saving)
})

// 4500 items make five runs, an odd number, so one run meets an empty partner. The 100 ranks
// repeat, and "at" shows whether equal items keep their order.
test('sorting in slices gives what sorting at once does', () => {
  const items = Array.from({ length: 4500 }, (_, at) => ({ at, rank: (at * 7919) % 100 }))
  const compare = (one: { rank: number }, other: { rank: number }) => one.rank - other.rank
  expect(atOnce(sortInSlices(items, compare))).toEqual(items.toSorted(compare))
})
