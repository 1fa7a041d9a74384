import { textFieldOf } from '@quendal/kit/unknown-value'
import type { Hono } from 'hono'
import { getCookie } from 'hono/cookie'
import { html } from 'hono/html'
import { agentService } from '../agents/service'
import { callerOf } from '../auth/caller'
import { bearerOf } from '../auth/tokens'
import { takesTokens } from '../cross-origin'
import type { Services } from '../services'
import { facts, page } from './pages/layout'
import { site } from './site'
import { visitorOf } from './visit'

/** Whom the agents answer: the person of the token, or a guest by his browser. */
async function callerOfAgents({ tokens }: Services, { headers }: Request): Promise<string | null> {
  const caller = await callerOf(tokens, bearerOf(headers.get('authorization') ?? undefined))
  if (caller === 'expired' || caller === 'foreign') return null
  const guest = headers.get('x-fingerprint-id')
  return textFieldOf(caller.claims, 'sub') || (guest ? `guest ${guest}` : null)
}

/** The chat stands beside an app whose ground may be the same. */
const EDGE = html`<style>html { box-sizing: border-box; min-height: 100vh; border-inline-start: 1px solid var(--line) }</style>`

/** The page shows what a real chat would have been given. */
const chatPage = (services: Services) =>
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
    return c.html(page('Chat', body, html`${EDGE}${scheme}`))
  })

/** Besides its page, the chat's host has the agents' service. */
export function chatHost(services: Services): Pick<Hono, 'fetch'> {
  const page = chatPage(services)
  const callerOf = (request: Request) => callerOfAgents(services, request)
  const answerTo = (person: string, access: 'read' | 'write', statement: string, given: unknown[]) =>
    services.database.as({ role: 'authenticated', claims: { sub: person } }, access, async (transaction) => {
      const { rows } = await transaction.query<{ answer: object | null }>(statement, given)
      return rows[0]?.answer
    })
  const { app: agents } = agentService({
    lives: services.lives,
    callerOf,
    databaseActions: {
      async kindTable(person, appletId, alias) {
        const statement = 'select private.kind_table(id, $2) as answer from app.definition where id::text = $1'
        return (await answerTo(person, 'read', statement, [appletId, alias])) ?? null
      },
      async write(person, action, input) {
        const [what, change] = action.split('.')
        const statement = `select private.${change}_${what}($1) as answer`
        const row = await answerTo(person, 'write', statement, [JSON.stringify(input)])
        if (row) return row
        throw new Error(`There is no such ${what} in this organization.`)
      },
    },
  })
  return { fetch: (request) => (takesTokens(request, 'chat') ? agents : page).fetch(request) }
}
