import { getCookie } from 'hono/cookie'
import { html } from 'hono/html'
import type { Services } from '../services'
import { facts, page } from './pages/layout'
import { site } from './site'
import { visitorOf } from './visit'

/** No assistant lives here. The page shows what a real chat would have been given. */
export const chatHost = (services: Services) =>
  site().get('/', async (c) => {
    const person = (await visitorOf(c, services))?.person
    const { app = '', agent = '' } = c.req.query()
    const { theme = '', 'orvek-active-org': active = '' } = getCookie(c)
    const company = (await services.apps.companies()).find(({ id }) => active === `${person?.id}:${id}`)
    const given = {
      Person: person?.email ?? 'Nobody is signed in',
      ...(agent ? { Assistant: agent } : { App: app || 'None' }),
      Organization: company?.name ?? (active || 'None'),
      Appearance: theme || 'As the system',
    }
    const body = html`<main class="alone stack">
      <h1>Chat</h1>
      <p class="quiet">On the hosted platform an assistant answers here. This stand-in shows what it would know.</p>
      <div class="card">${facts(given)}</div>
    </main>`
    const scheme =
      theme === 'dark' || theme === 'light' ? html`<style>:root { color-scheme: ${theme} }</style>` : undefined
    return c.html(page('Chat', body, scheme))
  })
