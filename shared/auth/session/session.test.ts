/*
 * Runs the session functions against two kinds of client: `tokenClient`, whose session a custody
 * store keeps, and `ordinaryClient`, which has an auth client of its own. Under custody the steps
 * go to the store as named actions and refresh tokens are refused; otherwise the auth client is
 * called and its errors come back as SignInError. The known person and the mark of a deliberate
 * sign-out outlast a single call, so the tests also check when each is dropped.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import { ordinaryClient, sessionOf, tokenClient } from '../testing/clients'
import { storageInMemory } from '../testing/storage'
import { tokenFor } from '../testing/tokens'
import {
  DELIBERATE_SIGN_OUT_KEY,
  endedByDeliberateSignOut,
  getPerson,
  getSession,
  heldSession,
  installHandedSession,
  installSession,
  invalidatePerson,
  refreshSession,
  signInWithOAuth,
  signInWithOtp,
  signInWithPassword,
  signOut,
  updatePerson,
  verifyMagicLink,
  verifyOtp,
} from '.'

const ada = sessionOf('ada', 'refresh-1')
const tokens = { access_token: 'a', refresh_token: 'r' }

afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

describe('the person', () => {
  test('is read once for all callers, until another person signs in', async () => {
    const { client, auth, tell } = ordinaryClient(ada)
    // The second call starts before the first read has ended and gets the same promise.
    expect(await Promise.all([getPerson(client), getPerson(client)])).toEqual([ada.user, ada.user])
    // A renewed token leaves the person the same, so this event does not drop the read.
    tell('TOKEN_REFRESHED')
    await getPerson(client)
    expect(auth.getUser).toHaveBeenCalledTimes(1)
    for (const change of [
      () => tell('SIGNED_OUT'),
      () => invalidatePerson(client),
      () => signInWithPassword(client, {}),
    ]) {
      // Only the count is cleared, and the person is still known at this point. One read
      // afterwards therefore proves that the change dropped them.
      auth.getUser.mockClear()
      await change()
      await getPerson(client)
      expect(auth.getUser).toHaveBeenCalledTimes(1)
    }
  })

  test('is asked for again after a read that failed or found nobody', async () => {
    const { client, auth } = ordinaryClient(ada)
    // The queued answers are used up in order: a 401 means nobody is signed in and gives null, a
    // 502 is a failure and rejects, and the third call gets Ada. Neither of the first two is kept,
    // because the entry's own handler is attached to the read before the caller awaits it and so
    // clears it first.
    auth.getUser.mockResolvedValueOnce({ data: { user: null }, error: { message: 'no', status: 401 } })
    auth.getUser.mockResolvedValueOnce({ data: { user: null }, error: { message: 'down', status: 502, code: 'bad' } })
    expect(await getPerson(client)).toBeNull()
    await expect(getPerson(client)).rejects.toMatchObject({ message: 'getPerson: down', status: 502, code: 'bad' })
    expect(await getPerson(client)).toBe(ada.user)
  })

  test('is asked for again when the next one’s token takes the place of theirs', async () => {
    const { client, host, store } = tokenClient(tokenFor('ada'))
    expect(await getPerson(client)).toMatchObject({ id: 'ada' })
    host.token = tokenFor('ben')
    // Only a read by the store brings the new token to light. `getPerson` alone would return the
    // kept promise without asking the store.
    await store.session()
    expect(await getPerson(client)).toMatchObject({ id: 'ben' })
  })

  test('stays known when an older read ends late', async () => {
    const { client, auth } = ordinaryClient(ada)
    const late = Promise.withResolvers<Awaited<ReturnType<typeof auth.getUser>>>()
    auth.getUser.mockReturnValueOnce(late.promise)
    const older = getPerson(client)
    // The older read began at epoch 0 and this raises it to 1. When that read later finds nobody,
    // its clean-up sees the differing epoch and leaves the newer read in place, so the last call
    // needs no third request.
    invalidatePerson(client)
    await getPerson(client)
    late.resolve({ data: { user: null }, error: null })
    await older
    await getPerson(client)
    expect(auth.getUser).toHaveBeenCalledTimes(2)
  })
})

describe('under custody', () => {
  // Each row gives the action the store must receive, the step that causes it, the payload passed
  // along and the error expected when no session comes back.
  test.each<[string, (client: object) => Promise<unknown>, object, string]>([
    [
      'password',
      (c) => signInWithPassword(c, { email: 'e' }),
      { email: 'e' },
      'signInWithPassword: no session came back from the sign-in',
    ],
    [
      'verify-otp',
      (c) => verifyOtp(c, { token: '1' }),
      { token: '1' },
      'verifyOtp: no session came back from the code',
    ],
    [
      'verify-otp',
      (c) => verifyMagicLink(c, 'h'),
      { type: 'magiclink', token_hash: 'h' },
      'verifyMagicLink: no session came back from the link',
    ],
    [
      'handed-adopt',
      (c) => installHandedSession(c, tokens),
      tokens,
      'installHandedSession: no session came back from the handed tokens',
    ],
    [
      'update-user',
      (c) => updatePerson(c, { a: 1 }, { b: 2 }),
      { attributes: { a: 1 }, b: 2 },
      'updatePerson: the session has ended',
    ],
  ])('the store is asked for %s (%#)', async (action, step, payload, withoutSession) => {
    // The step runs twice: the first answer carries a session, the second none. The client starts
    // without a token, so the session in the result can only come from here.
    const act = vi.fn().mockResolvedValueOnce(ada).mockResolvedValueOnce(null)
    const { client } = tokenClient(null, { act })
    // An update returns the person alone, the other steps the session together with its person.
    expect(await step(client)).toEqual(action === 'update-user' ? ada.user : { session: ada, person: ada.user })
    expect(act).toHaveBeenCalledWith(action, payload)
    await expect(step(client)).rejects.toThrow(withoutSession)
  })

  test('a provider’s page is opened, unless the caller opens it', async () => {
    const assign = vi.fn()
    vi.stubGlobal('location', { assign })
    const started = { provider: 'google', url: 'https://provider.test' }
    const { client } = tokenClient(null, { call: async () => started })
    expect(await signInWithOAuth(client, { provider: 'google', options: { skipBrowserRedirect: true } })).toEqual(
      started,
    )
    await signInWithOAuth(client, { provider: 'google' })
    // One call in all: the first sign-in only returned the address for the caller to open.
    expect(assign.mock.calls).toEqual([[started.url]])
  })

  test('a refresh token is never taken', async () => {
    const { client } = tokenClient(tokenFor('ada'))
    const refusal = { name: 'SignInError', status: 400, code: 'session_custody' }
    await expect(installSession(client, tokens)).rejects.toMatchObject(refusal)
    await expect(refreshSession(client, 'r')).rejects.toMatchObject(refusal)
    // A renewal without a token of the caller's own is allowed, since the store then does the
    // work.
    const session = await refreshSession(client)
    // The session read from the store is refused, while Ada's, made with a refresh token, comes
    // back as the same object.
    expect(() => heldSession(session)).toThrow(expect.objectContaining(refusal))
    expect(heldSession(ada)).toBe(ada)
  })

  test('an unavailable store is not taken for signed out', async () => {
    // Null would tell callers that nobody is signed in, so a store that cannot answer has to
    // reject instead.
    const { client } = tokenClient(null, { status: 'unavailable' })
    await expect(getSession(client)).rejects.toMatchObject({ code: 'custody_unavailable' })
    await expect(getPerson(client)).rejects.toMatchObject({ code: 'custody_unavailable' })
  })
})

describe('with an auth client', () => {
  test('its refusal is thrown with the door’s name', async () => {
    const { client, auth } = ordinaryClient(ada)
    const error = { message: 'Too many mails', status: 429, code: 'over_limit' }
    auth.signInWithOtp.mockResolvedValue({ data: null, error })
    // The message stays apart from the door's name in `reason`, and the auth client's error is
    // kept whole as the cause.
    await expect(signInWithOtp(client, {})).rejects.toMatchObject({
      door: 'signInWithOtp',
      reason: error.message,
      cause: error,
    })
    expect(await installHandedSession(client, tokens)).toEqual({ session: ada, person: ada.user })
  })

  test('a code may sign nobody in, while a link, tokens and a renewal must', async () => {
    const { client } = ordinaryClient(null)
    // Null is a proper result here, so callers of `verifyOtp` must be ready for a missing session.
    expect(await verifyOtp(client, {})).toEqual({ session: null, person: null })
    await expect(verifyMagicLink(client, 'h')).rejects.toThrow('no session came back from the link')
    await expect(installSession(client, tokens)).rejects.toThrow('no session came back from the tokens')
    await expect(refreshSession(client)).rejects.toMatchObject({ reason: 'Auth session missing!', status: 400 })
  })
})

test('a deliberate sign-out is known as one for 30 seconds, here and in other pages', async () => {
  const at = 1_000_000
  const storage = storageInMemory()
  // The clock stands still from here on, so the mark is made at exactly 1,000,000 and every offset
  // below counts from there.
  vi.useFakeTimers({ now: at })
  vi.stubGlobal('localStorage', storage)
  const { client, store } = tokenClient(tokenFor('ada'))
  await store.session()
  // Ending only the other sessions leaves no mark.
  await signOut(ordinaryClient(ada).client, 'others')
  expect(endedByDeliberateSignOut()).toBe(false)

  // The question is asked inside the listener, which proves that the mark is set before the store
  // announces the sign-out. A listener told earlier would take it for an unexpected end.
  const whenHeard = vi.fn(() => endedByDeliberateSignOut())
  store.onChange(whenHeard)
  await signOut(client)
  expect(whenHeard).toHaveReturnedWith(true)
  // Both ends of the window count: 0 and 30,000 ms lie within it, 30,001 does not, and neither
  // does a moment before the mark.
  expect([-1, 30_001].filter((ms) => endedByDeliberateSignOut(at + ms))).toEqual([])
  expect([0, 30_000].filter((ms) => endedByDeliberateSignOut(at + ms))).toEqual([0, 30_000])
  expect(storage.getItem(DELIBERATE_SIGN_OUT_KEY)).toBe('1000000')

  // A sign-out that fails must take its mark back. Time has not moved, so the mark left by the
  // earlier sign-out would otherwise still count.
  await expect(signOut(tokenClient(null, { signOut: () => Promise.reject(new Error('no')) }).client)).rejects.toThrow(
    'no',
  )
  expect(endedByDeliberateSignOut()).toBe(false)
  // A stored text that is no number counts as no mark.
  storage.setItem(DELIBERATE_SIGN_OUT_KEY, 'soon')
  expect(endedByDeliberateSignOut()).toBe(false)
  // Written straight to storage, as another page would leave it, 5 ms before the present moment.
  storage.setItem(DELIBERATE_SIGN_OUT_KEY, String(at - 5))
  expect(endedByDeliberateSignOut()).toBe(true)
})
