import { forgetOnPersonChange } from '@quendal/auth/custody/person-change'
import { QueryClient } from '@tanstack/react-query'

const slotOf = (name: string) => Symbol.for(`@quendal/data/query:${name}`)

/** The engine's state hangs on the client, so that every chunk of the page that uses that client sees the same. */
export function stateOf<State>(client: QueryClient, name: string, make: () => State): State {
  const slots = client as unknown as Record<symbol, State | undefined>
  const slot = slotOf(name)
  slots[slot] ??= make()
  return slots[slot]
}

/** The states that hold rows, or say which are still to be read. */
const ROW_STATES = ['recent-rows', 'creations', 'edits', 'owed-pages']

/** What is on screen is read again for the next person, and is empty until then. */
function forgetRows(client: QueryClient): void {
  for (const name of ROW_STATES) (Reflect.get(client, slotOf(name)) as Map<string, unknown> | undefined)?.clear()
  void client.resetQueries()
}

/**
 * A page's query cache. Reads also run while offline, because cached responses serve them then. They run again once the
 * page is online.
 *
 * What is shown again is also read again. With a `staleTime` of 0 it would not be after the clock was set back, until that
 * has caught up.
 */
export function createQueryCache(): QueryClient {
  const client = new QueryClient({
    defaultOptions: {
      queries: { networkMode: 'always', refetchOnReconnect: true, staleTime: Number.NEGATIVE_INFINITY },
      mutations: { networkMode: 'always' },
    },
  })
  forgetOnPersonChange(client, forgetRows)
  return client
}

export const QUERY_LOG = '[@quendal/data/query]'
