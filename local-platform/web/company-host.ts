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
      const apps = (await services.apps.all(visitor.person.id)).filter(
        (app) => isCompanyApp(app) && app.company?.slug === labelOf(c.req.url),
      )
      const at = (prefix: string) => apps.find((app) => placeOf(app, c.req.url).prefix === prefix)
      const app = at(`/${c.req.path.split('/')[1]}`) ?? at('')
      if (app) return appPage(c, app, visitor.person, services.lives)
      // A company without a home page begins with its first app.
      return c.req.path === '/' && apps[0] ? c.redirect(startOf(apps[0], c.req.url)) : c.notFound()
    })
