import { QueryClient } from '@tanstack/react-query'

/**
 * A page's query cache. Reads also run while offline, because cached responses serve them then. They run again once the
 * page is online.
 */
export const createQueryCache = () =>
  new QueryClient({
    defaultOptions: {
      queries: { networkMode: 'always', refetchOnReconnect: true },
      mutations: { networkMode: 'always' },
    },
  })

/** The engine's state hangs on the client, so that every chunk of the page that uses that client sees the same. */
export function stateOf<State>(client: QueryClient, name: string, make: () => State): State {
  const slots = client as unknown as Record<symbol, State | undefined>
  const slot = Symbol.for(`@quendal/data/query:${name}`)
  slots[slot] ??= make()
  return slots[slot]
}

export const QUERY_LOG = '[@quendal/data/query]'
