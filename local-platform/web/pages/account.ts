/*
 * Runs the forms for making an account and resetting a password. `step` turns the description of a
 * form into one handler for GET and POST: a POST submits and redirects to the address that
 * `submit` answers, and a refusal shows the same form again with a sentence. Signing up leads to
 * `/confirm` and a forgotten password to `/auth/callback`, with the email carried along in the
 * query. The codes that both ask for can be read at `/mail`.
 */
import { type Context, Hono } from 'hono'
import { html } from 'hono/html'
import type { Mail } from '../../auth/mails'
import { type Fields, formOf } from '../../request-body'
import type { Services } from '../../services'
import { signIn } from '../visit'
import { cardPage, input, type Markup, problemLine } from './layout'
import { FORM_METHODS, problemOf } from './sign-in'

interface Step {
  readonly title: string
  readonly lead: string
  readonly button: string
  inputs(email: string): Markup
  /** Does what the form asks, and answers where to go next. */
  submit(field: Fields, c: Context): Promise<string>
}

const step = (asked: Step) => async (c: Context) => {
  const field = await formOf(c)
  let problem: string | undefined
  try {
    // `submit` is awaited inside the `try`, or its refusals would pass the `catch` by. Status 303
    // makes the browser fetch the next page with GET, so reloading that page does not submit
    // again.
    if (c.req.method === 'POST') return c.redirect(await asked.submit(field, c), 303)
  } catch (error) {
    // Only a refusal becomes a sentence here. `problemOf` throws other errors again, so a fault is
    // not shown as a mistake in the form.
    problem = problemOf(error)
  }
  // An email just typed wins over the one in the query. Passwords and codes are left blank and
  // must be typed again.
  const form = html`<form method="post">
      ${asked.inputs(field('email') || (c.req.query('email') ?? ''))} ${problemLine(problem)}
      <button class="primary">${asked.button}</button>
    </form>
    <p class="row"><a href="/sign-in">Sign in</a><a href="/mail" target="_blank">Open the mail page</a></p>`
  return c.html(cardPage(asked.title, asked.lead, form), problem ? 400 : 200)
}

const withEmail = (path: string, field: Fields) => `${path}?${new URLSearchParams({ email: field('email') })}`

const mailCard = ({ to, type, code, link }: Mail) => html`<article>
  <h2>${type === 'signup' ? 'Confirm your address' : 'Reset your password'}</h2>
  <p class="quiet">To ${to}</p>
  <p class="row"><span class="code">${code}</span>${link && html`<a href="${link}">Choose a new password</a>`}</p>
</article>`

/** Making an account, resetting a password, and the mails of both. */
export function accountPages(services: Services) {
  const { mails, people } = services
  const signUp = step({
    title: 'Create an account',
    lead: 'We will mail you a code to confirm the address.',
    button: 'Create Account',
    inputs: (email) => html`${input('Email', 'email', email)}${input('Password', 'newPassword')}`,
    async submit(field) {
      await mails.signUp(field('email'), field('password'))
      return withEmail('/confirm', field)
    },
  })
  const confirm = step({
    title: 'Check your mail',
    lead: 'Enter the code of six digits. No mail comes if the address has an account already.',
    button: 'Confirm',
    inputs: (email) => html`${input('Email', 'email', email)}${input('Code', 'code')}`,
    async submit(field, c) {
      // The code is verified first and yields the id, so a refused code ends here without a
      // sign-in.
      await signIn(c, services, (await mails.verify(field('email'), 'signup', field('code'))).id)
      return '/'
    },
  })
  const forgot = step({
    title: 'Forgot your password?',
    lead: 'We will mail you a code with which you can choose a new one.',
    button: 'Send Code',
    inputs: (email) => input('Email', 'email', email),
    async submit(field, c) {
      const next = withEmail('/auth/callback', field)
      // A mail is read outside the site, so its link must be absolute. The path is resolved
      // against the address of this request.
      await mails.recover(field('email'), new URL(next, c.req.url).href)
      return next
    },
  })
  const reset = step({
    title: 'Choose a new password',
    lead: 'Enter the code from the mail. It is good for an hour.',
    button: 'Save Password',
    inputs: (email) =>
      html`${input('Email', 'email', email)}${input('Code', 'code')}${input('New password', 'newPassword')}`,
    async submit(field, c) {
      // The password is set for the id that the code yields, not for the email in the form alone.
      // A refused code therefore changes nothing.
      const { id } = await mails.verify(field('email'), 'recovery', field('code'))
      await people.setPassword(id, field('password'))
      await signIn(c, services, id)
      return '/'
    },
  })
  return new Hono()
    .on(FORM_METHODS, '/sign-up', signUp)
    .on(FORM_METHODS, '/confirm', confirm)
    .on(FORM_METHODS, '/forgot-password', forgot)
    .on(FORM_METHODS, '/auth/callback', reset)
    .get('/mail', async (c) => {
      const sent = await mails.list()
      const list = html`${sent.length ? sent.map(mailCard) : html`<p>No mail yet.</p>`}<a class="button" href="/mail">Check Again</a>`
      return c.html(
        cardPage('Mail', 'The local platform sends nothing. What it would have mailed lies here, newest first.', list),
      )
    })
}
