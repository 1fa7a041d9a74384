/*
 * Checks the two plain functions behind the surface, which need no page: the choice of an engine
 * and the writing of a value as text.
 */
import { expect, test } from 'vitest'
import { resolveEngine } from './engine-choice'
import { valueText } from './value-text'

// The last two entries of a row are the expected result. 80,000 characters are above the limit of
// 60,000, so even plain text goes to the code editor. Only the last row asks by name for an editor
// that isn't there.
test.for([
  ['auto', 'json', 10, false, 'light', false],
  ['auto', 'json', 10, true, 'heavy', false],
  ['auto', 'Markdown', 10, true, 'light', false],
  ['auto', undefined, 80_000, true, 'heavy', false],
  ['light', 'json', 80_000, true, 'light', false],
  ['code-editor', undefined, 10, true, 'heavy', false],
  ['code-editor', undefined, 10, false, 'light', true],
] as const)(
  '%s, for %s of %d characters, with a code editor: %s',
  ([asked, language, characters, has, engine, heavyUnavailable]) => {
    expect(resolveEngine(asked, language, characters, has)).toEqual({ engine, heavyUnavailable })
  },
)

test('a value is written one key a line, in the order of its keys', () => {
  const value = {
    title: 'Tides',
    notes: 'high\n\nlow',
    'odd: key': 1n,
    count: 1,
    text: '1',
    none: null,
    tags: ['a', { b: true }],
    empty: [[], {}],
  }
  // An object can't refer to itself within its own literal. Without the check for holders already
  // entered, this key would recurse without end.
  Object.assign(value, { itself: value })
  // Keys are sorted before they get quotes, so `odd: key` stands between `notes` and `tags`. The
  // blank line within `notes` gets no indent.
  expect(valueText(value)?.split('\n')).toEqual([
    'count: 1',
    'empty:',
    '  - []',
    '  - {}',
    'itself: (circular)',
    'none: null',
    'notes: |',
    '  high',
    '',
    '  low',
    '"odd: key": 1',
    'tags:',
    '  - "a"',
    '  -',
    '    b: true',
    'text: "1"',
    'title: "Tides"',
  ])
})

test.for([
  [undefined, undefined],
  [null, 'null'],
  ['one\ntwo', 'one\ntwo'],
  ['', '""'],
  [{}, '{}'],
  [new Date(0), '1970-01-01T00:00:00.000Z'],
] as const)('%j alone', ([value, text]) => {
  expect(valueText(value)).toBe(text)
})
