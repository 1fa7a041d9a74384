import type { createFetch } from './fetch'

/** `createFetch`, loaded at the first request: the HTTP client is large, and no window should wait for it. */
export function lazyFetch(trust: Parameters<typeof createFetch>[0]): typeof fetch {
  let client: Promise<typeof fetch> | undefined
  return async (input, init) => {
    client ??= import('./fetch').then((module) => module.createFetch(trust))
    return (await client)(input, init)
  }
}
