/*
 * Pins down the exact markdown that values turn into, from single kinds and plain values to
 * labels, titles and leftover details. Most tests call the writers directly, with the generic form
 * for nested kinds. The test of kinds in a list goes through the renderer slot instead, whose flag
 * lasts beyond one call, so it has to be the first here to use valueMarkdown or kindValueMarkdown.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { additionalDetailsOf, additionalDetailsSection } from './details'
import { kindValueMarkdown, valueMarkdown } from './kind-value-markdown'
import { readableKindMarkdown, readableValueMarkdown } from './readable-markdown'
import { fieldLabel, titleOf } from './titles'

afterEach(() => vi.restoreAllMocks())

/**
 * The title is trimmed, becomes the heading and isn't repeated as a bullet. The empty list, the
 * blank text and the null are dropped. Both tasks have the same keys in the same order, and null
 * is allowed in a cell, so they form a table with a dash for the missing minutes.
 */
const PLAN = {
  __kind: 'study_plan',
  title: ' Week 1 ',
  dueDate: '2026-01-05',
  done: true,
  empty: [],
  blank: ' ',
  none: null,
  tasks: [
    { name: 'Read', minutes: 20 },
    { name: 'Write', minutes: null },
  ],
}

test('a value of a kind reads like a short document', () => {
  expect(readableKindMarkdown('study_plan', PLAN)).toBe(`# Week 1

*Study Plan*

- **Due date:** 2026-01-05
- **Done:** Yes

## Tasks

| Name | Minutes |
| --- | --- |
| Read | 20 |
| Write | — |`)
  expect(readableKindMarkdown('', {})).toBe('# Artifact\n\n*Artifact*')
})

test('what an agent proposes reads as on its card', () => {
  // The items stand right under the heading, without the line in italics that other kinds get.
  const items = [{ title: 'Call', description: 'Before May' }]
  expect(readableKindMarkdown('directive_v1_create_task', { __kind: 'directive_v1_create_task', items })).toBe(
    '# Create Task\n\n| Title | Description |\n| --- | --- |\n| Call | Before May |',
  )
})

// Two rows with the same keys in another order make no table, as the first list shows. In the
// cell, a plain pipe gets one backslash, a backslash before a pipe is doubled first, and the one
// at the end stays single.
test.for<[unknown, string]>([
  [null, ''],
  [false, 'No'],
  [
    [
      { a: 1, b: 2 },
      { b: 2, a: 1 },
    ],
    '- **A:** 1\n  - **B:** 2\n- **B:** 2\n  - **A:** 1',
  ],
  [[{ a: 'x|y\\|z\nw\\' }], '| A |\n| --- |\n| x\\|y\\\\\\|z w\\ |'],
  [[1, [2, { a: [3], b: { c: 4 } }], null], '- 1\n-\n  - 2\n  - **A:** 3\n    - **B:**\n      - **C:** 4'],
  [[{ a: { __kind: 'note', text: 'b' } }], '- **A:**\n    # Note\n\n    *Note*\n\n    - **Text:** b'],
  [{ a: { b: { c: 1 } } }, '## A\n\n### B\n\n- **C:** 1'],
])('%j reads %j', ([value, markdown]) => {
  expect(readableValueMarkdown(value)).toBe(markdown)
})

test('kinds in a list are blocks of their own, and the rest stays together; that nobody else writes them is told once', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const note = (title: string) => ({ __kind: 'note', title })
  // The numbers 1 and 2 are gathered in one run until the next kind ends it. The second note comes
  // as JSON text and is parsed before anything is written.
  const value = [note('A'), 1, 2, JSON.stringify(note('B')), [{ in: note('C') }]]
  expect(valueMarkdown(value)).toBe('# A\n\n*Note*\n\n- 1\n- 2\n\n# B\n\n*Note*\n\n## In\n\n# C\n\n*Note*')
  expect(warn).toHaveBeenCalledOnce()
  expect(kindValueMarkdown({}, 'study_plan')).toBe('# Study Plan\n\n*Study Plan*')
})

test('what is nested too deeply is left out', () => {
  const nested = (depth: number, wrap: (inner: unknown) => unknown): unknown => {
    let value: unknown = 'end'
    for (let level = 0; level < depth; level++) value = wrap(value)
    return value
  }
  // The four shapes nest through lists, records, kinds, and lists that hold a kind beside the
  // inner list, so each way down has to count levels.
  for (const wrap of [
    (inner: unknown) => [inner, { a: 1 }],
    (inner: unknown) => ({ a: inner }),
    (inner: unknown) => ({ __kind: 'a', b: inner }),
    (inner: unknown) => [{ __kind: 'a' }, inner],
  ]) {
    const markdown = readableValueMarkdown(nested(20_000, wrap))
    expect(markdown).toContain('…')
    // Output that grew with the 20,000 levels would break this bound; the writers stop past level
    // 64.
    expect(markdown.length).toBeLessThan(20_000)
    expect(valueMarkdown(nested(20_000, wrap))).toContain('…')
  }
})

test('labels and titles', () => {
  // A capital splits a word only after a small letter or digit, so "ID2" stays together. Nothing
  // is left of "__" once underscores become spaces, so the key itself is returned.
  expect(['dueDate', 'first_name', 'user-ID2', '__'].map(fieldLabel)).toEqual([
    'Due date',
    'First name',
    'User id2',
    '__',
  ])
  const value = { title: ' ', name: ' N ', count: 2, constructor: 1 }
  // The blank title is passed over for the name, an explicit title is trimmed and wins, and the
  // preferred field may be a number.
  expect([titleOf(value), titleOf(value, ' E '), titleOf(value, '', 'count'), titleOf([], null)]).toEqual([
    'N',
    'E',
    '2',
    null,
  ])
})

test('what a view does not draw is listed', () => {
  const value = { __kind: 'a', known: 1, a: null, b: true, additionalDetails: { __kind: 'x', c: [1, 'd'], b: false } }
  const details = additionalDetailsOf(value, ['known'])
  expect(details).toEqual({ c: [1, 'd'], b: true })
  // The JSON holds a backtick, so it is wrapped in two. The null shows as a dash because only
  // additionalDetailsOf filters such members, not the section.
  expect(additionalDetailsSection({ ...details, e: { __kind: 'x', f: '`' }, g: null })).toBe(
    '## Additional details\n\n- **c:** 1, d\n- **b:** true\n- **e:** ``{"f":"`"}``\n- **g:** —',
  )
  expect(additionalDetailsOf({ additionalDetails: 'x' }, [])).toEqual({ additionalDetails: 'x' })
  expect(additionalDetailsSection({})).toBeNull()
})
