/*
 * Serves the chat's host, which is two things at one address: a page that answers every message
 * with one fixed text, and the agents' service. `chatHost` builds both once and picks between them
 * for each request. The page finds its visitor by cookie, while the agents take a bearer token or
 * a guest's fingerprint. What the agents read or write in the database runs under the caller's own
 * claims, by way of `answerTo`.
 */
import { textFieldOf } from '@quendal/kit/unknown-value'
import type { Hono } from 'hono'
import { getCookie } from 'hono/cookie'
import { html } from 'hono/html'
import { agentService } from '../agents/service'
import { callerOf } from '../auth/caller'
import { bearerOf } from '../auth/tokens'
import { takesTokens } from '../cross-origin'
import type { Services } from '../services'
import { page } from './pages/layout'
import { site } from './site'
import { visitorOf } from './visit'

/** Whom the agents answer: the person of the token, or a guest by his browser. */
async function callerOfAgents({ tokens }: Services, { headers }: Request): Promise<string | null> {
  // A token that is expired or foreign ends in null even if a fingerprint came along, so a bad
  // token never turns its bearer into a guest.
  const caller = await callerOf(tokens, bearerOf(headers.get('authorization') ?? undefined))
  if (caller === 'expired' || caller === 'foreign') return null
  const guest = headers.get('x-fingerprint-id')
  // A `sub` in the token wins over the fingerprint. The prefix keeps guests apart from persons:
  // the fingerprint `abc` becomes `guest abc`. With neither, nobody is named and the answer is
  // null.
  return textFieldOf(caller.claims, 'sub') || (guest ? `guest ${guest}` : null)
}

/** The chat stands beside an app whose ground may be the same. */
const LOOK = html`<style>
  body { display: grid; grid-template-rows: auto 1fr auto; height: 100vh; border-inline-start: 1px solid var(--line) }
  header, form { padding: 0.75rem 1rem }
  ol { display: grid; gap: 0.75rem; align-content: start; overflow-y: auto; padding: 0.25rem 1rem; list-style: none }
  li { max-width: 90%; white-space: pre-line }
  .said { justify-self: end; padding: 0.5rem 0.75rem; border-radius: 0.75rem; background: var(--wash) }
  /* Where large letters leave the field no room beside its button, the button goes below. */
  form { display: flex; flex-wrap: wrap; gap: 0.5rem; align-items: end; justify-content: end }
  textarea { flex: 1 0 9rem; min-width: 0; max-width: 100%; max-height: 40vh; resize: none }
</style>`

/** Answers every message with the same sentences. */
const ANSWERING = html`<script>
  const [list, form] = [document.querySelector('ol'), document.querySelector('form')]
  const add = (text, className = '') => {
    const item = Object.assign(document.createElement('li'), { textContent: text, className, dir: 'auto' })
    list.append(item)
    item.scrollIntoView({ block: 'end' })
  }
  const field = form.elements.message
  const fitText = () => {
    field.style.height = ''
    field.style.height = field.scrollHeight + field.offsetHeight - field.clientHeight + 'px'
  }
  fitText()
  onresize = field.oninput = fitText
  field.onkeydown = (event) => {
    // An input method reports the key that ends its word by this code alone.
    if (event.key !== 'Enter' || event.shiftKey || event.isComposing || event.keyCode === 229) return
    event.preventDefault()
    form.requestSubmit()
  }
  form.onsubmit = (event) => {
    event.preventDefault()
    field.focus()
    const message = field.value.trim()
    if (!message) return
    add(message, 'said')
    add(list.dataset.answer)
    form.reset()
    fitText()
  }
</script>`

/**
 * It reaches the script through the list's `data-answer` attribute, which is where
 * `add(list.dataset.answer)` reads it.
 */
const ANSWER =
  'I am a stand-in, so I can’t answer. On the hosted platform the assistant of your organization reads this.'

const chatPage = (services: Services) =>
  site().get('/', async (c) => {
    const person = (await visitorOf(c, services))?.person
    // Both cookies may be absent; the empty defaults then match no theme and no company.
    const { theme = '', 'orvek-active-org': active = '' } = getCookie(c)
    // The cookie holds the person and the company together: for person `p1` and company `c7` it
    // must read `p1:c7`. One left behind by another person therefore selects nothing, and the
    // header stays without a company name.
    const [app, company] = [
      await services.apps.find(c.req.query('app') ?? '', person?.id),
      (await services.apps.companies()).find(({ id }) => active === `${person?.id}:${id}`),
    ]
    // For a person named `Ada Example` and no known app this gives "Hello Ada, ask me about
    // anything."
    const greeting = `Hello${person ? ` ${person.name.split(' ')[0]}` : ''}, ask me about ${app?.name ?? 'anything'}.`
    const body = html`<header><h1>Chat</h1><p class="quiet">${company?.name}</p></header>
      <ol role="log" aria-label="Messages" data-answer="${ANSWER}"><li>${greeting}</li></ol>
      <form><textarea name="message" aria-label="Message" placeholder="Write a message" rows="1" autofocus></textarea>
        <button class="primary">Send</button></form>
      ${ANSWERING}`
    // Only these two words get into the style sheet. With any other value of the cookie the page
    // keeps the colour scheme of its layout.
    const scheme =
      theme === 'dark' || theme === 'light' ? html`<style>:root { color-scheme: ${theme} }</style>` : undefined
    return c.html(page('Chat', body, html`${LOOK}${scheme}`))
  })

/** Besides its page, the chat's host has the agents' service. */
export function chatHost(services: Services): Pick<Hono, 'fetch'> {
  const page = chatPage(services)
  // Hides the import of the same name within this function: the agents get the rule that also
  // admits guests.
  const callerOf = (request: Request) => callerOfAgents(services, request)
  // Runs one statement in a transaction as the given person. Only the first row counts, and the
  // statement must name its column `answer`. No row gives undefined, while a null from the
  // database stays null.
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
        // An applet that is not found and a function that answers null both come out as null here,
        // whereas `write` treats the same two cases as an error.
        return (await answerTo(person, 'read', statement, [appletId, alias])) ?? null
      },
      async write(person, action, input) {
        // The two halves of the action change places in the function's name: `row.add` would call
        // `private.add_row`. An SQL name cannot be a bound parameter, so it stands in the text;
        // the input is bound as `$1`.
        const [what, change] = action.split('.')
        const statement = `select private.${change}_${what}($1) as answer`
        const row = await answerTo(person, 'write', statement, [JSON.stringify(input)])
        if (row) return row
        throw new Error(`There is no such ${what} in this organization.`)
      },
    },
  })
  // The choice falls anew for every request, so calls with tokens and visits to the page can share
  // the host.
  return { fetch: (request) => (takesTokens(request, 'chat') ? agents : page).fetch(request) }
}
