/*
 * Runs sign-outs against a client with a fake clock, an in-memory storage and a scripted server.
 * Responses are taken from one queue in the order of the requests, so a test must queue the
 * renewal's response before the logout's. The tests look at two results separately: the session
 * ending here, and `revoked`, which tells whether the server let go of it. Each test builds its
 * own client, so nothing carries over.
 */
import { expect, test, vi } from 'vitest'
import type { OrvekOAuth } from './client'
import { granted, refused, scriptedClient, tokenOf } from './testing/scripted-client'

/**
 * Serial 1 sets it apart from the serial 0 token that `holding` adopts, so the logout header shows
 * which of the two was sent.
 */
const RENEWED = tokenOf('ada', 1)
/**
 * The body must be null, since the Response constructor throws on any other body with 204.
 */
const status = (status: number) => new Response(null, { status })
/** Whether the server no longer holds the session, once that is known. */
const revokedBy = async (client: OrvekOAuth) => (await client.signOut()).revoked
const logoutAs = (token: string) => ({
  url: 'https://auth.example/auth/v1/logout?scope=local',
  headers: { authorization: `Bearer ${token}` },
})

test('with nobody signed in no request is made, and every listener hears of it though one throws', async () => {
  const { client, requests } = scriptedClient()
  const [heard, gone] = [vi.fn(), vi.fn()]
  client.onChange(() => {
    throw new Error('broken listener')
  })
  // Subscribed and unsubscribed at once.
  client.onChange(gone)()
  client.onChange(heard)

  expect(await revokedBy(client)).toBeNull()
  expect(requests).toEqual([])
  expect(gone).not.toHaveBeenCalled()
  expect(heard.mock.calls).toMatchObject([[{ type: 'signed_out', reason: 'user' }]])
})

test.each([
  [status(204), true],
  [status(403), true],
  [status(404), true],
  [status(500), false],
  [new Error('offline'), false],
])('the session ends here whatever the server responds (%#)', async (response, revoked) => {
  const { client, responses, requests, holding } = scriptedClient()
  // Exactly 30 s left still counts as live enough, so the logout is the one request made.
  const token = await holding(30_000)
  responses.push(response)
  expect(await revokedBy(client)).toBe(revoked)
  expect(await client.getSession()).toBeNull()
  expect(requests).toMatchObject([logoutAs(token)])
})

test.each([
  ['granted', granted(RENEWED), true, [logoutAs(RENEWED)]],
  ['refused for good', refused(400, { error: 'invalid_grant' }), true, []],
  ['unreachable', new Error('offline'), false, []],
])('a token about to expire is renewed first, and that is %s', async (_case, response, revoked, logouts) => {
  const { client, responses, requests, holding, stored } = scriptedClient()
  // One millisecond short of the 30 s limit, so a renewal goes out first.
  await holding(29_999)
  responses.push(response, status(204))
  expect(await revokedBy(client)).toBe(revoked)
  // The first request is the renewal. After a failed one the queued 204 stays unused, because
  // there is no live token to log out with.
  expect(requests.slice(1)).toMatchObject(logouts)
  expect(await stored()).toMatchObject({ kind: 'guest' })
})

test('renewal and logout get 15 s together', async () => {
  const { client, clock, holding, respondLater } = scriptedClient()
  await holding(0)
  const renewal = respondLater()
  respondLater()
  // The renewal takes 10 s of the shared limit, so the logout has 5 s left. With 15 s of its own
  // it would still be pending at the end.
  const signingOut = revokedBy(client)
  await clock.advance(10_000)
  renewal.resolve(granted(RENEWED))
  await clock.advance(5000)
  expect(await signingOut).toBe(false)
})

test('a sign-out during a renewal logs out with the renewed token', async () => {
  const { client, clock, responses, requests, holding, respondLater } = scriptedClient()
  await holding(0)
  const renewal = respondLater()
  responses.push(status(204))
  const asking = client.getAccessToken()
  // Lets the renewal's request go out before the sign-out begins.
  await clock.advance(0)
  const signingOut = revokedBy(client)
  await clock.advance(0)
  renewal.resolve(granted(RENEWED))

  expect({ token: await asking, revoked: await signingOut }).toEqual({ token: null, revoked: true })
  expect(requests.slice(1)).toMatchObject([logoutAs(RENEWED)])
})

test('a session that cannot be removed from the storage is still ended on the server', async () => {
  const { client, storage, responses, requests, holding } = scriptedClient()
  const token = await holding(3_600_000)
  // Mocked after the session was adopted, so that the write that fails is the sign-out's.
  vi.spyOn(storage, 'setItem').mockRejectedValue(new Error('disk full'))
  responses.push(status(204))
  await expect(client.signOut()).rejects.toThrow('disk full')
  expect(requests).toMatchObject([logoutAs(token)])
})

test('a renewal that ends while the sign-out is being stored is not repeated', async () => {
  const { client, clock, storage, responses, requests, holding, respondLater } = scriptedClient()
  await holding(0)
  const renewal = respondLater()
  responses.push(status(204))
  const asking = client.getAccessToken()
  await clock.advance(0)
  const { setItem } = storage
  const sealing = Promise.withResolvers<void>()
  // Holds the sign-out's write back until `sealing` resolves. The original `setItem` was taken out
  // beforehand, or this function would call itself.
  storage.setItem = (key, text) => sealing.promise.then(() => setItem(key, text))
  const signingOut = revokedBy(client)
  await clock.advance(0)
  const response = granted(RENEWED)
  // The body is read in advance, so that the renewal need not wait for a real stream while the
  // fake clock advances.
  vi.spyOn(response, 'text').mockResolvedValue(await response.text())
  renewal.resolve(response)
  await clock.advance(0)
  sealing.resolve()

  expect({ token: await asking, revoked: await signingOut }).toEqual({ token: null, revoked: true })
  // One logout and no second renewal: the sign-out finds the token that the finished renewal left
  // behind.
  expect(requests.slice(1)).toMatchObject([logoutAs(RENEWED)])
})
