import { bindTokenSession } from '@quendal/auth/custody/token-store'
import type { RequestHeaders } from '../rest/headers'
import { createRestClient, type DatabaseAccess, type TokenClient } from '../rest/rest-client'
import { postgrestRetryFetch } from './schema-cache-retry'
import { signingWrites } from './tab-id'

export interface PageTokenClientOptions extends Omit<DatabaseAccess, 'accessToken'> {
  /** The access token of the moment. With the empty text the client reads as a visitor. */
  readonly session: DatabaseAccess['accessToken']
  readonly headers?: RequestHeaders
  readonly fetch?: typeof fetch
  /** False: when the server reloads its schema cache, the request fails at once instead of waiting for that. */
  readonly retryUnexecuted?: boolean
}

// Read at each call: the page later replaces its `fetch` by one that caches responses for offline use.
const pageFetch: typeof fetch = (input, init) => fetch(input, init)

/** A page's client for the hosted database. It keeps no session of its own. */
export function createPageTokenClient(options: PageTokenClientOptions): TokenClient {
  const { url, publishableKey, session: accessToken, headers, fetch: given = pageFetch } = options
  const send = options.retryUnexecuted === false ? given : postgrestRetryFetch(given)
  const client = createRestClient({ url, publishableKey, accessToken }, signingWrites(send), headers)
  bindTokenSession(client, { accessToken })
  return client
}
