/*
 * Checks how a session is read out of a profile's cookies and when its token may be used. Each
 * case gets its own fake layer and profile from `setUp`, fills the cookie jar, and then reads
 * through `heldSession` or `sessionIn`. The fake clock must be passed to `sessionIn` where age
 * matters, as the system clock is its default.
 */
import { createFakeLayer } from '@quendal/window-layer/fake'
import { expect, onTestFinished, test } from 'vitest'
import { heldSession, sessionIn } from './profile-session'
import { putSession, sessionCookieValue } from './testing/session-cookie'

const web = 'https://www.orvek.example'
const NAME = 'sb-orvek-auth-v2'
const json = { access_token: 't', refresh_token: 'r', expires_at: 5, user: { id: 'ada', email: 'ädä@example.com' } }
const held = { token: 't', refreshToken: 'r', expiresAt: 5, userId: 'ada', email: 'ädä@example.com' }
const value = sessionCookieValue(json)

function setUp() {
  const fake = createFakeLayer({ now: 1_000_000_000 })
  onTestFinished(() => fake.dispose())
  return { fake, profile: fake.layer.profile('persist:app-a') }
}

/**
 * With chunks 0 and 2, joining stops at the missing 1, and the 20 characters left do not decode to
 * a session. A missing token or person voids the whole session, while an unusable optional field
 * only becomes null.
 */
const CASES: [string, Record<string, string>, object | null][] = [
  ['a whole cookie', { [NAME]: value }, held],
  ['percent-encoded JSON', { [NAME]: encodeURIComponent(JSON.stringify(json)) }, held],
  ['chunks, by their numbers', { [`${NAME}.1`]: value.slice(20), [`${NAME}.0`]: value.slice(0, 20) }, held],
  ['a whole cookie beside chunks', { [`${NAME}.0`]: 'old', [NAME]: value }, held],
  ['chunks with a gap', { [`${NAME}.0`]: value.slice(0, 20), [`${NAME}.2`]: value.slice(20) }, null],
  ['the legacy name', { 'sb-orvek-auth': value }, null],
  ['a bad escape', { [NAME]: '%E0%A4%A' }, null],
  ['JSON that is no object', { [NAME]: 'null' }, null],
  ['no person', { [NAME]: sessionCookieValue({ ...json, user: {} }) }, null],
  ['an empty token', { [NAME]: sessionCookieValue({ ...json, access_token: '' }) }, null],
  [
    'unusable optional fields',
    { [NAME]: sessionCookieValue({ ...json, refresh_token: '', expires_at: '5', user: { id: 'ada', email: 1 } }) },
    { ...held, refreshToken: null, expiresAt: null, email: null },
  ],
]

test.for(CASES)('the session of %s', async ([, cookies, expected]) => {
  const { profile } = setUp()
  for (const [name, value] of Object.entries(cookies)) await profile.cookies.set({ address: web, name, value })
  expect(await heldSession(profile, web)).toEqual(expected)
})

// Both cookies have the same name, so the lookup must skip empty values instead of taking the
// first match.
test('an emptied cookie does not hide a filled one of a wider scope', async () => {
  const { profile } = setUp()
  await profile.cookies.set({ address: web, name: NAME, value: '' })
  await profile.cookies.set({ address: web, name: NAME, value, domain: '.orvek.example' })
  expect(await heldSession(profile, web)).toEqual(held)
})

// The limit is inclusive: 30 seconds left is exactly 30,000 ms and passes, 29 does not. With
// undefined no expiry is stored, which counts as fresh.
test.for([
  [30, true],
  [29, false],
  [-1, false],
  [undefined, true],
] as const)('a token with %s seconds left is fit for a call: %s', async ([left, fit]) => {
  const { fake, profile } = setUp()
  await putSession(profile, web, { ...json, expires_at: left && fake.clock.now() / 1000 + left })
  const signedIn = { token: 't', userId: 'ada' }
  expect(await sessionIn(profile, web, false, fake.clock)).toEqual(fit ? signedIn : null)
  expect(await sessionIn(profile, web, true, fake.clock)).toEqual(signedIn)
})

// Only decoding turns a failure into null; an error from the jar must reach the caller, who would
// otherwise see a signed-out person.
test('a jar that fails is not taken for signed out', async () => {
  const { fake, profile } = setUp()
  fake.onCookies = () => {
    throw new Error('locked')
  }
  await expect(sessionIn(profile, web)).rejects.toThrow('locked')
})
