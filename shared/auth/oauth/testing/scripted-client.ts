import { FakeClock } from '@quendal/window-layer/fake/clock'
import { createOrvekOAuth } from '../client'
import type { OAuthConfig, OAuthPorts } from '../setup'
import { memoryStorage } from '../storage'
import type { OAuthEvent } from '../stored-session'

export const SESSION_KEY = 'orvek-oauth.session'

/** An access token of that person. `serial` tells two of theirs apart. */
export function tokenOf(sub: string, serial = 0, more: object = {}): string {
  const claims = { sub, email: `${sub}@example.com`, serial, ...more }
  return `head.${Buffer.from(JSON.stringify(claims)).toString('base64url')}.mark`
}

export const granted = (access_token: string, more: object = {}) =>
  Response.json({ access_token, refresh_token: 'next', expires_in: 3600, ...more })

export const refused = (status: number, body: object) => Response.json(body, { status })

type ScriptedResponse = Response | Error | Promise<Response>

/** A client whose server gives the responses that a test has put into `responses`, one for each request. */
export function scriptedClient(config: Partial<OAuthConfig> = {}, ports: Partial<OAuthPorts> = {}) {
  const clock = new FakeClock()
  const storage = memoryStorage()
  const responses: ScriptedResponse[] = []
  const requests: { url: string; headers: unknown; body: unknown }[] = []
  const events: OAuthEvent[] = []
  const client = createOrvekOAuth(
    { authUrl: 'https://auth.example//', clientId: 'app', redirectUri: 'http://localhost/back', ...config },
    {
      storage,
      timers: clock,
      now: () => clock.now(),
      openAuthorization: async (_url, { redirectUri, state }) => `${redirectUri}?code=abc&state=${state}`,
      async fetch(url, { headers, body } = {}) {
        requests.push({ url: String(url), headers, body })
        const response = responses.shift() ?? new Error('no answer is scripted')
        if (response instanceof Error) throw response
        return response
      },
      ...ports,
    },
  )
  client.onChange((event) => events.push(event))

  /** Signs Ada in with a token that is valid for so long, and returns that token. */
  async function holding(leftMs: number): Promise<string> {
    const tokens = { accessToken: tokenOf('ada'), refreshToken: 'first', expiresAtMs: clock.now() + leftMs }
    const { accessToken } = await client.adoptTokens(tokens)
    events.length = 0
    return accessToken
  }

  /** Scripts a response that the test gives when it chooses. */
  function respondLater() {
    const response = Promise.withResolvers<Response>()
    responses.push(response.promise)
    return response
  }

  const stored = async () => JSON.parse((await storage.getItem(SESSION_KEY)) ?? 'null')
  return { client, clock, storage, responses, requests, events, holding, respondLater, stored }
}
