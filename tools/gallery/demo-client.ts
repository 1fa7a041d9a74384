/*
 * Signs in the demonstration's Ada with her password and gives callers a database client that
 * carries her token. `adasSession` builds the address from the page's own origin and the given
 * path, waits for the token and only then makes the client; `adasClient` is for those who don't
 * need the token itself.
 */
import { createPageTokenClient } from '@quendal/data'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { LOCAL_PLATFORM_PORT, localSettings } from '@quendal/settings'

async function signIn(database: string, publishableKey: string): Promise<string> {
  const { email, password } = DEMO_PEOPLE.ada
  const answer = await fetch(`${database}/auth/v1/token?grant_type=password`, {
    method: 'POST',
    headers: { apikey: publishableKey, 'content-type': 'application/json' },
    body: JSON.stringify({ email, password }),
  })
  // `fetch` doesn't reject on an error status, so a refused sign-in has to be caught here, before
  // the token is read.
  if (!answer.ok) throw new Error(`The demonstration's database refused the sign-in (HTTP ${answer.status}).`)
  return textFieldOf(await answer.json(), 'access_token')
}

type DatabasePath = '/database' | '/running-platform'

/** Ada's client of a database that the gallery's server hands on under this path, and her token for its other services. */
export async function adasSession(path: DatabasePath) {
  const { publishableKey } = localSettings(LOCAL_PLATFORM_PORT)
  const url = `${location.origin}${path}`
  const token = await signIn(url, publishableKey)
  return { token, client: createPageTokenClient({ url, publishableKey, session: () => token }) }
}

export const adasClient = async (path: DatabasePath) => (await adasSession(path)).client
