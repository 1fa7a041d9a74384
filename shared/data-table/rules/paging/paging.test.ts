import { expect, test } from 'vitest'
import { rowsThatFill } from './fill-box'
import { type PageSizeQuestion, pageSizeChoices } from './page-sizes'
import { pageNumbers, shownRange } from './pages'
import { type RangeFacts, rangeWords } from './range-words'

test.for<[Partial<PageSizeQuestion>, string]>([
  [{}, '10 25 50 All=240'],
  [{ pageSize: 100 }, '10 25 50 100 All=240'],
  [{ pageSize: 300 }, '10 25 50 All=300'],
  [{ allValue: 0, pageSize: 0 }, '10 25 50 All=0'],
  [{ allValue: 50 }, '10 25 50'],
  [{ total: undefined }, '10 25 50'],
  [{ total: 1_000_000 }, '10 25 50'],
  [{ sizes: [0, 50, 50, 10], pageSize: 50 }, '50 10 All=240'],
])('page sizes for %j', ([question, offered]) => {
  const choices = pageSizeChoices({ sizes: [10, 25, 50], pageSize: 25, total: 240, ...question })
  const words = choices.map(({ size, label }) => (label === String(size) ? label : `${label}=${size}`))
  expect(words.join(' ')).toBe(offered)
})

test.for([
  [7, 10, '5 6 7 8 9'],
  [1, 10, '1 2 3 4 5'],
  [10, 10, '6 7 8 9 10'],
  [2, 3, '1 2 3'],
] as const)('on page %i of %i', ([page, count, numbers]) => {
  expect(pageNumbers(page, count, 5).join(' ')).toBe(numbers)
})

test('a page beyond the last one counts as the last', () => {
  expect([shownRange(60, 25, 9), shownRange(60, 0, 9), shownRange(0, 25, 9)]).toEqual([
    { first: 51, last: 60 },
    { first: 1, last: 60 },
    { first: 0, last: 0 },
  ])
})

test.for<[Partial<RangeFacts>, string, string]>([
  [{}, '26 to 50 of 1,240', '26–50 of 1,240'],
  [{ total: 0 }, '0 rows', '0 rows'],
  [{ pageRowCount: 25, page: 3 }, '25 on page 3', '25 on page 3'],
  [{ progressive: { shownCount: 50 } }, '50 of 1,240', '50 of 1,240'],
  [
    { total: 200, progressive: { shownCount: 50, loadedCount: 120 } },
    '50 of 200 matching · 120 loaded',
    '50 of 200 matching',
  ],
])('the words for %j', ([facts, words, short]) => {
  expect(rangeWords({ total: 1240, pageSize: 25, page: 2, ...facts })).toMatchObject({ words, short })
})

test('a box that is too tall asks for the rows that fill it', () => {
  const content = { contentBottom: 500, contentHeight: 500, shownCount: 25 }
  expect([1000, 501, 502, 400].map((height) => rowsThatFill({ ...content, height }))).toEqual([25, 0, 1, 0])
  expect(rowsThatFill({ height: 500, contentBottom: 0, contentHeight: 0, shownCount: 0 })).toBe(0)
})
