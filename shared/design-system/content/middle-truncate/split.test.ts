/*
 * Checks that the end is counted in whole characters: an emoji of several parts is one, and NaN
 * falls back to the default of 8.
 */
import { expect, test } from 'vitest'
import { splitForMiddleTruncate } from '.'

test.for([
  ['quarterly-report.pdf', undefined, ['quarterly-re', 'port.pdf']],
  ['short', undefined, ['', 'short']],
  ['abc', 0, ['abc', '']],
  ['abc', -3, ['abc', '']],
  ['abc', Number.NaN, ['', 'abc']],
  ['', 3, ['', '']],
  ['ab👩‍👩‍👧é', 2, ['ab', '👩‍👩‍👧é']],
] as const)('%s with a tail of %s', ([text, tail, [head, end]]) => {
  expect(splitForMiddleTruncate(text, tail)).toEqual({ head, end })
})
