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
  if (!answer.ok) throw new Error(`The demonstration's database refused the sign-in (HTTP ${answer.status}).`)
  return textFieldOf(await answer.json(), 'access_token')
}

/** Ada's client of a database that the gallery's server hands on under this path. */
export async function adasClient(path: '/database' | '/running-platform') {
  const { publishableKey } = localSettings(LOCAL_PLATFORM_PORT)
  const url = `${location.origin}${path}`
  const token = await signIn(url, publishableKey)
  return createPageTokenClient({ url, publishableKey, session: () => token })
}
