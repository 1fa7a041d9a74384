import { authOf, type SessionReader } from '@quendal/auth/custody/auth-of'

interface ReadAuth {
  readonly auth: Partial<SessionReader> | undefined
  /** The client takes its token from a callback, and its own auth throws at every read. */
  readonly tokenOnly: boolean
}

/** Reads a client's auth. For a client that only has a token, plain reading would throw. */
export function readAuth(client: unknown): ReadAuth {
  if (!client) return { auth: undefined, tokenOnly: false }
  const narrowed = authOf(client)
  if (narrowed) return { auth: narrowed, tokenOnly: false }
  try {
    const { auth } = client as { auth?: unknown }
    if (typeof auth !== 'object' || auth === null) return { auth: undefined, tokenOnly: false }
    // A switched-off auth shows itself only when one of its members is read.
    Reflect.get(auth, 'getSession')
    return { auth, tokenOnly: false }
  } catch {
    return { auth: undefined, tokenOnly: true }
  }
}

export const safeAuth = (client: unknown) => readAuth(client).auth
