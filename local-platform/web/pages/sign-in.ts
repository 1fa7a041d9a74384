/*
 * Signs people in, either for the web site or to give a code to an application. `personOrForm` and
 * `personOrProvider` answer in the same way: a string is the id of a signed-in person, and a
 * `Response` is a page that the route must return unchanged. With an id, the sign-in paths
 * redirect to the next page, `/app/connect` shows a link with a code, and `/oauth/consent`
 * redirects with one. Both routes that give codes check the request's parameters before they ask
 * who is there, and `onError` answers refusals that no form has caught.
 */
import { ownValue } from '@quendal/kit/own-value'
import { type Context, Hono } from 'hono'
import { html } from 'hono/html'
import { authorizationOf, returnAddress } from '../../auth/oauth'
import { AuthRefusal } from '../../auth/refusal'
import { isChallenge } from '../../auth/secrets'
import { DEMO_PEOPLE } from '../../demo'
import { formOf } from '../../request-body'
import type { Services } from '../../services'
import { nextOf } from '../carry'
import { isLinkScheme } from '../company-app'
import { signIn, visitorOf } from '../visit'
import { cardPage, input, type Markup, problemLine } from './layout'

/**
 * A form without an action posts back to the address it was shown at, so each form's path must
 * take both methods. The query comes along and is read again on the POST.
 */
export const FORM_METHODS = ['GET', 'POST']

export const SIGN_IN_PATHS = ['/sign-in', '/login', '/auth/login', '/continue-to-space']

const PROVIDERS = { google: 'Google', apple: 'Apple', github: 'GitHub' }

/**
 * A code that is absent here is shown with the refusal's own message.
 */
const PROBLEMS: Partial<Record<AuthRefusal['code'], string>> = {
  invalid_credentials: 'That email and password do not match.',
  email_not_confirmed: 'This address is not confirmed yet. Create the account again to get a new code.',
  otp_expired: 'That code is wrong or too old.',
}

/** The sentence for a refusal. Any other error goes on. */
export function problemOf(error: unknown): string {
  if (error instanceof AuthRefusal) return PROBLEMS[error.code] ?? error.message
  throw error
}

interface Asking {
  readonly title: string
  readonly lead: string
  readonly buttons?: Markup
  /** What follows gives a code for the person's account to whoever has made this address. */
  readonly givesCode?: true
}

/**
 * Any site can lead the browser to an address with a challenge of its own. The code then comes by a command line, or to a port,
 * where another account on the computer can take it. Browsers say "none" where a program has opened the address.
 */
const isLedByPage = (c: Context) => !['none', 'same-origin'].includes(c.req.header('sec-fetch-site') ?? 'none')

const brokenLink = (c: Context) =>
  c.html(cardPage('This link is not complete', 'Go back to the application and sign in again.'), 400)

export function signInPages(services: Services) {
  /** The id of who is signed in, or has just sent the form; else the form. */
  async function personOrForm(c: Context, { title, lead, buttons, givesCode }: Asking): Promise<string | Response> {
    const field = await formOf(c)
    const form = (problem?: string) =>
      cardPage(
        title,
        lead,
        html`<form method="post">
          ${input('Email', 'email', field('email'))} ${input('Password', 'password')} ${problemLine(problem)}
          ${buttons ?? html`<button class="primary">Sign In</button>`}
        </form>
        <p class="row"><a href="/forgot-password">Forgot password?</a><a href="/sign-up">Create an account</a></p>`,
      )
    if (c.req.method !== 'POST') {
      // An existing session is passed over if the address says `prompt=login`, or if a code would
      // be given and another site led here. With `sec-fetch-site: cross-site`, `/app/connect`
      // shows the form even to somebody signed in, while `/sign-in` does not. A missing header
      // counts as "none".
      const asksWho = c.req.query('prompt') === 'login' || (givesCode && isLedByPage(c))
      const visitor = asksWho ? null : await visitorOf(c, services)
      return visitor?.person.id ?? c.html(form())
    }
    try {
      const { id } = await services.people.withPassword(field('email'), field('password'))
      return (await signIn(c, services, id)).user.id
    } catch (error) {
      // A wrong password shows the form again with the email kept. Errors other than refusals
      // leave through `problemOf`, which throws them.
      return c.html(form(problemOf(error)), 400)
    }
  }

  /** The stand-in vouches for the demo people alone, whose passwords are no secret. */
  async function personOrProvider(c: Context, provider: string): Promise<string | Response> {
    const field = await formOf(c)
    const people = Object.values(DEMO_PEOPLE)
    // The email is compared with the demo people alone, and no existing session is consulted. Any
    // other email, or none, shows the choice again.
    const chosen = people.find(({ email }) => email === field('email'))
    if (chosen) return (await signIn(c, services, chosen.id)).user.id
    // A browser sends the name and value of the pressed button only, so one form can hold a button
    // for each person.
    const buttons = people.map(({ name, email }) => html`<button name="email" value="${email}">${name}</button>`)
    const lead = `This page stands in for ${provider}. Choose who you are.`
    return c.html(cardPage(`Continue with ${provider}`, lead, html`<form method="post">${buttons}</form>`))
  }

  return new Hono()
    .on(FORM_METHODS, SIGN_IN_PATHS, async (c) => {
      const person = await personOrForm(c, { title: 'Sign in', lead: 'One sign-in for all your apps.' })
      return person instanceof Response ? person : c.redirect(nextOf(c).href, 303)
    })
    .on(FORM_METHODS, '/app/connect', async (c) => {
      const { app = null, challenge = '', scheme = '', provider = '' } = c.req.query()
      // Both are tested before anybody signs in, because the scheme becomes part of a link that
      // the browser follows by itself.
      if (!isChallenge(challenge) || !isLinkScheme(scheme)) return brokenLink(c)
      // An unknown provider is no error: without a name for it, the password form is shown.
      const providerName = ownValue(PROVIDERS, provider)
      const personId = providerName
        ? await personOrProvider(c, providerName)
        : await personOrForm(c, {
            title: 'Sign in to My Orvek',
            lead: 'You will be taken back to the application.',
            givesCode: true,
          })
      if (personId instanceof Response) return personId
      // The code is issued together with the person, the challenge and the app, so these must be
      // settled by now.
      const link = `${scheme}://signed-in?code=${await services.codes.issue('land', { personId, challenge, app })}`
      // The link is given twice: the `refresh` follows it at once, and the button is there for a
      // browser that does not.
      return c.html(
        cardPage(
          'You are signed in',
          'The application opens by itself. You can close this tab then.',
          html`<a class="button primary" href="${link}">Open My Orvek</a>`,
          html`<meta http-equiv="refresh" content="0; url=${link}">`,
        ),
      )
    })
    .on(FORM_METHODS, '/oauth/consent', async (c) => {
      // This comes first because a denial and a code both go back to the address it holds.
      const authorization = authorizationOf(c.req.query(), services.redirectUris)
      // Denying is handled before any sign-in. Its button has `formnovalidate`, so it works with
      // email and password left empty.
      if ((await formOf(c))('deny')) return c.redirect(returnAddress(authorization, { error: 'access_denied' }), 303)
      const personId = await personOrForm(c, {
        title: 'Allow My Orvek?',
        lead: 'It will know your name and email, and work with your organizations’ records as you.',
        buttons: html`<button class="primary">Sign In and Allow</button><button name="deny" value="1" formnovalidate>Deny</button>`,
        givesCode: true,
      })
      if (personId instanceof Response) return personId
      const { challenge, redirectUri } = authorization
      const code = await services.codes.issue('oauth', { personId, challenge, redirectUri })
      return c.redirect(returnAddress(authorization, { code }))
    })
    .onError((error, c) => {
      // Refusals of a password were already answered by the form. One that arrives here came from
      // elsewhere in a route, such as reading the authorization, and is shown as an incomplete
      // link.
      if (error instanceof AuthRefusal) return brokenLink(c)
      throw error
    })
}
