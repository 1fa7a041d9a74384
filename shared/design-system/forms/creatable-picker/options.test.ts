/*
 * Pins down the pure helpers behind the picker: grouping, the article, whether a name is taken,
 * and matching. The tables hold the cases where letter case, accents and number formats pull
 * apart.
 */
import { expect, test } from 'vitest'
import { groupOptions, namesOption, rankOption, withArticle } from './options'

/**
 * The last "A" stands away from the first two, so it must open a group of its own.
 */
const options = ['A', 'A', undefined, 'B', 'A'].map((group, index) => ({
  value: `${index}`,
  label: `O${index}`,
  group,
}))

test('only neighbours share a heading', () => {
  expect(groupOptions(options).map(({ heading, options: { length } }) => [heading, length])).toEqual([
    ['A', 2],
    [undefined, 1],
    ['B', 1],
    ['A', 1],
  ])
})

test.for([
  ['area', 'an area'],
  ['Umlaut', 'an Umlaut'],
  ['category', 'a category'],
])('%s: %s', ([noun, phrase]) => expect(withArticle(noun ?? '')).toBe(phrase))

test.for([
  ['tran thành', true],
  ['TRAN THÀNH'.normalize('NFD'), true],
  ['Tran', false],
  ['Tran Thanh', false],
  ['IŞIK', true],
] as const)('beside "Tran Thành" and "Işık", the name "%s" is taken: %s', ([name, isTaken]) => {
  const taken = ['Tran Thành', 'Işık'].map((label) => ({ value: label, label }))
  expect(namesOption(taken, name)).toBe(isTaken)
})

const digits = (text: string) => text.replace(/\D/g, '')

// By digits, either may contain the other: "0046 8 555" becomes "00468555", which holds the
// label's "468". "Food" has no digits, and that must not count as a match.
test.for([
  ['Food', 'oo', undefined, 1],
  ['Food', 'meal', 'Meals out', 1],
  ['Food', 'd meals', 'meals', 1],
  ['Food', 'rent', 'meals', 0],
  ['São Paulo', 'sao', undefined, 1],
  ['Łódź', 'lodz', undefined, 1],
  ['Maße', 'masse', undefined, 1],
  ['+46 8 555', '468', undefined, 1],
  ['+46 8', '0046 8 555', undefined, 1],
  ['Food', '468', undefined, 0],
] as const)('%s is found by "%s" (%s): %d', ([label, search, keywords, rank]) => {
  expect(rankOption(label, search, keywords && [keywords], digits)).toBe(rank)
})
