/*
 * Draws the pages for portals, bookings, files and data tables. Pages that need a person go
 * through `forPerson` and read with `ask`, which runs a statement as that person, so the database
 * decides what comes back. Portal pages add a step: `inPortal` finds the slug among the person's
 * own portals and hands that portal on. The booking page needs no sign-in and queries the database
 * directly. What is not found, or has an id that is no UUID, ends in the same 404 page.
 */
import { recordOf, recordsOf, textOr } from '@quendal/data/stored-values'
import { isUuid } from '@quendal/kit/format'
import { type Context, Hono } from 'hono'
import { html } from 'hono/html'
import type { Person } from '../../auth/people'
import type { Services } from '../../services'
import { forPerson } from './for-person'
import { cardPage, facts, type Markup, notFoundPage } from './layout'

const backTo = (path: string, words: string) => html`<p class="row"><a href="${path}">${words}</a></p>`

/** What people read of a stored value. */
const wordsOf = (value: unknown) => [value].flat().map(String).join(', ')

/** The pages to which companies' sites, portals and tables lead: plain stand-ins for those of the hosted platform. */
export function clientPages(services: Services) {
  const { database } = services

  /** Asks as the person, who is shown what is theirs alone. */
  async function ask<Row>(person: Person, statement: string, given: readonly unknown[] = []): Promise<Row[]> {
    // The person's id travels as the `sub` claim, which is why statements such as
    // `custom.portal_me()` take no parameter for who is asking.
    const caller = { role: 'authenticated', claims: { sub: person.id } } as const
    return database.as(caller, 'read', async (transaction) => {
      return (await transaction.query<Row>(statement, [...given])).rows
    })
  }
  async function portalOf(c: Context, person: Person) {
    // The person's portals come back in one value, and the slug is matched here. Somebody else's
    // slug thus finds nothing and gets the 404 page, as a made-up one does.
    const [row] = await ask<{ me: unknown }>(person, 'select custom.portal_me() as me')
    return recordsOf(recordOf(row?.me).portals).find(({ slug }) => slug === c.req.param('slug'))
  }
  /** A page of one of the person's own portals. */
  const inPortal = (
    show: (c: Context, person: Person, portal: Readonly<Record<string, unknown>>) => Promise<Response> | Response,
  ) =>
    forPerson(services, async (c, person) => {
      const portal = await portalOf(c, person)
      return portal ? show(c, person, portal) : c.html(notFoundPage(), 404)
    })
  const card = (title: unknown, lead: string, content?: Markup) => cardPage(textOr(title, 'Portal'), lead, content)

  return new Hono()
    .get(
      '/portal/c/:slug',
      inPortal((c, person, portal) => {
        // The parameter counts by being there: `?set_password` without a value reads as an empty
        // string, which is not undefined, and chooses the second sentence.
        const lead =
          c.req.query('set_password') === undefined
            ? `${portal.organization} shows this to ${portal.client}.`
            : `Here ${person.email} would choose a password.`
        return c.html(card(portal.title, lead))
      }),
    )
    .get(
      '/portal/c/:slug/r/:record',
      inPortal(async (c, person, portal) => {
        const id = c.req.param('record') ?? ''
        // The cast to `uuid[]` fails with a database error on text of another form. Testing first
        // turns such an address into a 404, and the same test guards the file and table pages
        // below.
        const rows = isUuid(id)
          ? await ask<{ document: Record<string, unknown> }>(
              person,
              'select document from store.client_rows_by_ids($1, array[$2]::uuid[], $3)',
              [portal.organization_id, id, portal.portal_id],
            )
          : []
        const [row] = rows
        if (!row) return c.html(notFoundPage(), 404)
        // The name becomes the title, and keys with a leading underscore stay hidden: `{ name:
        // 'Bill', total: 40, _rev: 2 }` shows the total alone.
        const { name, ...values } = row.document
        const shown = Object.entries(values).filter(([key]) => !key.startsWith('_'))
        // `wordsOf` flattens a list one level before joining it, so `['red', 'blue']` reads "red,
        // blue" and a single 40 reads "40".
        const content = html`${facts(Object.fromEntries(shown.map(([key, value]) => [key, wordsOf(value)])))}
          <p class="quiet">On the hosted platform this is paid, changed and talked about here.</p>
          ${backTo(`/portal/c/${portal.slug}`, textOr(portal.title, 'Back'))}`
        return c.html(card(name ?? portal.title, `For ${portal.client}`, content))
      }),
    )
    .get(
      '/portal/c/:slug/f/:form',
      inPortal((c, _person, portal) => {
        // The form is sought in the portal that is already loaded, so a form of another portal is
        // not found under this slug.
        const form = recordsOf(portal.forms).find(({ form_id }) => form_id === c.req.param('form'))
        if (!form) return c.html(notFoundPage(), 404)
        return c.html(card(form.label ?? form.title, `${portal.organization} asks for this on the hosted platform.`))
      }),
    )
    .get('/b/:key', async (c) => {
      // The key in the address is all that a visitor needs here. A space without a booking cannot
      // match, because its key is null and a comparison with null is not true.
      const [row] = await database.rows<{ title: string; company: string; services: unknown }>(
        `select space.booking ->> 'title' as title, o.name as company, space.services
         from site.spaces space join iam.organizations o on o.id = space.organization_id
         where space.booking ->> 'key' = $1`,
        [c.req.param('key')],
      )
      if (!row) return c.html(notFoundPage(), 404)
      const offered = recordsOf(row.services).map(
        ({ name, minutes, description }) =>
          html`<article><h2>${name}</h2><p class="quiet">${minutes} minutes</p><p>${description}</p></article>`,
      )
      return c.html(cardPage(row.title, `Book with ${row.company}`, html`${offered}`))
    })
    .get(
      '/files/f/:file',
      forPerson(services, async (c, person) => {
        const id = c.req.param('file') ?? ''
        // `distinct` matters: a person who sees three tables of one organization would otherwise
        // have its files listed three times. Each organization's files are then searched for this
        // id.
        const [file] = isUuid(id)
          ? await ask<{ name: string; mime: string }>(
              person,
              `select file.name, file.mime from (select distinct organization_id from store.client_tables()) mine,
                 store.client_files(mine.organization_id) file where file.id = $1`,
              [id],
            )
          : []
        if (!file) return c.html(notFoundPage(), 404)
        return c.html(
          cardPage(file.name, `The demonstration keeps no contents of files. This is of the type ${file.mime}.`),
        )
      }),
    )
    .get(
      '/data/:table',
      forPerson(services, async (c, person) => {
        const id = c.req.param('table') ?? ''
        // A table is itself a record, marked by the kernel's id as its `table_id`, and its rows
        // are records whose `table_id` is its own id. Both conditions on `deleted_at` are needed:
        // one hides a deleted table, the other keeps deleted rows out of the count. The cast turns
        // PostgreSQL's bigint count into a plain integer.
        const [table] = isUuid(id)
          ? await ask<{ name: string; rows: number }>(
              person,
              `select kernel.data ->> 'name' as name,
                 (select count(*)::int from store.records row where row.table_id = kernel.id and row.deleted_at is null) as rows
               from store.records kernel
               where kernel.id = $1 and kernel.table_id = store.table_kernel_id() and kernel.deleted_at is null`,
              [id],
            )
          : []
        if (!table) return c.html(notFoundPage(), 404)
        const lead = 'On the hosted platform its rows are read and changed here.'
        return c.html(card(table.name, lead, facts({ rows: String(table.rows) })))
      }),
    )
    .get(
      '/hub',
      forPerson(services, (c, person) =>
        c.html(cardPage('Hub', `On the hosted platform ${person.name} runs a company from here.`)),
      ),
    )
    .get(
      '/appointments',
      forPerson(services, (c) =>
        c.html(cardPage('Appointments', 'On the hosted platform a company’s calendar stands here.')),
      ),
    )
}
