import type { AuthError, Session } from './auth-client'
import { ownAuthOf } from './client'
import { custodyStoreOf } from './registry'
import { heldOrUnavailable } from './unavailable'

export interface SessionPerson {
  readonly userId: string
  readonly isAnonymous: boolean
  readonly accessToken: string | null
}

/** The auth client refused to read the session. The error has the refusal's name, by which callers tell its cause. */
export class SessionReadError extends Error {
  declare readonly status?: number
  declare readonly code?: string

  constructor(refusal: AuthError) {
    super(`getSession: ${refusal.message}`, { cause: refusal })
    this.name = refusal.name || 'SessionReadError'
    if (refusal.status !== undefined) this.status = refusal.status
    if (refusal.code !== undefined) this.code = refusal.code
  }
}

async function sessionOf(client: unknown): Promise<Session | null> {
  const store = custodyStoreOf(client)
  if (store) return heldOrUnavailable(store, 'readSessionPerson')
  const loaded = await ownAuthOf(client, 'getSession')?.getSession()
  if (loaded?.error) throw new SessionReadError(loaded.error)
  return loaded?.data.session ?? null
}

/** Who is signed in on a client, read from its session without a request of its own. */
export async function readSessionPerson(client: unknown): Promise<SessionPerson | null> {
  const session = await sessionOf(client)
  if (!session?.user?.id) return null
  return {
    userId: session.user.id,
    isAnonymous: session.user.is_anonymous === true,
    accessToken: session.access_token ?? null,
  }
}
