/*
 * Serves the start page with a person's apps, the form that makes one, the page that offers to
 * open an app, and the apps that run under `/apps`. A new app goes from the form through
 * `apps.make` to `/app/:id`, where the person chooses how to open it. That page and the notices
 * can be seen without a sign-in, while the others go through `forPerson`.
 */
import { Hono } from 'hono'
import { html } from 'hono/html'
import { DEMO_STARTER } from '../../demo'
import { formOf } from '../../request-body'
import type { Services } from '../../services'
import { iconOf, isListed, startOf } from '../apps/answers'
import { checklist } from '../apps/parts'
import { appPage } from '../apps/show'
import { isCompanyApp, isOpenToPerson } from '../apps/store'
import { WEB_SIGN_OUT_PATH } from '../carry'
import { visitorOf } from '../visit'
import { forPerson } from './for-person'
import { cardPage, input, notFoundPage } from './layout'

const NOTICES = {
  '/help': [
    'Help',
    'Sign in once, and My Orvek shows the apps that your organizations publish for you. Each opens in a window of its own.',
  ],
  '/desktop/download': [
    'Get My Orvek',
    'The local platform offers no download. Your copy is the one that ./start builds.',
  ],
  '/signed-out': ['You are signed out', 'You can close this page.'],
} as const

/** The web site's own pages: a person's apps, making one, and the apps that live here. */
export function homePages(services: Services) {
  const { apps } = services
  const pages = new Hono()
  for (const [path, [title, text]] of Object.entries(NOTICES)) {
    // On other notices this is `false`, which the template leaves out.
    const mail = path === '/help' && html`<a href="/mail">Read the mailed codes of this local platform</a>`
    pages.get(path, (c) =>
      c.html(cardPage(title, text, html`<p class="row">${mail}<a href="/">Go to the web site</a></p>`)),
    )
  }
  return pages
    .get(
      '/',
      forPerson(services, async (c, person) => {
        const rows = (await apps.all(person.id))
          .filter(isListed)
          .map(
            (app) =>
              html`<a href="${startOf(app, c.req.url)}"><span class="icon" style="background: var(--line) url(${iconOf(app, c.req.url)}) left / cover"></span>${app.name}</a>`,
          )
        // The length is tested because an empty array is truthy and would leave the list blank.
        const content = html`<div class="list">${rows.length ? rows : 'You have no apps yet.'}</div>
        <p class="row"><a href="/make/app">Make an app</a><a href="${WEB_SIGN_OUT_PATH}">Sign out</a></p>`
        return c.html(cardPage('Your apps', `Signed in as ${person.email}`, content))
      }),
    )
    .get(
      '/make/app',
      forPerson(services, (c) => {
        // The cut matches the field's `maxlength` of 80, which limits typing but does not shorten
        // a value that is filled in beforehand.
        const name = input('Name', 'name', c.req.query('prompt')?.slice(0, 80))
        const form = html`<form method="post">${name}<button class="primary">Make App</button></form>`
        return c.html(cardPage('New app', 'Give it a name. It starts as a checklist of your own.', form))
      }),
    )
    .post(
      '/make/app',
      forPerson(services, async (c, person) => {
        // The browser's `required` accepts a name of spaces. Trimming makes it empty, and the
        // default then applies.
        const name = (await formOf(c))('name').trim() || 'My App'
        // `org` is read from the query although this is a POST: the form has no action, so it
        // posts back to its own address with the query intact.
        return c.redirect(`/app/${await apps.make(name, DEMO_STARTER.icon, person.id, c.req.query('org') ?? '')}`, 303)
      }),
    )
    .get(
      `/intelligence/applets/${DEMO_STARTER.applet}`,
      forPerson(services, (c) =>
        c.html(cardPage(DEMO_STARTER.name, 'A starter to try. What you tick is kept on this computer.', checklist())),
      ),
    )
    .get('/app/:id', async (c) => {
      const app = await apps.find(c.req.param('id'), (await visitorOf(c, services))?.person.id)
      // An app that is neither a company's nor open to the person gets the same 404 page as an id
      // that does not exist.
      if (!app || !(isCompanyApp(app) || isOpenToPerson(app))) return c.html(notFoundPage(), 404)
      const ways = html`<a class="button primary" href="vivazevora://open?app=${app.id}">Open in My Orvek</a>
        <a class="button" href="${startOf(app, c.req.url)}">Open in the Browser</a>`
      return c.html(cardPage(app.name, app.company?.name ?? 'Your own app', ways))
    })
    .get(
      '/apps/:id/*',
      forPerson(services, async (c, person) => {
        const id = c.req.param('id') ?? ''
        // The path may also carry the id of an applet. It is redirected to the id found for it, so
        // that the app is shown under one address.
        const named = await apps.idOfApplet(id)
        if (named) return c.redirect(`/apps/${named}`)
        const app = await apps.find(id, person.id)
        // A company's app ends in the 404 page here, even where `/app/:id` offers it.
        return app && !isCompanyApp(app) ? appPage(c, app, person, services) : c.html(notFoundPage(), 404)
      }),
    )
}
