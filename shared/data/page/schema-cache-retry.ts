import { nap } from '@quendal/kit/nap'
import { fieldOf } from '@quendal/kit/unknown-value'

const SCHEMA_CACHE_DELAYS_MS: readonly number[] = [250, 750, 1500, 3000]

async function isSchemaCacheReload(answer: Response): Promise<boolean> {
  if (answer.status !== 503) return false
  // A body that is not JSON comes from a gateway, not from PostgREST.
  const body: unknown = await answer
    .clone()
    .json()
    .catch(() => null)
  return fieldOf(body, 'code') === 'PGRST002'
}

/**
 * Repeats a request while PostgREST reloads its schema cache. PostgREST has then run nothing, so that writes can be
 * repeated too. Any other 503 is returned as it is.
 */
export function postgrestRetryFetch(
  send: typeof fetch,
  delays = SCHEMA_CACHE_DELAYS_MS,
  { skipMethods = [] }: { readonly skipMethods?: readonly string[] } = {},
): typeof fetch {
  return async (input, init) => {
    const request = input instanceof Request ? input : undefined
    const address = request?.url ?? String(input)
    const method = (init?.method ?? request?.method ?? 'GET').toUpperCase()
    // A stream is used up by the first sending.
    const isSentOnce = (init?.body ?? request?.body) instanceof ReadableStream
    let answer = await send(input, init)
    if (skipMethods.includes(method) || !address.includes('/rest/v1/') || isSentOnce) return answer
    for (const delay of delays) {
      if (!(await isSchemaCacheReload(answer))) break
      console.warn(
        `[@quendal/auth/browser] PostgREST is reloading its schema cache (503); asking again in ${delay} ms: ${address.split('?')[0]}`,
      )
      await nap(delay, init?.signal ?? request?.signal)
      answer = await send(input, init)
    }
    return answer
  }
}
