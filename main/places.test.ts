/*
 * Two tables pin how an origin and a prefix become a place, and when a full address counts as
 * lying inside one.
 */
import { expect, test } from 'vitest'
import { isInside, placeFrom } from './places'

const origin = 'https://acme.example'

// An origin must equal its own parsed form, so a trailing slash, the default port 443 or a capital
// in the host gives null.
test.for([
  [origin, '/docs', '/docs'],
  [origin, '', '/'],
  [origin, '/a/../b?x=1#y', '/b'],
  [`${origin}/`, '/docs', null],
  [`${origin}:443`, '/docs', null],
  ['https://ACME.example', '/docs', null],
  ['http://acme.example', '/docs', null],
  [origin, '@evil.example', null],
  [origin, 7, null],
  [7, '/docs', null],
] as const)('the place of %s and %s has the prefix %s', ([given, prefix, expected]) => {
  expect(placeFrom(given, prefix)).toEqual(expected === null ? null : { origin, prefix: expected })
})

// Paths are compared after URL parsing, which resolves "%2e%2e" like "..": "/docs/%2e%2e/admin" is
// judged as "/admin".
test.for([
  ['/docs', `${origin}/docs`, true],
  ['/docs', `${origin}/docs/a?b`, true],
  ['/docs', `${origin}/docsx`, false],
  ['/docs', `${origin}/docs/%2e%2e/admin`, false],
  ['/docs/', `${origin}/docs`, false],
  ['/docs/', `${origin}/docs/a`, true],
  ['/', `${origin}/?tab=1`, true],
  ['/', `${origin}/docs`, false],
  ['', `${origin}/anything`, true],
  ['', 'http://acme.example/', false],
  ['', `${origin}:8443/`, false],
  ['', 'https://ada@acme.example/', false],
  ['', 'https://:secret@acme.example/', false],
  ['', 'no address', false],
] as const)('under the prefix "%s", %s is inside: %s', ([prefix, address, inside]) => {
  expect(isInside(address, [{ origin, prefix }])).toBe(inside)
})
