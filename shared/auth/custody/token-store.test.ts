import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { tokenClient } from '../testing/clients'
import { tokenFor, tokenWith } from '../testing/tokens'
import { sessionViewOfClaims, sessionViewOfToken, tokenCustodyStore } from '.'

beforeEach(() => void vi.useFakeTimers({ now: 1_000_000_500 }))
afterEach(() => vi.useRealTimers())

test('a token names its session', () => {
  const token = tokenFor('ada', 60, { email: 'ada@example.com', role: 7, is_anonymous: 'yes', user_metadata: { a: 1 } })
  expect(sessionViewOfToken(token)).toStrictEqual({
    access_token: token,
    token_type: 'bearer',
    expires_at: 1_000_060,
    expires_in: 60,
    user: {
      id: 'ada',
      aud: 'authenticated',
      email: 'ada@example.com',
      is_anonymous: false,
      app_metadata: {},
      user_metadata: { a: 1 },
      created_at: '',
    },
  })
})

test('an expired token names nobody, unless only its claims are asked', () => {
  expect(sessionViewOfToken(tokenFor('ada', -20))).toMatchObject({ expires_in: 0 })
  expect(sessionViewOfToken(tokenFor('ada', -31))).toBeNull()
  expect(sessionViewOfClaims(tokenFor('ada', -31))?.user.id).toBe('ada')
  expect(sessionViewOfClaims(tokenWith({ exp: 2e9 }))).toBeNull()
})

test('each read tells the change that it finds', async () => {
  const [first, second] = [tokenFor('ada', 100), tokenFor('ada', 200)]
  const { store, host } = tokenClient(null)
  const heard: unknown[] = []
  const stop = store.onChange((event, session) => heard.push([event, session?.access_token, store.status]))
  expect(store.status).toBe('unknown')
  for (host.token of [null, '', first, first, second, 'garbage', null]) await store.session()
  stop()
  host.token = first
  expect(await store.accessToken()).toBe(first)
  expect(heard).toEqual([
    ['INITIAL_SESSION', undefined, 'signed_out'],
    ['SIGNED_IN', first, 'signed_in'],
    ['TOKEN_REFRESHED', second, 'signed_in'],
    ['SIGNED_OUT', undefined, 'signed_out'],
  ])
})

test('a renewal takes the token of its own function, without asking the source', async () => {
  const accessToken = vi.fn(() => null)
  const store = tokenCustodyStore({ accessToken, refresh: () => tokenFor('ada') })
  expect((await store.refresh()).user.id).toBe('ada')
  expect(accessToken).not.toHaveBeenCalled()
})

test('what only the host’s sign-in may do is refused', async () => {
  const refusal = (action: string) => `${action} is done by this app's own sign-in, not through the database client.`
  const bare = tokenCustodyStore({ accessToken: () => null })
  await expect(bare.refresh()).rejects.toThrow(refusal('Signing in'))
  await expect(bare.signOut()).rejects.toThrow(refusal('Signing out'))
  await expect(bare.act('password')).rejects.toThrow(refusal('The session action "password"'))

  const { store } = tokenClient(tokenFor('ada'))
  await expect(store.signOut({ scope: 'others' })).rejects.toThrow(refusal('Signing out'))
  await store.signOut({ scope: 'local' })
  expect(store.status).toBe('signed_out')
})

test('a source that fails signs nobody out', async () => {
  const accessToken = vi.fn().mockResolvedValueOnce(tokenFor('ada')).mockRejectedValueOnce(new Error('no bridge'))
  const store = tokenCustodyStore({ accessToken })
  await store.session()
  await expect(store.session()).rejects.toThrow('no bridge')
  expect(store.status).toBe('signed_in')
})
