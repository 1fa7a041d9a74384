import type { AuthClient, AuthError, Session } from './auth-client'
import { ownAuthOf } from './client'
import { custodyStoreOf } from './registry'

export interface SessionReader extends Pick<AuthClient, 'onAuthStateChange'> {
  getSession(): Promise<{ readonly data: { readonly session: Session | null }; readonly error?: AuthError | null }>
}

/** Any client's auth; null when it has none. For a client whose session is in custody, it reads the custody store. */
export function authOf(client: unknown): SessionReader | null {
  const store = custodyStoreOf(client)
  if (!store) return ownAuthOf(client, 'getSession', 'onAuthStateChange')
  return {
    getSession: async () => ({ data: { session: await store.session() } }),
    onAuthStateChange(listener) {
      const unsubscribe = store.onChange((event, session) => listener(event, session))
      return { data: { subscription: { unsubscribe } } }
    },
  }
}
