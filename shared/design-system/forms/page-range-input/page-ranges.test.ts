/*
 * Checks the parser and the formatter apart from the field, with the exact wording of the hints.
 * Most cases read a text against ten pages and compare pages, hints and flags together.
 */
import { expect, test } from 'vitest'
import { formatPageRanges, parsePageRanges } from '.'

test.for([
  ['1-3, 5; 8-', '1 2 3 5 8 9 10', []],
  ['2, 2,, 1-3,', '1 2 3', []],
  ['-3', '1 2 3', []],
  ['last', '10', []],
  ['007, END', '7 10', []],
  ['5-3', '3 4 5', ['“5-3” runs backwards; read as 3-5.']],
  ['8-12', '8 9 10', ['This file has 10 pages; “8-12” was cut to 8-10.']],
  ['12-15', '', ['This file has 10 pages; “12-15” was skipped.']],
  ['15-12', '', ['“15-12” runs backwards; read as 12-15.', 'This file has 10 pages; “15-12” was skipped.']],
  ['0, 0-3, 3-0', '', ['0', '0-3', '3-0'].map((piece) => `Pages start at 1; “${piece}” was skipped.`)],
  [
    '-, a, 1.5, +2, 1-2-3',
    '',
    ['-', 'a', '1.5', '+2', '1-2-3'].map((piece) => `“${piece}” is not a page or range. Use numbers like 1-3, 5, 8-.`),
  ],
] as const)('"%s" of 10 pages', ([text, pages, hints]) => {
  // The count of 10.9 is cut to 10, which the hints must show too.
  const { pages: read, issues, valid, empty } = parsePageRanges(text, 10.9)
  expect([read.join(' '), issues.map(({ hint }) => hint)]).toEqual([pages, hints])
  // A corrected piece still makes the text invalid: “5-3” yields 3, 4, 5 but also a hint.
  expect([valid, empty]).toEqual([hints.length === 0, false])
})

test('runs, a blank text, and files without pages', () => {
  expect(parsePageRanges('1-3,5', 10).spans).toEqual([
    [1, 3],
    [5, 5],
  ])
  expect(parsePageRanges('  ', 10)).toEqual({ pages: [], spans: [], issues: [], valid: false, empty: true })
  // Without a count even “x” raises no issue, and the text still counts as typed.
  expect(parsePageRanges('1, x', Number.NaN)).toEqual({ pages: [], spans: [], issues: [], valid: false, empty: false })
  // A negative count is treated as 0.
  for (const count of [0, -4]) {
    expect(parsePageRanges('1', count).issues[0]?.hint).toBe('This file has 0 pages; “1” was skipped.')
  }
  expect(parsePageRanges('2', 1).issues[0]?.hint).toBe('This file has 1 page; “2” was skipped.')
})

test.for([
  [[9, 8, 0, -1, 2.5, 8], '8, 9'],
  [[4, 5, 6], '4-6'],
  [[1, 2, 3, 5, 8, 9], '1-3, 5, 8, 9'],
  [[], ''],
] as const)('%j is written as "%s"', ([pages, text]) => {
  // Zero, negatives, fractions and repeats are dropped. Two neighbours stay “8, 9”; a dash needs
  // three.
  expect(formatPageRanges(pages)).toBe(text)
})
