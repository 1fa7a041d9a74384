import { Hono, type MiddlewareHandler } from 'hono'
import { PUBLISHABLE_KEY } from './auth/caller'
import { authRoutes } from './auth/routes'
import { restRoutes } from './rest/routes'
import type { Services } from './services'

/** A browser is sent to the authorize address and can add no header there. */
const needsKey: MiddlewareHandler = async (c, next) => {
  const key = c.req.header('apikey') ?? c.req.query('apikey')
  if (key === PUBLISHABLE_KEY || c.req.path === '/auth/v1/oauth/authorize') return next()
  return c.json({ message: key ? 'Invalid API key' : 'No API key found in request' }, 401)
}

export function databaseHost(services: Services) {
  return new Hono().use(needsKey).route('/auth/v1', authRoutes(services)).route('/rest/v1', restRoutes(services))
}
