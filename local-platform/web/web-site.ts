import type { Services } from '../services'
import { webCarryRoutes } from './carry'
import { companyAppRoutes } from './company-app'
import { custodyRoutes } from './custody'
import { iconRoutes } from './icons/routes'
import { accountPages } from './pages/account'
import { clientPages } from './pages/clients'
import { homePages } from './pages/home'
import { signInPages } from './pages/sign-in'
import { site } from './site'

export const webSite = (services: Services) =>
  site()
    .route('/api/company-app', companyAppRoutes(services))
    .route('/api/auth/custody', custodyRoutes(services))
    .route('/', webCarryRoutes(services))
    .route('/', iconRoutes(services))
    .route('/', signInPages(services))
    .route('/', accountPages(services))
    .route('/', clientPages(services))
    .route('/', homePages(services))
