/*
 * Answers a request for a page of an app. appPage first refuses people to whom the app is not
 * open, then gathers the app's own pages, adds About, and looks for the one whose path was asked.
 * That page is wrapped in a header with navigation, the person's name and a sign-out link. placeOf
 * supplies the prefix for both matching and links, so the two cannot drift apart.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import type { Context } from 'hono'
import { html } from 'hono/html'
import type { Person } from '../../auth/people'
import { DEMO_APPS } from '../../demo'
import { originOf } from '../../hosts'
import type { Services } from '../../services'
import { COMPANY_SIGN_OUT_PATH, WEB_SIGN_OUT_PATH } from '../carry'
import { cardPage, facts, notFoundPage, page } from '../pages/layout'
import { iconOf, placeOf } from './answers'
import { pagesOf } from './content'
import { readOrders } from './orders'
import { type App, isCompanyApp, isOpenToPerson } from './store'

/**
 * Just the page; appPage sends it with status 403.
 */
const refusedPage = (app: App, person: Person, here: string) =>
  cardPage(
    `${app.name} is not open to you`,
    `You are signed in as ${person.email}. Ask whoever looks after this app to let you in.`,
    html`<div class="stack" data-orvek-access-refused data-refusal-status="denied">
      <a class="button" data-org-space-go-home href="${originOf('www', here)}">Go to Your Apps</a>
    </div>`,
  )

/**
 * An app without a company is shown as published by the person who is signed in. The header must
 * be exactly 'window' to count as a window of My Orvek; any other value, or none, reads as a
 * browser.
 */
const about = (c: Context, app: App, person: Person) => html`<div class="card">${facts({
  'Published by': app.company?.name ?? person.name,
  'Signed in as': person.email,
  'Opened in': c.req.header('x-orvek-company-app') === 'window' ? 'A window of My Orvek' : 'A browser',
  Revision: String(app.revision),
})}</div>
  <p class="row">
    <a href="${originOf('elsewhere', c.req.url)}/">Visit a site outside this app</a>
    <a href="${originOf('www', c.req.url)}/help" target="_blank">Help, in a new window</a>
  </p>`

/**
 * The empty array makes flatMap drop demo apps of other kinds. An applet that somebody made is not
 * in this list and gets no note.
 */
const HAS_APPLET = Object.values(DEMO_APPS).flatMap(({ id, kind }) => (kind === 'applet' ? id : []))

/** Such an app also runs on the person's own computer, where it works with real rows. */
const compiledNote = ({ id }: App) =>
  HAS_APPLET.some((one) => one === id) &&
  html`<p class="quiet">In My Orvek there is more to this app: choose File, Open Compiled Version.</p>`

/** The page of an app that the request's path names. */
export async function appPage(
  c: Context,
  app: App,
  person: Person,
  { database, lives }: Pick<Services, 'database' | 'lives'>,
): Promise<Response> {
  const here = c.req.url
  // Comes before the content is made, so a refused person causes no query for orders.
  if (app.start_page === 'refused' || !isOpenToPerson(app)) return c.html(refusedPage(app, person, here), 403)
  const { prefix } = placeOf(app, here)
  // Some apps give their pages at once and others a promise; await takes both. The person's id is
  // bound here, so page functions cannot ask for another's orders.
  const own = await pagesOf(app)({ here, prefix, readOrders: () => readOrders(database, person.id) })
  // About goes last and leaves the start page first. With the prefix /apps/7, Orders lies at
  // /apps/7, Customers at /apps/7/customers and About at /apps/7/about.
  const pages = Object.entries({ ...own, About: about(c, app, person) }).map(([title, content], at) => ({
    title,
    content,
    path: at === 0 ? prefix : `${prefix}/${title.toLowerCase()}`,
  }))
  // Dropping one slash at the end also turns the root path into empty text, which is the start
  // page's path for an app with an empty prefix.
  const shown = pages.find(({ path }) => path === c.req.path.replace(/\/$/, ''))
  if (!shown) return c.html(notFoundPage(), 404)
  // Delays the start page alone; the other pages and a HEAD request are answered at once.
  // `slowPage` is in seconds, sleep takes milliseconds.
  if (app.start_page === 'slow' && shown.path === prefix && c.req.raw.method === 'GET')
    await sleep(lives.slowPage * 1000)
  // An empty href would lead to the current page, so the start page of an app at the root needs
  // the slash. The false of the second test renders as nothing.
  const links = pages.map(
    ({ title, path }) =>
      html`<a href="${path || '/'}" ${path === shown.path && html`aria-current="page"`}>${title}</a>`,
  )
  // Can be empty, in which case the header shows the name without a picture.
  const icon = iconOf(app, here)
  return c.html(
    page(
      `${shown.title} – ${app.name}`,
      html`<div class="app" data-app="${app.id}" data-signed-in-as="${person.email}">
        <header>
          <div class="brand">${icon && html`<img class="icon" alt="" src="${icon}">`}${app.name}</div>
          <nav>${links}</nav>
          <p class="who">${person.name}<a href="${isCompanyApp(app) ? COMPANY_SIGN_OUT_PATH : WEB_SIGN_OUT_PATH}">Sign out</a></p>
        </header>
        <main class="stack"><h1>${shown.title}</h1>${shown.content}${compiledNote(app)}</main>
      </div>`,
    ),
  )
}
