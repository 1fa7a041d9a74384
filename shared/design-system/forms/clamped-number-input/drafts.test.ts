/*
 * Checks how typed text becomes a bounded number, and how a number is shown as text.
 */
import { expect, test } from 'vitest'
import { clampDraft, shownDraft } from '.'

test.for([
  ['7', { min: 1, max: 10 }, 7],
  ['70', { min: 1, max: 10 }, 10],
  ['-3', { min: 1, max: null }, 1],
  ['1,250.6', {}, 1251],
  ['2.5', { decimal: true }, 2.5],
  ['3', { max: 2.5 }, 2],
  ['1', { min: 2.4 }, 3],
  ['', { min: 1 }, null],
  ['-', { min: 1 }, null],
] as const)('"%s" within %o', ([text, bounds, number]) => {
  expect(clampDraft(text, bounds)).toBe(number)
})

test('no number is shown as an empty field', () => {
  expect([0, 2.5, null, undefined, Number.NaN].map(shownDraft)).toEqual(['0', '2.5', '', '', ''])
})
