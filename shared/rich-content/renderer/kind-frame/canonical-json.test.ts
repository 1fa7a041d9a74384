/*
 * Pins the canonical text of JSON values: spacing, number notation, escapes, and the inputs that
 * have no such form.
 */
import { expect, test } from 'vitest'
import { canonicalJson, canonicalValue } from './canonical-json'

test.for([
  ['{"b":1.0,\n "a":[true,null]}', '{"b": 1.0, "a": [true, null]}'],
  [
    '[0.0001,0.00001,1e5,12.5,1e16,1.5E-7,0.00012,-2.50]',
    '[0.0001, 1e-05, 100000.0, 12.5, 1e+16, 1.5e-07, 0.00012, -2.5]',
  ],
  ['[12345678901234567890, -0.0, 0e3, 0]', '[12345678901234567890, -0.0, 0.0, 0]'],
  [String.raw`"a\u0062: \"c\",d"`, String.raw`"ab: \"c\",d"`],
] as const)('%s', ([text, canonical]) => {
  expect(canonicalJson(text)).toBe(canonical)
})

test('a text that is no JSON has the form of its value, if that has one', () => {
  // The text doesn't parse, so the second argument is written out; there -0 counts as an integer
  // and loses its sign.
  expect(canonicalJson('{a:1}', { a: 1, b: [1.5, 'x', { c: -0 }] })).toBe('{"a": 1, "b": [1.5, "x", {"c": 0}]}')
  expect(canonicalJson('')).toBeUndefined()
  expect(canonicalJson('[1e400]')).toBeUndefined()
  expect(canonicalValue({ a: Number.NaN })).toBeUndefined()
  // String(1e21) alone would give 1e+21; going through BigInt writes out the digits.
  expect(canonicalValue(1e21)).toBe('1000000000000000000000')
})
