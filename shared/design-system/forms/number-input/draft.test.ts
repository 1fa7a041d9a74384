/*
 * Pins down how typed text becomes a number: the reading itself, the differences between
 * languages, which unfinished texts are let through, and the arithmetic of steps and ranges.
 */
import { onComputerIn } from '@quendal/kit/testing/on-computer-in'
import { expect, test } from 'vitest'
import { draftOf, isNumberDraft, isOutside, parseNumberDraft, stepped } from './draft'

// Each row gives a text, its reading as a decimal and its reading as a whole number. In "77,50"
// the comma marks decimals for the first, making 77.5, but only groups digits for the second,
// making 7750.
test.for([
  ['1,234', 1234, 1234],
  ['1_234 567', 1234567, 1234567],
  ['-5', -5, -5],
  ['–5', -5, -5],
  ['−5', -5, -5],
  ['(12.50)', -12.5, null],
  ['(1,250', -1250, -1250],
  ['5)', null, null],
  // As most of Europe writes numbers. A comma before three digits still groups them.
  ['77,50', 77.5, 7750],
  ['1.234,5', 1234.5, null],
  ['1,234.5', 1234.5, null],
  ['0,125', 0.125, 125],
  [',5', 0.5, 5],
  ['1,00,000', 100000, 100000],
  ['１２．５', 12.5, null],
  ['ー12、500', -12500, -12500],
  ['٣٤', 34, 34],
  ['1.5', 1.5, null],
  ['1.', 1, null],
  ['.5', 0.5, null],
  ['1e3', 1000, null],
  ['1e999', null, null],
  ['-', null, null],
  ['0x10', null, null],
  ['', null, null],
] as const)('%j reads as %j, and as the whole number %j', ([text, decimal, whole]) => {
  expect([parseNumberDraft(text), parseNumberDraft(text, true)]).toEqual([decimal, whole])
})

// The same shape reads differently by language: "1.250" is 1250 in German, where the point groups,
// while "1.255" in French stays 1.255.
test.for([
  ['de-DE', '1.250', 1250, 1250],
  ['de-DE', '1.234.567', 1234567, 1234567],
  ['de-DE', '1.250,5', 1250.5, null],
  ['de-DE', '1,255', 1.255, null],
  ['fr-FR', '1\u202f250,5', 1250.5, null],
  ['fr-FR', '1.255', 1.255, null],
  ['de-CH', "1'250.50", 1250.5, null],
  ['en-GB', '1,250', 1250, 1250],
] as const)('on a computer in %s, "%s" can be typed, and is %j', ([language, text, decimal, whole]) => {
  onComputerIn(language)
  // Builds the text as it grows key by key, "1", "1.", "1.2" and so on, since a refused beginning
  // would make the whole impossible to type.
  const begun = Array.from(text, (_, end) => text.slice(0, end + 1))
  expect(begun.filter((draft) => !isNumberDraft(draft))).toEqual([])
  expect([parseNumberDraft(text), parseNumberDraft(text, true)]).toEqual([decimal, whole])
  // What draftOf writes has to read back as the same number in the same language.
  expect(parseNumberDraft(draftOf(decimal))).toBe(decimal)
})

test('a draft is what can still become a number', () => {
  const drafts = ['', '-', '(', '(-', '1.', '.', '1e', '1e-', '1,', '1.234,', '--', 'a', '1..', '1.2,3.', 'e']
  expect(drafts.filter((text) => isNumberDraft(text))).toEqual([
    '',
    '-',
    '(',
    '1.',
    '.',
    '1e',
    '1e-',
    '1,',
    '1.234,',
    'e',
  ])
  // A whole number can't go on from a point or an exponent, so "1." and "1e" drop out, while "1,"
  // may still group digits.
  expect(drafts.filter((text) => isNumberDraft(text, true))).toEqual(['', '-', '(', '1,'])
})

// Plain addition makes 0.30000000000000004 of the first row. In the last, 5 - 10 gives -5, which
// is held at the minimum of 0.
test.for([
  [0.2, 0.1, {}, 0.3],
  [0.3, 1, {}, 1.3],
  [0, -1, {}, -1],
  [1e-7, 1e-7, {}, 2e-7],
  [1e21, 1, {}, 1e21],
  [9, 10, { max: 10 }, 10],
  [5, -10, { min: 0, max: 10 }, 0],
] as const)('%d and %d, within %j, make %d', ([base, by, range, sum]) => {
  expect(stepped(base, by, range)).toBe(sum)
})

test('no value is never out of range', () => {
  expect([null, 5, 11].map((value) => isOutside(value, { min: 0, max: 10 }))).toEqual([false, false, true])
})
