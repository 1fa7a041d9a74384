import { lookup } from 'node:dns'
import type { LookupFunction } from 'node:net'
import type { LocalTrust } from '@quendal/settings'
import { Agent, fetch as request } from 'undici'

const isLocalName = (host: string) => host.endsWith('.localhost')

/** Every `*.localhost` name is this computer, but Debian's resolver does not know that. */
const lookupLocal: LookupFunction = (_host, options, answer) => lookup('127.0.0.1', options, answer)

/** A `fetch` that reaches `*.localhost`, and there (only there) trusts the local platform's authority. */
export function createFetch(trust: Pick<LocalTrust, 'authority'> | null): typeof fetch {
  const anywhere = new Agent()
  const local = new Agent({ connect: { lookup: lookupLocal, ...(trust && { ca: trust.authority }) } })
  // Chosen at each hop, so that a redirect cannot carry the local trust to another host.
  const dispatcher = anywhere.compose(
    (dispatch) => (options, handler) =>
      isLocalName(new URL(String(options.origin)).hostname)
        ? local.dispatch(options, handler)
        : dispatch(options, handler),
  )
  // The library's types and Node's describe the same standard, but not as the same types.
  const send = request as unknown as (address: string | URL, init: object) => Promise<Response>
  return async (input, init) => {
    if (!(input instanceof Request)) return send(input, { ...init, dispatcher })
    const whole = new Request(input, init)
    const { url, method, headers, signal, redirect, cache } = whole
    // Read first: a stream could not be sent again after a redirect.
    const body = whole.body && (await whole.arrayBuffer())
    return send(url, { method, headers: [...headers], body, signal, redirect, cache, dispatcher })
  }
}
