/*
 * Exercises the auth endpoints of one shared platform through requests: refresh tokens, logout,
 * the two forms of a refusal, sign-up and recovery mails, and the OAuth code grant. `control`
 * prepares sessions and people and reads the mails, while a `Visitor` plays the browser where
 * pages and redirects matter. The small helpers build requests and expected refusals, so each test
 * reads as a sequence of calls whose order matters.
 */
import { decodeJwt } from 'jose'
import { describe, expect, test } from 'vitest'
import { DEMO_PEOPLE } from '../demo'
import { askAuth, posting, told } from '../testing/clients'
import { sharedPlatform } from '../testing/shared-platform'
import { Visitor } from '../testing/visitor'
import { digestOf, newSecret } from './secrets'

const platform = await sharedPlatform()
const { control, settings } = platform
const { ada } = DEMO_PEOPLE
/**
 * Pins the status and the code but leaves the wording of the message open.
 */
const refused = (status: number, code: string) => ({ status, body: { code, message: expect.any(String) } })
const renew = (refresh_token: string) => askAuth(platform, '/token?grant_type=refresh_token', { refresh_token })
const logOut = (token: string) => askAuth(platform, '/logout?scope=local', {}, token)

test('a refresh token works once', async () => {
  const { refresh_token } = await control.session(ada)
  // Both renewals start together, so either may win. Sorting by status puts the 200 before the 400
  // whichever it was.
  const answers = (await Promise.all([renew(refresh_token), renew(refresh_token)])).sort((a, b) => a.status - b.status)
  expect(answers).toMatchObject([
    { status: 200, body: { user: { id: ada.id } } },
    refused(400, 'refresh_token_already_used'),
  ])
  expect(decodeJwt(answers[0]?.body.access_token)).toMatchObject({
    sub: ada.id,
    email: ada.email,
    role: 'authenticated',
    aud: 'authenticated',
    exp: answers[0]?.body.expires_at,
  })
  // The refused second use must not end the session: the token handed to the winner still renews
  // it.
  expect((await renew(answers[0]?.body.refresh_token)).status).toBe(200)
})

test('a logout ends that session and no other', async () => {
  // The third session is made with -1 so that its access token counts as expired from the start.
  const [one, other, expired] = await Promise.all([
    control.session(ada),
    control.session(ada),
    control.session(ada, -1),
  ])
  expect(await logOut(one.access_token)).toEqual({ status: 204, body: null })
  // The token itself has not expired, so this second logout gets as far as looking for the
  // session. The expired one below is refused earlier, as `bad_jwt`.
  expect(await logOut(one.access_token)).toEqual(refused(403, 'session_not_found'))
  expect(await renew(one.refresh_token)).toEqual(refused(400, 'refresh_token_not_found'))
  expect(await logOut(expired.access_token)).toEqual(refused(403, 'bad_jwt'))
  expect(await askAuth(platform, '/user', undefined)).toEqual(refused(401, 'no_authorization'))
  // The second session belongs to the same person, which shows that the logout went by session and
  // not by person.
  expect(await askAuth(platform, '/user', undefined, other.access_token)).toMatchObject({
    status: 200,
    body: { id: ada.id },
  })
})

test('without the version header a refusal has the older form', async () => {
  // Built here instead of through `askAuth`, with just the API key passed as a header. In the
  // older form `code` holds the numeric status and the name of the refusal moves to `error_code`.
  const asked = posting({ email: ada.email, password: 'wrong' }, { apikey: settings.publishableKey })
  expect(await told(platform.fetch(`${settings.database}/auth/v1/token?grant_type=password`, asked))).toEqual({
    status: 400,
    body: { code: 400, error_code: 'invalid_credentials', msg: 'Invalid login credentials' },
  })
})

// Each row holds a path, a body, the expected answer and the number of mails the address has
// afterwards. A taken address and an unknown one are still answered with 200, so the mail count,
// or the empty `identities`, shows what really happened.
test.each([
  ['/signup', { email: 'new@mail.example', password: 'long enough' }, { status: 200, body: { identities: [{}] } }, 1],
  [
    '/signup',
    { email: ada.email.toUpperCase(), password: 'long enough' },
    { status: 200, body: { identities: [] } },
    0,
  ],
  ['/signup', { email: 'weak@mail.example', password: 'short' }, refused(422, 'weak_password'), 0],
  ['/signup', { email: 'nobody', password: 'long enough' }, refused(400, 'email_address_invalid'), 0],
  ['/resend', { email: 'unknown@mail.example', type: 'signup' }, { status: 200, body: {} }, 0],
  ['/recover', { email: 'unknown@mail.example' }, { status: 200, body: {} }, 0],
  ['/recover', { email: DEMO_PEOPLE.ben.email }, { status: 200, body: {} }, 1],
])('%s %j', async (path, body, answer, mails) => {
  // `toMatchObject` compares array lengths, so `[{}]` asks for exactly one identity with any
  // content, and `[]` for none.
  expect(await askAuth(platform, path, body)).toMatchObject(answer)
  expect(await control.mails(body.email)).toHaveLength(mails)
})

test('an address is not mailed again too soon', async () => {
  // The person has to be unconfirmed, because `resend` mails nobody else and would then answer 200
  // both times.
  const { email } = await control.addPerson({ confirmed: false })
  // With a gap of an hour the second request falls inside it, however slowly the test runs.
  await control.setLives({ mailGap: 3600 })
  expect((await askAuth(platform, '/resend', { email, type: 'signup' })).status).toBe(200)
  expect(await askAuth(platform, '/resend', { email, type: 'signup' })).toEqual(
    refused(429, 'over_email_send_rate_limit'),
  )
})

describe('OAuth', () => {
  const verifier = newSecret()
  const client = { client_id: settings.oauthClientId, redirect_uri: 'http://localhost:22270/auth/callback' }
  // The changes are spread last, so a test can replace any field of an otherwise valid query. The
  // challenge is the digest of `verifier`, which `exchange` shows by default.
  const authorize = (changes = {}) => {
    const query = {
      ...client,
      response_type: 'code',
      state: 'a b',
      code_challenge: digestOf(verifier),
      code_challenge_method: 'S256',
      scope: 'email profile',
    }
    return `${settings.database}/auth/v1/oauth/authorize?${new URLSearchParams({ ...query, ...changes })}`
  }
  const grant = (fields: Record<string, string>) =>
    told(
      platform.fetch(`${settings.database}/auth/v1/oauth/token`, {
        method: 'POST',
        headers: { apikey: settings.publishableKey },
        body: String(new URLSearchParams({ ...client, ...fields })),
      }),
    )
  // An address without a code sends an empty one, so the exchange ends in a refusal instead of an
  // exception here.
  const exchange = (address: string, code_verifier = verifier) =>
    grant({ grant_type: 'authorization_code', code: new URL(address).searchParams.get('code') ?? '', code_verifier })
  // The token endpoint refuses in the OAuth form, with `error` and `error_description`, unlike the
  // bodies that `refused` describes.
  const no = (error: string) => ({ status: 400, body: { error, error_description: expect.any(String) } })

  test('a code is bound to its verifier and works once; the session renews until its logout', async () => {
    const returned = await new Visitor(platform).signIn(authorize(), ada)
    // The state `a b` comes back as `a+b`, since `URLSearchParams` writes a space as a plus.
    expect(returned).toMatch(/^http:\/\/localhost:22270\/auth\/callback\?code=[\w-]+&state=a\+b$/)
    // The wrong verifier comes first on purpose: it must not use the code up, or the exchange
    // after it would fail. The third exchange fails because the second one spent the code.
    expect(await exchange(returned, newSecret())).toEqual(no('invalid_grant'))
    const first = (await exchange(returned)).body
    expect(await exchange(returned)).toEqual(no('invalid_grant'))
    const refresh = (refresh_token: string) => grant({ grant_type: 'refresh_token', refresh_token })
    const second = (await refresh(first.refresh_token)).body
    expect(await refresh(first.refresh_token)).toEqual(no('refresh_token_already_used'))
    await logOut(second.access_token)
    // This token was never used, so only the logout can be the reason for the refusal. A token
    // that was never issued gets the more general `invalid_grant`.
    expect(await refresh(second.refresh_token)).toEqual(no('session_not_found'))
    expect(await refresh('made-up')).toEqual(no('invalid_grant'))
  })

  test('who is signed in on the web site passes at once', async () => {
    const browser = new Visitor(platform)
    await browser.signIn(`${settings.web}/sign-in`, ada)
    // No sign-in happens at this point: opening the authorize address alone has to end at an
    // address that carries a code.
    expect((await exchange((await browser.open(authorize())).address)).status).toBe(200)
  })

  test('Deny is told to the application', async () => {
    const browser = new Visitor(platform)
    const consent = await browser.open(authorize())
    expect((await browser.open(consent.address, { deny: '1' })).address).toBe(
      `${client.redirect_uri}?error=access_denied&state=a+b`,
    )
  })

  test.each([
    [{ client_id: 'other' }, 400],
    [{ redirect_uri: 'http://localhost:1/auth/callback' }, 400],
    [{ code_challenge: '' }, 400],
    [{ scope: 'openid email' }, 500],
  ])('%j leads nowhere', async (changes, status) => {
    // The single hop is the authorize address itself, which proves that the refusal was answered
    // in place and not sent on to the redirect address.
    expect(await new Visitor(platform).open(authorize(changes))).toMatchObject({ status, hops: [authorize(changes)] })
  })
})
