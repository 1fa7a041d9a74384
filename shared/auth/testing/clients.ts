/*
 * Makes sessions and clients for tests, of both kinds the session functions tell apart.
 * tokenClient binds a real token store to an empty object, and its token can be changed through
 * `host`. ordinaryClient carries a mock auth client whose operations all succeed with one fixed
 * session, and `tell` plays its events to the listeners.
 */
import { vi } from 'vitest'
import {
  type AuthClient,
  bindCustodyClient,
  type Session,
  type SessionCustodyStore,
  type SessionEvent,
  type SessionListener,
  sessionViewOfClaims,
  tokenCustodyStore,
} from '../custody'
import { tokenFor } from './tokens'

/**
 * The session is derived from a fresh token's claims. Without a refresh token the property is
 * absent, not undefined, which matters to strict comparisons.
 */
export function sessionOf(person: string, refresh_token?: string): Session {
  const view = sessionViewOfClaims(tokenFor(person))
  if (!view) throw new Error(`No session for "${person}"`)
  return refresh_token === undefined ? view : { ...view, refresh_token }
}

/** A client under custody, whose host hands it the token in `host.token`. */
export function tokenClient(token: string | null, overrides: Partial<SessionCustodyStore> = {}) {
  // The store reads this object through a closure, so writing `host.token` later changes what it
  // finds; signing out empties it.
  const host = { token }
  const signOut = () => {
    host.token = null
  }
  const store = tokenCustodyStore({ accessToken: () => host.token, signOut })
  // Copying descriptors keeps a getter in `overrides` a getter; Object.assign would read it once
  // and store the value.
  Object.defineProperties(store, Object.getOwnPropertyDescriptors(overrides))
  const client = {}
  bindCustodyClient(client, store)
  return { client, store, host }
}

/** Has another person take over this page's session, or nobody. */
export async function changePagePerson(next: string | null): Promise<void> {
  const { host, store } = tokenClient(tokenFor('somebody'))
  // Read once as "somebody" first, so that the second reading finds a change. With "somebody" as
  // `next` the person would stay the same.
  await store.session()
  host.token = next && tokenFor(next)
  await store.session()
}

/** A client with an auth client of its own, on which every operation succeeds with this session. */
export function ordinaryClient(session: Session | null) {
  const listeners = new Set<SessionListener>()
  // The argument only fixes the type of the mock, so that each one is typed as its own operation.
  const succeedingWith = <Operation extends Exclude<keyof AuthClient, 'onAuthStateChange'>>(_name: Operation) => {
    const data = { session, user: session?.user ?? null, provider: 'google', url: 'https://provider.test' }
    return vi.fn((async () => ({ data, error: null })) as AuthClient[Operation])
  }
  const auth = {
    getSession: succeedingWith('getSession'),
    getUser: succeedingWith('getUser'),
    refreshSession: succeedingWith('refreshSession'),
    setSession: succeedingWith('setSession'),
    signInWithPassword: succeedingWith('signInWithPassword'),
    signInWithOtp: succeedingWith('signInWithOtp'),
    verifyOtp: succeedingWith('verifyOtp'),
    signInWithOAuth: succeedingWith('signInWithOAuth'),
    signOut: succeedingWith('signOut'),
    updateUser: succeedingWith('updateUser'),
    // Listeners sit in a Set: the same function added twice is told once, and one unsubscribe
    // removes it.
    onAuthStateChange(listener: SessionListener) {
      listeners.add(listener)
      return { data: { subscription: { unsubscribe: () => void listeners.delete(listener) } } }
    },
  } satisfies AuthClient
  const tell = (event: SessionEvent) => {
    for (const listener of listeners) listener(event, session)
  }
  return { client: { auth }, auth, tell, listeners }
}
