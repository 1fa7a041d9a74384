import { expect, test } from 'vitest'
import { granted, refused, SESSION_KEY, scriptedClient, tokenOf } from './testing/scripted-client'

const RENEWED = tokenOf('ada', 1)
const HOUR = 3_600_000

test('a token serves until a minute before its end; then all who ask share one renewal', async () => {
  const { client, clock, responses, requests, events, holding, stored } = scriptedClient()
  const first = await holding(60_001)
  expect(await client.getAccessToken()).toBe(first)

  await clock.advance(1)
  responses.push(granted(RENEWED))
  const tokens = await Promise.all([client.getAccessToken(), client.getAccessToken(), client.refresh()])
  expect(tokens).toEqual([RENEWED, RENEWED, RENEWED])
  expect(requests.map(({ body }) => body)).toEqual(['grant_type=refresh_token&client_id=app&refresh_token=first'])
  expect(await stored()).toMatchObject({ accessToken: RENEWED, refreshToken: 'next' })
  expect(events).toMatchObject([{ type: 'refreshed', session: { accessToken: RENEWED } }])
})

test('a token that was renewed while the clock was ahead is renewed again once the clock is right', async () => {
  const ahead = 400 * 24 * HOUR
  const clock = { now: Date.UTC(2030, 0) + ahead }
  const { client, responses, holding } = scriptedClient({}, { now: () => clock.now })
  await holding(0 - ahead)
  const hourLong = tokenOf('ada', 1, { iat: 1000, exp: 4600 })
  responses.push(granted(hourLong), granted(RENEWED))
  expect([await client.getAccessToken(), await client.getAccessToken()]).toEqual([hourLong, hourLong])
  clock.now -= ahead
  expect(await client.getAccessToken()).toBe(RENEWED)
})

test('a sealed refresh token goes to a JSON endpoint in plain, and stays when no new one comes', async () => {
  const seal = { encrypt: (plain: string) => `<${plain}>`, decrypt: (sealed: string) => sealed.slice(1, -1) }
  const refreshEndpoint = { url: 'https://web.example/renew', body: 'json' } as const
  const { client, responses, requests, holding, stored } = scriptedClient({ refreshEndpoint }, { seal })
  await holding(0)
  responses.push(granted(RENEWED, { refresh_token: undefined }))

  expect(await client.getAccessToken()).toBe(RENEWED)
  expect(requests).toMatchObject([{ url: refreshEndpoint.url, body: '{"refresh_token":"first"}' }])
  expect(await stored()).toMatchObject({ refreshToken: '<first>' })
})

test('without the service a good token still serves, an expired or rejected one fails, and the session stays', async () => {
  const { client, clock, holding, respondLater, requests, stored } = scriptedClient()
  const first = await holding(30_000)
  expect(await client.getAccessToken()).toBe(first)
  await expect(client.refresh(first)).rejects.toMatchObject({ code: 'transient' })

  await clock.advance(30_000)
  respondLater()
  const timedOut = expect(client.getAccessToken()).rejects.toThrow(/^the sign-in service is unreachable: /)
  await expect.poll(() => requests.length).toBe(3)
  await clock.advance(15_000)
  await timedOut
  expect(await stored()).toMatchObject({ accessToken: first, refreshToken: 'first' })
})

test.each([
  ['session_ended', refused(400, { error: 'invalid_grant' }), {}],
  ['person_changed', granted(tokenOf('ben')), {}],
  ['unreadable', null, { seal: { encrypt: String, decrypt: () => Promise.reject(new Error('no key')) } }],
])('a renewal signs out with the reason %s', async (reason, response, ports) => {
  const { client, responses, events, holding } = scriptedClient({}, ports)
  await holding(0)
  if (response) responses.push(response)
  expect(await client.getAccessToken()).toBeNull()
  expect(await client.readSnapshot()).toMatchObject({ kind: 'guest', reason })
  expect(events).toMatchObject([{ type: 'signed_out', reason }])
})

test('a rejected token is renewed although it is fresh; for an older one the stored token is returned', async () => {
  const { client, responses, requests, holding } = scriptedClient()
  const first = await holding(HOUR)
  responses.push(granted(RENEWED))
  // The first call starts a renewal that knows of no rejection, and would return the very token that was refused.
  expect(await Promise.all([client.refresh(), client.refresh(first)])).toEqual([first, RENEWED])
  expect(await client.refresh(first)).toBe(RENEWED)
  expect(requests).toHaveLength(1)
})

test.each([
  ['is granted', () => granted(RENEWED)],
  ['is refused', () => refused(400, { error: 'refresh_token_already_used' })],
  ['fails', () => refused(503, {})],
])('a renewal that %s gives way to a session stored meanwhile, and to a sign-out', async (_case, response) => {
  for (const winner of [tokenOf('ben'), null]) {
    const { client, clock, responses, requests, holding, respondLater } = scriptedClient()
    await holding(45_000)
    const late = respondLater()
    const asking = client.getAccessToken()
    await expect.poll(() => requests.length).toBe(1)

    responses.push(new Response(null, { status: 204 }))
    if (winner) await client.adoptTokens({ accessToken: winner, refreshToken: 'his', expiresAtMs: clock.now() + HOUR })
    else await client.signOut()
    late.resolve(response())
    expect({ asked: await asking, stored: await client.getAccessToken() }).toEqual({ asked: winner, stored: winner })
  }
})

const FIELDS = { clientId: 'app', personId: 'ada', accessToken: 'a', refreshToken: 'r', expiresAtMs: 9e15 }

test.each([
  [{ v: 1, ...FIELDS }, 'a', { v: 2, kind: 'authenticated', revision: expect.any(String), ...FIELDS }],
  [{ v: 2, kind: 'authenticated', revision: 'x', ...FIELDS, clientId: 'other' }, null, { reason: 'client_changed' }],
  [{ v: 2, kind: 'authenticated', revision: 'x', ...FIELDS, expiresAtMs: '1' }, null, { reason: 'unreadable' }],
  [{ v: 2, kind: 'guest', revision: 'x', reason: 'bored' }, null, { reason: 'unreadable' }],
  [{ v: 2, kind: 'guest', revision: 'x', reason: 'user' }, null, { revision: 'x', reason: 'user' }],
  ['{broken', null, { reason: 'unreadable' }],
])('the stored record %j gives the token %s', async (record, token, afterwards) => {
  const { client, storage, stored } = scriptedClient()
  await storage.setItem(SESSION_KEY, typeof record === 'string' ? record : JSON.stringify(record))
  expect(await client.getAccessToken()).toBe(token)
  expect(await stored()).toMatchObject(afterwards)
})

test('a commit runs only while its revision is the current one', async () => {
  const { client, holding } = scriptedClient()
  expect(await client.withCurrentRevision(null, () => 1)).toEqual({ current: true, value: 1 })
  await holding(HOUR)
  const { revision } = await client.readSnapshot()
  expect(await client.withCurrentRevision(revision, () => 2)).toEqual({ current: true, value: 2 })
  await holding(HOUR)
  expect(await client.withCurrentRevision(revision, () => 3)).toEqual({ current: false })
})
