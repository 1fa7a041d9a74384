/*
 * Checks which tokens yield claims and up to which moment a token counts as valid.
 */
import { expect, test } from 'vitest'
import { decodeJwt, isTokenValid } from './jwt'
import { tokenWith } from './testing/tokens'

test('claims are read as UTF-8', () => {
  expect(decodeJwt(tokenWith({ name: 'Zoë 🦊' }))).toEqual({ name: 'Zoë 🦊' })
})

test.each([null, '', 'a..c', `${tokenWith({})}.d`, 'a.!.c', 'a.bm8.c', tokenWith(7), tokenWith(null)])(
  '%j has no claims',
  (token) => expect(decodeJwt(token)).toBeNull(),
)

// With the default 30 seconds of skew, an `exp` of 100 lasts until 130 seconds: 129,999 ms still
// passes, 130,000 does not. An `exp` given as text never counts.
test.each([
  [{ exp: 100 }, { nowMs: 129_999 }, true],
  [{ exp: 100 }, { nowMs: 130_000 }, false],
  [{ exp: 100 }, { nowMs: 100_000, skewSeconds: 0 }, false],
  [{ exp: '100' }, { nowMs: 0 }, false],
])('%j at %j is valid: %s', (claims, options, valid) => {
  expect(isTokenValid(tokenWith(claims), options)).toBe(valid)
})
