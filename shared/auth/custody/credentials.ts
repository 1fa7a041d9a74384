import { hearSessionChanges } from './changes'
import { ownAuthOf } from './client'
import { custodyStoreOf } from './registry'

export interface UserCredential {
  readonly kind: 'user'
  readonly accessToken: string
}

export interface SessionCredentials {
  get(): Promise<UserCredential | null>
  onChange(callback: () => void): () => void
}

export async function readAccessToken(client: unknown): Promise<string | null> {
  const store = custodyStoreOf(client)
  if (store) return store.accessToken()
  const loaded = await ownAuthOf(client, 'getSession')?.getSession()
  return loaded?.data.session?.access_token ?? null
}

/** The credential to send with a client's requests. Its store is looked up at every call: it may be bound later. */
export function sessionCredentials(client: unknown): SessionCredentials {
  return {
    async get() {
      const accessToken = await readAccessToken(client)
      return accessToken ? { kind: 'user', accessToken } : null
    },
    onChange: (callback) => hearSessionChanges(client, () => callback()) ?? (() => {}),
  }
}
