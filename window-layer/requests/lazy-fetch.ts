import type { createFetch } from './fetch'

/** `createFetch`, whose HTTP client is large: it is loaded at the first request, or after `loadAfterMs` at the latest. */
export function lazyFetch(trust: Parameters<typeof createFetch>[0], loadAfterMs?: number): typeof fetch {
  let client: Promise<typeof fetch> | undefined
  const load = () => {
    client ??= import('./fetch').then((module) => module.createFetch(trust))
    return client
  }
  // A failure is the first request's to tell.
  if (loadAfterMs !== undefined) setTimeout(() => load().catch(() => {}), loadAfterMs).unref()
  return async (input, init) => (await load())(input, init)
}
