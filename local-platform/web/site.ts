import { Hono } from 'hono'
import { notFoundPage } from './pages/layout'

/** What all hosts with pages have in common. */
export function site() {
  return new Hono()
    .use(async (c, next) => {
      const sender = c.req.header('origin')
      if (c.req.method === 'POST' && sender && sender !== new URL(c.req.url).origin) {
        return c.json({ error: 'Pages of other sites may not post here.' }, 403)
      }
      await next()
      // Answers depend on who asks, and a page from the cache would hide that the platform is gone.
      return c.header('cache-control', 'no-store')
    })
    .notFound((c) => c.html(notFoundPage(), 404))
}
