import { bindTokenSession } from '@quendal/auth/custody/token-store'
import { quietGatedFetch } from '@quendal/kit/requests-while-quiet'
import type { RequestHeaders } from './headers'
import { createRestClient, type DatabaseAccess, type TokenClient } from './rest-client'

export interface TokenClientOptions extends DatabaseAccess {
  readonly headers?: RequestHeaders
  readonly fetch?: typeof fetch
}

/** The client of a host that holds its own access token, as the desktop process does. It keeps no session. */
export function createTokenClient({ headers, fetch, ...access }: TokenClientOptions): TokenClient {
  const client = createRestClient(access, quietGatedFetch(fetch), headers)
  bindTokenSession(client, { accessToken: access.accessToken, endpoint: 'data:token' })
  return client
}
