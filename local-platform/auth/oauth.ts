/*
 * Serves the authorize and token endpoints of an OAuth code flow with PKCE. `/authorize` checks
 * the query and hands it on unchanged to the consent page on the `www` host. `/token` trades a
 * code or a refresh token for a session through `grant`. The challenge and redirect address that a
 * code was issued with must match the verifier and address shown at `/token`.
 */
import { LOCAL_PLATFORM_PORT, localSettings } from '@quendal/settings'
import { Hono } from 'hono'
import { originOf } from '../hosts'
import { formOf } from '../request-body'
import type { Services } from '../services'
import { AuthRefusal } from './refusal'
import { digestOf, isChallenge } from './secrets'
import type { Session } from './sessions'

const { oauthClientId } = localSettings(LOCAL_PLATFORM_PORT)

interface Authorization {
  readonly redirectUri: string
  readonly challenge: string
  readonly state: string | undefined
}

/** Reads the query of the authorize address. What it refuses is never sent back to the address it names. */
export function authorizationOf(
  query: Readonly<Record<string, string | undefined>>,
  redirectUris: ReadonlySet<string>,
): Authorization {
  const { client_id, redirect_uri = '', code_challenge = '', code_challenge_method = '', scope = '', state } = query
  // The redirect address has to equal a registered one exactly; a different port or an added slash
  // is refused.
  if (client_id !== oauthClientId || !redirectUris.has(redirect_uri)) throw new AuthRefusal('oauth_client_not_found')
  // The hosted service cannot sign an ID token, and fails just so.
  if (scope.split(' ').includes('openid')) throw new AuthRefusal('unexpected_failure')
  // Only the code flow with an S256 challenge passes. The method may be written in lower case, but
  // leaving it out is refused, since it then reads as empty.
  if (
    query.response_type !== 'code' ||
    code_challenge_method.toUpperCase() !== 'S256' ||
    !isChallenge(code_challenge)
  ) {
    throw new AuthRefusal('validation_failed')
  }
  return { redirectUri: redirect_uri, challenge: code_challenge, state }
}

export function returnAddress({ redirectUri, state }: Authorization, outcome: { code: string } | { error: string }) {
  // A state that was not given is left out, while an empty one is returned as `state=`. With the
  // code `x` and the state `a b` the query is `code=x&state=a+b`.
  return `${redirectUri}?${new URLSearchParams({ ...outcome, ...(state !== undefined && { state }) })}`
}

export function oauthRoutes({ codes, sessions, redirectUris }: Services) {
  // A session means success and a string is the name of an OAuth error; the route tells them apart
  // by type alone.
  async function grant(field: (name: string) => string): Promise<Session | string> {
    if (field('client_id') !== oauthClientId) return 'invalid_client'
    if (field('grant_type') === 'refresh_token') {
      return sessions.renew(field('refresh_token')).catch((error) => {
        // Refusals become error names, but any other failure, such as one from the database, is
        // thrown on and not reported as a bad grant.
        if (!(error instanceof AuthRefusal)) throw error
        return error.code === 'refresh_token_not_found' ? 'invalid_grant' : error.code
      })
    }
    if (field('grant_type') !== 'authorization_code') return 'unsupported_grant_type'
    // The verifier is hashed because the code is bound to its digest, the challenge. Both facts go
    // into `redeem`, so a mismatch in either leaves the code unspent.
    const shown = { challenge: digestOf(field('code_verifier')), redirectUri: field('redirect_uri') }
    const facts = await codes.redeem('oauth', field('code'), shown)
    // `redeem` answers a failure with a string, and the client is not told whether the code was
    // refused or expired.
    return typeof facts === 'string' ? 'invalid_grant' : sessions.begin(facts.personId)
  }

  return new Hono()
    .get('/authorize', (c) => {
      // Called only for the refusals it throws; the consent page gets the original query.
      authorizationOf(c.req.query(), redirectUris)
      return c.redirect(`${originOf('www', c.req.url)}/oauth/consent${new URL(c.req.url).search}`)
    })
    .post('/token', async (c) => {
      const granted = await grant(await formOf(c))
      if (typeof granted === 'string') {
        return c.json(
          { error: granted, error_description: `The grant was refused: ${granted.replaceAll('_', ' ')}` },
          400,
        )
      }
      const { access_token, token_type, expires_in, refresh_token } = granted
      return c.json({ access_token, token_type, expires_in, refresh_token })
    })
}
