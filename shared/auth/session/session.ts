/*
 * Reads, watches and renews a client's session and changes its person's details. Where it matters
 * how the session is kept, a function first asks custodyStoreOf for a store. With a store, the
 * store does the work; without one, the client's own auth client does, and dataOf unpacks its
 * answer under the name of the called function. Passing a refresh token to a client under custody
 * is refused, not ignored.
 */
import type { Session } from '../custody/auth-client'
import { hearSessionChanges } from '../custody/changes'
import { ownAuthOf } from '../custody/client'
import { custodyStoreOf } from '../custody/registry'
import { refreshSessionOnce } from '../custody/renewal'
import type { SessionUser } from '../custody/session-view'
import type { SessionListener } from '../custody/store'
import { heldOrUnavailable } from '../custody/unavailable'
import { SignInError } from '../sign-in-error'
import { changingPerson } from './person'
import { authFor, custodyRefusal, dataOf } from './refusals'

/**
 * Where ownAuthOf finds no auth client, its empty result is the answer and nothing is asked.
 */
export async function getSession(client: object): Promise<Session | null> {
  const store = custodyStoreOf(client)
  if (store) return heldOrUnavailable(store, 'getSession')
  const auth = ownAuthOf(client, 'getSession')
  return auth && dataOf('getSession', await auth.getSession()).session
}

/** The same session, for a caller that needs its refresh token. A session under custody has none. */
export function heldSession(session: Session): Session & { readonly refresh_token: string } {
  if (hasRefreshToken(session)) return session
  throw custodyRefusal('heldSession', "this session's refresh token is held on the server")
}

/**
 * An empty string counts as no refresh token, so heldSession refuses it like an absent one.
 */
const hasRefreshToken = (session: Session): session is Session & { readonly refresh_token: string } =>
  typeof session.refresh_token === 'string' && session.refresh_token !== ''

/** Returns the function that ends the listening. */
export function onSessionChange(client: object, listener: SessionListener): () => void {
  const stop = hearSessionChanges(client, listener)
  if (!stop) throw new SignInError('onSessionChange', 'this client has no sign-in')
  return stop
}

export async function refreshSession(client: object, refreshToken?: string): Promise<Session> {
  const door = 'refreshSession'
  const store = custodyStoreOf(client)
  if (store) {
    // An empty token counts as none, here and in the branch without a store.
    if (!refreshToken) return store.refresh()
    throw custodyRefusal(door, 'this page holds its session on the server; a refresh token is never used here')
  }
  const auth = authFor(door, client, 'getSession', 'refreshSession')
  const result = await (refreshToken ? auth.refreshSession({ refresh_token: refreshToken }) : refreshSessionOnce(auth))
  const { session } = dataOf(door, result)
  if (!session) throw new SignInError(door, 'no session came back from the refresh')
  return session
}

export async function updatePerson(client: object, attributes: object, options?: object): Promise<SessionUser | null> {
  const door = 'updatePerson'
  const store = custodyStoreOf(client)
  if (store) {
    const session = await changingPerson(client, store.act('update-user', { attributes, ...options }))
    // The store's answer must hold a session. The path below returns whatever user came back,
    // which may be null.
    if (!session) throw new SignInError(door, 'the session has ended')
    return session.user
  }
  const auth = authFor(door, client, 'updateUser')
  const update = options ? auth.updateUser(attributes, options) : auth.updateUser(attributes)
  return dataOf(door, await changingPerson(client, update)).user
}
