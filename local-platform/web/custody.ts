/*
 * Signs a person in by password or by a mailed code, and lets one who is signed in set a new
 * password. Each route ends by answering the session that `signIn` or `refreshCookie` returns. The
 * header check stands before the routes, so it covers them all, and refusals thrown along the way
 * become JSON in the error handler.
 */
import { Hono } from 'hono'
import { AuthRefusal } from '../auth/refusal'
import { jsonFieldsOf } from '../request-body'
import type { Services } from '../services'
import { refreshCookie, signIn, visitorOf } from './visit'

/** Beneath `/api/auth/custody`: the ways in that the application offers in its own windows. */
export function custodyRoutes(services: Services) {
  const { people, mails } = services
  return (
    new Hono()
      // No page of another site can send this header.
      .use(async (c, next) =>
        c.req.header('x-orvek-session-custody') === '1'
          ? next()
          : c.json({ code: 'forbidden', error: 'forbidden' }, 403),
      )
      .post('/password', async (c) => {
        const field = await jsonFieldsOf(c)
        const { id } = await people.withPassword(field('email'), field('password'))
        return c.json({ session: await signIn(c, services, id) })
      })
      .post('/verify-otp', async (c) => {
        const field = await jsonFieldsOf(c)
        const { id } = await mails.verify(field('email'), field('type'), field('token'))
        return c.json({ session: await signIn(c, services, id) })
      })
      .post('/update-user', async (c) => {
        const visitor = await visitorOf(c, services)
        if (!visitor) throw new AuthRefusal('no_authorization')
        // The password lies one level down in the body, as in `{"attributes":{"password":"…"}}`.
        await people.setPassword(visitor.person.id, (await jsonFieldsOf(c))('attributes', 'password'))
        return c.json({ session: await refreshCookie(c, services, visitor) })
      })
      .onError((error, c) => {
        // Only refusals are turned into answers; any other error is passed on.
        if (!(error instanceof AuthRefusal)) throw error
        return c.json({ code: error.code, error: error.code, message: error.message }, error.status)
      })
  )
}
