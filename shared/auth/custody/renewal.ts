import type { AuthClient, AuthError, AuthResult, SessionAndUser } from './auth-client'
import { ownAuthOf } from './client'
import { custodyStoreOf } from './registry'

/** Named and shaped as the auth client's own error for a missing session, so that one check recognises both. */
export class AuthSessionMissingError extends Error {
  override readonly name = 'AuthSessionMissingError'
  readonly status = 400
  readonly __isAuthError = true

  constructor() {
    super('Auth session missing!')
  }
}

const refusal = (error: AuthError): AuthResult<SessionAndUser> => ({ data: { session: null, user: null }, error })

/** Renews an auth client's session with exactly one rotation of its refresh token. */
export async function refreshSessionOnce(
  auth: Pick<AuthClient, 'getSession' | 'refreshSession'> & Partial<AuthClient>,
): Promise<AuthResult<SessionAndUser>> {
  // Loading a session that is due renews it already; renewing again would spend a second refresh token.
  let renewedMeanwhile = false
  const listening = auth.onAuthStateChange?.((event) => {
    if (event === 'TOKEN_REFRESHED') renewedMeanwhile = true
  })
  try {
    const { data, error } = await auth.getSession()
    if (error) return refusal(error)
    const { session } = data
    if (!session?.refresh_token) return refusal(new AuthSessionMissingError())
    if (renewedMeanwhile) return { data: { session, user: session.user ?? null }, error: null }
    return await auth.refreshSession({ ...session, refresh_token: session.refresh_token })
  } finally {
    listening?.data.subscription.unsubscribe()
  }
}

/**
 * Renews the client's token now, or returns null. Call it when a refusal shows that the token has expired: merely
 * reading the token again trusts this computer's clock, and could give the same one.
 */
export async function renewAccessToken(client: unknown): Promise<string | null> {
  try {
    const store = custodyStoreOf(client)
    if (store) return (await store.refresh()).access_token
    const auth = ownAuthOf(client, 'getSession', 'refreshSession')
    if (!auth) return null
    const { data, error } = await refreshSessionOnce(auth)
    return error ? null : (data.session?.access_token ?? null)
  } catch {
    // The caller still holds the refusal that made it ask, and reports that one.
    return null
  }
}
