import { describe, expect, test, vi } from 'vitest'
import { ordinaryClient, sessionOf, tokenClient } from '../testing/clients'
import { tokenFor } from '../testing/tokens'
import {
  authOf,
  bindCustodyClient,
  bindTokenSession,
  custodyStoreOf,
  heldOrUnavailable,
  readSessionPerson,
  refreshSessionOnce,
  renewAccessToken,
  SessionReadError,
  sessionCredentials,
} from '.'

const switchedOff = {
  get auth() {
    throw new Error('switched off')
  },
}

test('the latest binding counts, also through a proxy and for a frozen client', () => {
  const { client } = tokenClient(null)
  const { store: later } = tokenClient(null)
  bindCustodyClient(client, later)
  expect(custodyStoreOf(client)).toBe(later)
  expect(custodyStoreOf(new Proxy(client, {}))).toBe(later)
  const frozen = Object.freeze({})
  bindCustodyClient(frozen, later)
  expect(custodyStoreOf(frozen)).toBe(later)
})

test.each([[null], ['text'], [7], [{}], [switchedOff]])(
  'what has no session is nobody, and no error (%#)',
  async (client) => {
    expect(custodyStoreOf(client)).toBeUndefined()
    expect(authOf(client)).toBeNull()
    expect(await sessionCredentials(client).get()).toBeNull()
    expect(await renewAccessToken(client)).toBeNull()
    expect(await readSessionPerson(client)).toBeNull()
    sessionCredentials(client).onChange(() => {})()
  },
)

test('any client’s auth is narrowed to reading and listening', async () => {
  const { client, auth } = ordinaryClient(null)
  expect(authOf(client)).toBe(auth)
  expect(authOf({ auth: { getSession: auth.getSession } })).toBeNull()

  const bound = tokenClient(tokenFor('ada'))
  const heard = vi.fn()
  const listening = authOf(bound.client)?.onAuthStateChange(heard)
  expect((await authOf(bound.client)?.getSession())?.data.session?.user.id).toBe('ada')
  listening?.data.subscription.unsubscribe()
  await bound.store.signOut()
  expect(heard.mock.calls.map(([event]) => event)).toEqual(['INITIAL_SESSION'])
})

test('credentials follow a store that is bound after they were made', async () => {
  const own = sessionOf('ada')
  const { client } = ordinaryClient(own)
  const credentials = sessionCredentials(client)
  expect(await credentials.get()).toEqual({ kind: 'user', accessToken: own.access_token })
  const token = tokenFor('bob')
  bindTokenSession(client, { accessToken: () => token })
  const changed = vi.fn()
  credentials.onChange(changed)
  expect(await credentials.get()).toEqual({ kind: 'user', accessToken: token })
  expect(changed.mock.calls).toEqual([[]])
})

describe('renewing', () => {
  test('a store is asked again, and its refusal is no error', async () => {
    const { client, host } = tokenClient(null)
    expect(await renewAccessToken(client)).toBeNull()
    host.token = tokenFor('ada')
    expect(await renewAccessToken(client)).toBe(host.token)
  })

  test('an auth client rotates its refresh token once', async () => {
    const session = sessionOf('ada', 'refresh-1')
    const { client, auth, tell, listeners } = ordinaryClient(session)
    expect(await renewAccessToken(client)).toBe(session.access_token)
    auth.getSession.mockImplementationOnce(async () => {
      tell('TOKEN_REFRESHED')
      return { data: { session }, error: null }
    })
    expect(await renewAccessToken(client)).toBe(session.access_token)
    expect(auth.refreshSession.mock.calls).toMatchObject([[{ refresh_token: 'refresh-1' }]])
    expect(listeners.size).toBe(0)
  })

  test('a session without a refresh token counts as missing', async () => {
    const { error } = await refreshSessionOnce(ordinaryClient(sessionOf('ada')).auth)
    expect(error).toMatchObject({ name: 'AuthSessionMissingError', status: 400, message: 'Auth session missing!' })
  })
})

test.each([
  [{ problem: { detail: 'timed out' }, lastFailure: 'reset' }, 'timed out'],
  [{ lastFailure: 'reset' }, 'reset'],
  [{}, 'no answer yet'],
])('unavailable custody is not a sign-out: %j', async (known, detail) => {
  const { store } = tokenClient(null, { status: 'unavailable', ...known })
  await expect(heldOrUnavailable(store, 'read')).rejects.toMatchObject({
    status: 503,
    code: 'custody_unavailable',
    message: `session custody read: unavailable (${detail}); nobody was signed out`,
  })
})

test('the person is read from the settled session, and a refused read keeps its name', async () => {
  const session = sessionOf('ada')
  expect(await readSessionPerson(tokenClient(null, { settledSession: async () => session }).client)).toEqual({
    userId: 'ada',
    isAnonymous: false,
    accessToken: session.access_token,
  })
  const { client, auth } = ordinaryClient(null)
  auth.getSession.mockResolvedValue({
    data: { session: null },
    error: { name: 'FetchError', message: 'down', status: 0 },
  })
  const failure = await readSessionPerson(client).catch((error) => error)
  expect(failure).toBeInstanceOf(SessionReadError)
  expect(failure).toMatchObject({ name: 'FetchError', message: 'getSession: down', status: 0 })
})
