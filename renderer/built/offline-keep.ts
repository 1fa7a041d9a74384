import type { BuiltBridge, KeptAnswer } from '@quendal/bridges/contract'
import { doorWrites, tokenClaims } from '@quendal/data'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { pageValue } from './page-value'

export type KeepingBridge = Partial<Pick<BuiltBridge, 'keep' | 'kept'>>

const KEPT_HEADERS = ['content-type', 'content-range']
/** A `Response` with one of these statuses cannot be made with a body, not even an empty one. */
const BODILESS_STATUSES = [204, 205, 304]
const DEFAULT_SCHEMA = 'public'

/** True from the moment the page shows something older than the network's, until a read gets a response again. */
export const offlineFlag = pageValue(false)

/**
 * Whether the request is a read that may be stored. A function that writes is none: with a stored response the write
 * would seem to have happened.
 */
export function isKeptRead(address: string, method: string, database: string, schema = DEFAULT_SCHEMA): boolean {
  const rest = `${database}/rest/v1/`
  if (!address.startsWith(rest)) return false
  const [, functionName] = /^rpc\/([^?#]*)/.exec(address.slice(rest.length)) ?? []
  const verb = method.toUpperCase()
  if (functionName === undefined) return verb === 'GET'
  return (verb === 'GET' || verb === 'POST') && !doorWrites(schema, functionName)
}

export function keptReadKey(reader: string, method: string, address: string, body: string, schema: string): string {
  return JSON.stringify([reader, method.toUpperCase(), address, body, schema])
}

export function readerOfRequest(headers: Headers): string {
  const token = headers.get('authorization')?.replace(/^Bearer /i, '')
  return textFieldOf(tokenClaims(token), 'sub') || 'anonymous'
}

/**
 * Reads address and method from the arguments alone. Making a request of them would use up the body of one that is only
 * passed on.
 */
function targetOf(input: RequestInfo | URL, init: RequestInit | undefined) {
  const request = input instanceof Request ? input : undefined
  const method = (init?.method ?? request?.method ?? 'GET').toUpperCase()
  const headers = new Headers(init?.headers ?? request?.headers)
  const schema = headers.get(method === 'GET' ? 'accept-profile' : 'content-profile') ?? DEFAULT_SCHEMA
  return { address: request?.url ?? String(input), method, schema }
}

async function toKeep(response: Response): Promise<KeptAnswer> {
  const headers = Object.fromEntries([...response.headers].filter(([name]) => KEPT_HEADERS.includes(name)))
  return { status: response.status, headers, body: await response.text() }
}

function fromKept({ status, headers, body }: KeptAnswer): Response {
  const marked = { ...headers, 'x-company-app-kept': '1' }
  return new Response(BODILESS_STATUSES.includes(status) ? null : body, { status, headers: marked })
}

/** A `fetch` that stores the database's responses to reads, and gives the stored ones when the network fails. */
export function offlineKeepFetch(send: typeof fetch, { keep, kept }: KeepingBridge, database: string): typeof fetch {
  return async (input, init) => {
    const { address, method, schema } = targetOf(input, init)
    if (!keep || !kept || !isKeptRead(address, method, database, schema)) return send(input, init)
    const request = new Request(input, init)
    const key = keptReadKey(readerOfRequest(request.headers), method, request.url, await request.clone().text(), schema)

    let response: Response
    try {
      response = await send(request)
    } catch (failure) {
      // A stored response that cannot be read counts as none. After an abort none is wanted, since the caller has given
      // up and the network may be well.
      const copy = request.signal.aborted ? null : await kept(key).catch(() => null)
      if (!copy || request.signal.aborted) throw failure
      offlineFlag.set(true)
      return fromKept(copy)
    }
    offlineFlag.set(false)
    if (response.ok) {
      toKeep(response.clone())
        .then((copy) => keep(key, copy))
        .catch(
          (failure) =>
            request.signal.aborted || console.error('company-app: keeping a read for offline failed', failure),
        )
    }
    return response
  }
}

export function installOfflineKeep(bridge: KeepingBridge, database: string): void {
  if (!bridge.keep || !bridge.kept) return
  window.fetch = offlineKeepFetch(window.fetch.bind(window), bridge, database)
  window.addEventListener('offline', () => offlineFlag.set(true))
}
