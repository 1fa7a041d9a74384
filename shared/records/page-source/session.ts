import { authOf, type SessionReader } from '@quendal/auth/custody/auth-of'
import { safeAuth } from '@quendal/data/connection/read-auth'
import { lazyModule } from '@quendal/data/lazy'

/** How long a call of the record store waits for somebody to be signed in. */
export const SESSION_WAIT_MS = 3000

async function holdsSession(auth: Partial<SessionReader> | undefined): Promise<boolean> {
  try {
    return !auth?.getSession || Boolean((await auth.getSession()).data.session)
  } catch {
    // Whether somebody is signed in cannot be told here, so the call goes out and the store decides.
    return true
  }
}

async function sessionArrives(auth: Partial<SessionReader> | undefined): Promise<boolean> {
  const { promise: arrived, resolve } = Promise.withResolvers<boolean>()
  const timer = setTimeout(resolve, SESSION_WAIT_MS, false)
  try {
    const listening = auth?.onAuthStateChange?.((event, session) => {
      if (session || event === 'SIGNED_OUT') resolve(Boolean(session))
    })
    if (!listening) return false
    return await arrived.finally(() => listening.data.subscription.unsubscribe())
  } catch {
    // Without a way to listen for a session, none will arrive.
    return false
  } finally {
    clearTimeout(timer)
  }
}

/** Whether a call may go out: somebody is signed in, signs in soon, or the client cannot tell. */
export async function mayBeSignedIn(client: object): Promise<boolean> {
  const auth = authOf(client) ?? safeAuth(client)
  return (await holdsSession(auth)) || sessionArrives(auth)
}

const sessionDoors = lazyModule(() => import('@quendal/auth/session/session'))

/** Tells the listener of every session that begins or is renewed. Returns the function that stops it. */
export function hearSessions(client: object, listener: () => void): () => void {
  let isStopped = false
  let stop: (() => void) | undefined

  function subscribe({ onSessionChange }: NonNullable<typeof sessionDoors.loaded>): void {
    try {
      if (!isStopped) stop = onSessionChange(client, (_event, session) => session && listener())
    } catch {
      // A client without a sign-in has no sessions to tell of.
    }
  }

  if (sessionDoors.loaded) subscribe(sessionDoors.loaded)
  else {
    sessionDoors.load().then(subscribe, () => {
      console.error('[@quendal/auth/sign-in] the session doors failed to load; this subscription hears nothing')
    })
  }
  return () => {
    isStopped = true
    stop?.()
  }
}
