/*
 * Checks that withoutNul cleans keys and texts at any depth, and copies only what it changes.
 */
import { expect, test } from 'vitest'
import { withoutNul } from './without-nul'

// In the second case both keys become "a", and the later value wins.
test.for([
  ['{"k\\u0000ey":["a\\u0000",{"b":"\\u0000"}],"n":1}', '{"key":["a",{"b":""}],"n":1}'],
  ['{"a":1,"a\\u0000":2}', '{"a":2}'],
  ['{"__proto__":{"a":"\\u0000"}}', '{"__proto__":{"a":""}}'],
  ['{"__proto\\u0000__":{"a":1}}', '{"__proto__":{"a":1}}'],
] as const)('%s', ([given, scrubbed]) => {
  expect(JSON.stringify(withoutNul(JSON.parse(given)))).toBe(scrubbed)
})

test('what holds no NUL is not copied, and an instance is not looked into', () => {
  // NaN is unequal to itself, so a comparison with === would take this list for changed and copy
  // it.
  const clean = { list: ['a', Number.NaN], at: new Date(0), error: new Error('\u0000') }
  expect(withoutNul(clean)).toBe(clean)
  expect(withoutNul({ clean, text: '\u0000' }).clean).toBe(clean)
})
