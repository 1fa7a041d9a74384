import { recordOf, textOr } from '@quendal/data/stored-values'
import { html } from 'hono/html'
import { labelOf, originOf } from '../hosts'
import type { Services } from '../services'
import { placeOf, startOf } from './apps/answers'
import { appPage } from './apps/show'
import { isCompanyApp } from './apps/store'
import { carryPathTo, companyCarryRoutes, companyVisitorOf, nextOf } from './carry'
import { cardPage } from './pages/layout'
import { SIGN_IN_PATHS } from './pages/sign-in'
import { site } from './site'

/** The title of what a company has placed there, as far as it is open to the person. */
async function placedItem({ database }: Services, personId: string, slug: string | undefined, path: string) {
  const company = await database.rows<{ id: string }>('select id from iam.organizations where slug = $1', [slug])
  const caller = { role: 'authenticated', claims: { sub: personId } } as const
  const found = await database.as(caller, 'read', (transaction) =>
    transaction.query<{ place: unknown }>('select iam.org_section_resolve($1, $2) as place', [company[0]?.id, path]),
  )
  return textOr(recordOf(recordOf(found.rows[0]?.place).placement).title, null)
}

/** The site of every company; the host's name says which. */
export const companyHost = (services: Services) =>
  site()
    .route('/', companyCarryRoutes(services))
    .on('GET', SIGN_IN_PATHS, async (c) => {
      const company = (await services.apps.companies()).find(({ slug }) => slug === labelOf(c.req.url))
      const signIn = `${originOf('www', c.req.url)}/sign-in?${new URLSearchParams({ next: carryPathTo(nextOf(c).href) })}`
      const button = html`<a class="button primary" data-org-space-sign-in href="${signIn}">Sign In with Orvek</a>`
      return c.html(cardPage(company?.name ?? 'Sign in', 'Sign in to go on to this site.', button))
    })
    .get('*', async (c) => {
      const visitor = await companyVisitorOf(c, services)
      if (visitor instanceof Response) return visitor
      // Before the apps: the company's home page lies at the top, and would take every address for a page of its own.
      const placed = await placedItem(services, visitor.person.id, labelOf(c.req.url), c.req.path)
      if (placed) return c.html(cardPage(placed, 'On the hosted platform this is filled in, read or opened here.'))
      const apps = (await services.apps.all(visitor.person.id)).filter(
        (app) => isCompanyApp(app) && app.company?.slug === labelOf(c.req.url),
      )
      const at = (prefix: string) => apps.find((app) => placeOf(app, c.req.url).prefix === prefix)
      const app = at(`/${c.req.path.split('/')[1]}`) ?? at('')
      if (app) return appPage(c, app, visitor.person, services)
      // A company without a home page begins with its first app.
      if (c.req.path === '/' && apps[0]) return c.redirect(startOf(apps[0], c.req.url))
      return c.notFound()
    })
