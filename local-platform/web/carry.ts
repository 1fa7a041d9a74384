// A company's host stands for a domain of the company's own, which the web site's cookie would not reach. So it does
// not look at that cookie: a hop through the web site carries the session over, into a cookie of its own.
import { type Context, Hono } from 'hono'
import { deleteCookie, getCookie, setCookie } from 'hono/cookie'
import type { SignedIn } from '../auth/sessions'
import { COMPANY_LABELS, originOf } from '../hosts'
import type { Services } from '../services'
import { COOKIE_OPTIONS, signOut, visitorOf } from './visit'

export const CARRY_PATH = '/api/org-space/carry'
export const WEB_SIGN_OUT_PATH = `${CARRY_PATH}/sign-out`
export const COMPANY_SIGN_OUT_PATH = `${CARRY_PATH}/out`

const CHECKED = 'orvek_carry_checked'
const SESSION = 'orvek_space_session'

export const pathOf = (address: URL) => address.pathname + address.search

/** The address that `next` names when it lies on this host, else the host's home page. */
export function nextOf(c: Context): URL {
  const home = new URL('/', c.req.url)
  const next = URL.parse(c.req.query('next') ?? '/', home.href)
  return next?.origin === home.origin ? next : home
}

/** The path on the web site that carries its session to a company's page. */
export const carryPathTo = (page: string) => `${CARRY_PATH}?${new URLSearchParams({ to: page })}`

/** Who is signed in on a company's host, or the answer that leads there. */
export async function companyVisitorOf(c: Context, { sessions }: Services): Promise<SignedIn | Response> {
  if (!getCookie(c, CHECKED)) return c.redirect(originOf('www', c.req.url) + carryPathTo(c.req.url))
  const signedIn = await sessions.holderOf(getCookie(c, SESSION) ?? '')
  return signedIn ?? c.redirect(`/sign-in?${new URLSearchParams({ next: pathOf(new URL(c.req.url)) })}`)
}

export function webCarryRoutes(services: Services) {
  return new Hono()
    .get(CARRY_PATH, async (c) => {
      const to = URL.parse(c.req.query('to') ?? '')
      if (!to || !COMPANY_LABELS.some((label) => originOf(label, c.req.url) === to.origin)) {
        return c.text('A sign-in is carried to the sites of companies only.', 400)
      }
      const visitor = await visitorOf(c, services)
      const code = visitor ? await services.codes.issue('carry', { sessionId: visitor.sessionId, host: to.host }) : ''
      return c.redirect(`${to.origin}${CARRY_PATH}/in?${new URLSearchParams({ code, next: pathOf(to) })}`)
    })
    .get(WEB_SIGN_OUT_PATH, async (c) => {
      await signOut(c, services)
      return c.redirect('/signed-out')
    })
}

export function companyCarryRoutes({ codes, sessions }: Services) {
  return new Hono()
    .get(`${CARRY_PATH}/in`, async (c) => {
      const facts = await codes.redeem('carry', c.req.query('code') ?? '', { host: new URL(c.req.url).host })
      const signedIn = typeof facts === 'string' ? undefined : await sessions.living(facts.sessionId)
      // The token names the web site's session, so the two end together.
      if (signedIn) setCookie(c, SESSION, (await sessions.withAccessToken(signedIn, '')).access_token, COOKIE_OPTIONS)
      else deleteCookie(c, SESSION, COOKIE_OPTIONS)
      setCookie(c, CHECKED, '1', COOKIE_OPTIONS)
      return c.redirect(nextOf(c).href)
    })
    .get(COMPANY_SIGN_OUT_PATH, (c) => {
      for (const name of [SESSION, CHECKED]) deleteCookie(c, name, COOKIE_OPTIONS)
      return c.redirect(originOf('www', c.req.url) + WEB_SIGN_OUT_PATH)
    })
}
