import { withinTime } from '@quendal/kit/within-time'
import type { AccessToken, AuthServer } from './auth-server'
import { GrantRefusedError } from './errors'
import type { SessionRecord } from './session-record'
import type { Setup } from './setup'
import type { AuthenticatedRecord } from './stored-session'

/** A token with less left than this might have expired by the time the server looks at it. */
const LIVE_ENOUGH_MS = 30_000

export interface SignedOut {
  /** Whether the server no longer holds the session; null when nobody was signed in. It never rejects. */
  readonly revoked: Promise<boolean | null>
}

/** Returns as soon as the session has ended here, whatever the network does. The server is told meanwhile. */
export async function signOut(setup: Setup, record: SessionRecord, server: AuthServer): Promise<SignedOut> {
  const { stored, cleared } = await record.locked(async (locked) => {
    const stored = await locked.load()
    const [cleared] = await Promise.allSettled([locked.clear('user')])
    return { stored, cleared }
  })
  // Also when the record could not be written: what stays in the storage is then at least worthless.
  const revoked = stored ? revoke(setup, server, stored) : Promise.resolve(null)
  if (cleared.status === 'rejected') throw cleared.reason
  return { revoked }
}

function revoke(setup: Setup, server: AuthServer, stored: AuthenticatedRecord): Promise<boolean> {
  return withinTime(setup.timers, setup.requestTimeoutMs, 'the sign-in service', async (signal) => {
    const live = await liveToken(setup, server, stored)
    return server.logOut(live.accessToken, signal)
  }).catch((failure: unknown) => failure instanceof GrantRefusedError)
}

/** The server refuses an expired token just as it refuses one of an ended session, but lets the session live. */
async function liveToken(setup: Setup, server: AuthServer, stored: AuthenticatedRecord): Promise<AccessToken> {
  const isLive = ({ expiresAtMs }: AccessToken) => expiresAtMs - setup.now() >= LIVE_ENOUGH_MS
  if (isLive(stored)) return stored
  const refreshToken = await setup.seal.decrypt(stored.refreshToken)
  const renewed = server.renewedWith(refreshToken)
  return renewed && isLive(renewed) ? renewed : server.refresh(stored.clientId, refreshToken)
}
