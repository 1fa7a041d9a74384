/*
 * Turns HTTP requests into calls on sessions, people and mails, and their results into JSON.
 * Routes for somebody signed in go through `bearer` first, which ends in a living session or a
 * refusal. Refusals are thrown, here or in the services, and the one `onError` at the end writes
 * them all.
 */
import { type Context, Hono } from 'hono'
import { originOf } from '../hosts'
import { jsonFieldsOf } from '../request-body'
import type { Services } from '../services'
import { oauthRoutes } from './oauth'
import { normalEmail, userOf } from './people'
import { AuthRefusal } from './refusal'
import type { SignedIn } from './sessions'
import { bearerOf } from './tokens'

/** The auth service, beneath `/auth/v1`. */
export function authRoutes(services: Services) {
  const { tokens, sessions, people, mails } = services

  // Checks in this order: a missing header gives 401, an expired or foreign token 403, an ended
  // session 403. A token with a good signature and time left is therefore still refused once its
  // session has ended.
  async function bearer(c: Context): Promise<SignedIn> {
    const sent = bearerOf(c.req.header('authorization'))
    if (!sent) throw new AuthRefusal('no_authorization')
    const token = await tokens.read(sent)
    if (token.is !== 'valid') throw new AuthRefusal('bad_jwt')
    const signedIn = await sessions.living(token.claims.session_id)
    if (!signedIn) throw new AuthRefusal('session_not_found')
    return signedIn
  }

  return new Hono()
    .route('/oauth', oauthRoutes(services))
    .post('/token', async (c) => {
      const field = await jsonFieldsOf(c)
      if (c.req.query('grant_type') === 'password') {
        return c.json(await sessions.begin((await people.withPassword(field('email'), field('password'))).id))
      }
      // Refused before `renew` runs, since `renew` marks the refresh token as used even when it
      // then fails.
      if (c.req.query('grant_type') !== 'refresh_token') throw new AuthRefusal('validation_failed')
      // `renew` speaks of a session when the token's session has ended. The caller sent only a
      // refresh token, so it hears that this one was not found. Other errors pass unchanged.
      const renewed = await sessions.renew(field('refresh_token')).catch((error) => {
        const ended = error instanceof AuthRefusal && error.code === 'session_not_found'
        throw ended ? new AuthRefusal('refresh_token_not_found') : error
      })
      return c.json(renewed)
    })
    .post('/logout', async (c) => {
      const scope = c.req.query('scope')
      // A missing or unknown scope ends every session of the person, as `global` does.
      await sessions.end(await bearer(c), scope === 'local' || scope === 'others' ? scope : 'global')
      return c.body(null, 204)
    })
    .get('/user', async (c) => c.json(userOf((await bearer(c)).person)))
    .post('/signup', async (c) => {
      const field = await jsonFieldsOf(c)
      const person = await mails.signUp(field('email'), field('password'))
      if (person) return c.json(userOf(person))
      // A taken address gets a made-up user, so that nothing of the real one is told.
      const madeUp = { id: crypto.randomUUID(), email: normalEmail(field('email')), name: '' }
      return c.json({ ...userOf({ ...madeUp, confirmed_at: null, created_at: new Date() }), identities: [] })
    })
    .post('/resend', async (c) => {
      const field = await jsonFieldsOf(c)
      if (field('type') !== 'signup') throw new AuthRefusal('validation_failed')
      await mails.resend(field('email'))
      return c.json({})
    })
    .post('/recover', async (c) => {
      const callback = `${originOf('www', c.req.url)}/auth/callback`
      const asked = c.req.query('redirect_to')
      // A wanted address counts only if it is our callback plus a query: `…/auth/callback?next=/a`
      // is kept, while another host or `…/auth/callback-b` falls back to the bare callback. The
      // `?` in the comparison is what stops the longer path.
      await mails.recover((await jsonFieldsOf(c))('email'), asked?.startsWith(`${callback}?`) ? asked : callback)
      return c.json({})
    })
    .onError((error, c) => {
      if (!(error instanceof AuthRefusal)) throw error
      const { code, message, status } = error
      const versioned = c.req.header('x-supabase-api-version')
      if (versioned) c.header('x-supabase-api-version', '2024-01-01')
      // With the version header, `code` is the name, such as `bad_jwt`. Without it, `code` is the
      // number 403 and the name moves to `error_code`. The HTTP status is the same in both.
      return c.json(versioned ? { code, message } : { code: status, error_code: code, msg: message }, status)
    })
}
