/*
 * Answers the desktop application's questions about apps and passes a sign-in on in two steps.
 * `/hand` gives a signed-in person a code bound to an app and a challenge. `/land` redeems it for
 * whoever holds the verifier whose digest is that challenge, and signs that browser in. The lists
 * and the taking of suggestions need only the visitor's cookie, and the list of one company's apps
 * not even that.
 */
import { type Context, Hono } from 'hono'
import { digestOf, isChallenge } from '../auth/secrets'
import { originOf } from '../hosts'
import { jsonFieldsOf } from '../request-body'
import type { Services } from '../services'
import { mineAnswer, publishedAnswer } from './apps/answers'
import { isCompanyApp, isOpenToPerson } from './apps/store'
import { signIn, visitorOf } from './visit'

/**
 * On a request it names the step, `hand` or `land`. On the answer to `/land` it tells the outcome:
 * `signed-in`, or why the code failed.
 */
const HEADER = 'X-Orvek-Company-App'

/** An application's own scheme. A code is never sent to one that a browser would open itself. */
export const isLinkScheme = (scheme: string) =>
  /^[a-z][a-z0-9+.-]*$/.test(scheme) && !/^(?:https?|wss?|ftp|file|data|blob|about|javascript|vbscript)$/.test(scheme)

/** Beneath `/api/company-app`: what the desktop application asks for. */
export function companyAppRoutes(services: Services) {
  const { apps, codes } = services
  const personIdOf = async (c: Context) => (await visitorOf(c, services))?.person.id
  const signedOut = (c: Context) => c.json({ error: 'Sign in first.' }, 401)

  return new Hono()
    .get('/apps/:id', async (c) => {
      const app = await apps.find(c.req.param('id'), await personIdOf(c))
      // A company's app is shown to anybody. One that is merely not open to the visitor gets the
      // same 404 as one that does not exist.
      if (!app || !(isCompanyApp(app) || isOpenToPerson(app))) return c.json({ error: 'There is no such app.' }, 404)
      return c.json(publishedAnswer(app, c.req.url))
    })
    .get('/apps', async (c) => {
      const host = c.req.query('company')
      if (host !== undefined) {
        // The host is compared as part of a whole origin, so it must include the port where the
        // origin has one. An empty `company` matches nothing and gives an empty list.
        const published = (await apps.all(undefined)).filter(
          (app) =>
            isCompanyApp(app) &&
            app.company &&
            originOf(app.company.slug, c.req.url) === `https://${host.toLowerCase()}`,
        )
        return c.json({ apps: published.map(({ id, kind }) => ({ id, kind })) })
      }
      const personId = await personIdOf(c)
      return personId ? c.json(mineAnswer(await apps.all(personId), c.req.url)) : signedOut(c)
    })
    .post('/apps', async (c) => {
      const personId = await personIdOf(c)
      if (!personId) return signedOut(c)
      const id = await apps.takeSuggestion((await jsonFieldsOf(c))('suggestion'), personId)
      return id ? c.json({ id }) : c.json({ error: 'This app is not offered to you.' }, 404)
    })
    .post('/hand', async (c) => {
      const field = await jsonFieldsOf(c)
      // The form of the request is checked before the person, so a malformed one gets 400 even
      // when nobody is signed in.
      if (
        c.req.header(HEADER) !== 'hand' ||
        !field('app') ||
        !isChallenge(field('challenge')) ||
        !isLinkScheme(field('scheme'))
      ) {
        return c.json({ error: 'A hand needs an app, a challenge and a scheme.' }, 400)
      }
      const personId = await personIdOf(c)
      if (!personId) return signedOut(c)
      const app = await apps.find(field('app'), personId)
      if (!app || !isOpenToPerson(app)) return c.json({ error: 'This app is not open to you.' }, 403)
      return c.json({ code: await codes.issue('land', { personId, app: app.id, challenge: field('challenge') }) })
    })
    .get('/land', async (c) => {
      const { code = '', verifier = '' } = c.req.query()
      // A link cannot carry the header, so no link signs a browser in as somebody else.
      const facts =
        c.req.header(HEADER) === 'land'
          ? await codes.redeem('land', code, { challenge: digestOf(verifier) })
          : 'refused'
      // A string is the reason for failure. `refused` gives 400, and every other reason gives 410.
      if (typeof facts === 'string')
        return c.json({ error: facts }, facts === 'refused' ? 400 : 410, { [HEADER]: facts })
      await signIn(c, services, facts.personId)
      return c.json({ app: facts.app }, 200, { [HEADER]: 'signed-in' })
    })
}
