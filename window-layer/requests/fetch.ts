import { lookup } from 'node:dns'
import type { LookupFunction } from 'node:net'
import { getCACertificates } from 'node:tls'
import type { LocalTrust } from '@quendal/settings'
import { Agent, type Dispatcher, EnvHttpProxyAgent, fetch as request } from 'undici'

const isLocalName = (host: string) => host.endsWith('.localhost')

/** Every `*.localhost` name is this computer, but Debian's resolver does not know that. */
const lookupLocal: LookupFunction = (_host, options, answer) => lookup('127.0.0.1', options, answer)

/** Without it, `NODE_TLS_REJECT_UNAUTHORIZED` would have the person's password and sessions sent to whoever answers. */
const CHECKED = { rejectUnauthorized: true }

/** As the engine does for pages: through the proxy that the environment names, trusting the system's authorities. */
function outwardAgent(env: NodeJS.ProcessEnv): Dispatcher {
  const tls = { ...CHECKED, ca: [...getCACertificates('default'), ...getCACertificates('system')] }
  const setting = (name: string) => env[name] ?? env[name.toUpperCase()] ?? ''
  const noProxy = setting('no_proxy')
  return new EnvHttpProxyAgent({
    httpProxy: setting('http_proxy'),
    httpsProxy: setting('https_proxy'),
    noProxy: noProxy === '*' ? noProxy : `localhost,127.0.0.1,${noProxy}`,
    connect: tls,
    requestTls: tls,
    proxyTls: tls,
  })
}

/** The client says only "fetch failed", which helps nobody who reads it in Details or in the error ledger. */
function sayWhy(failure: unknown): never {
  if (failure instanceof TypeError && failure.cause instanceof Error) {
    const { code, message }: NodeJS.ErrnoException = failure.cause
    failure.message = `${failure.message} (${code ?? message})`
  }
  throw failure
}

/** A `fetch` that reaches `*.localhost`, and there (only there) trusts the local platform's authority. */
export function createFetch(trust: Pick<LocalTrust, 'authority'> | null, env = process.env): typeof fetch {
  // Made at its first request, since reading the system's authorities takes a moment.
  let outward: Dispatcher | undefined
  const local = new Agent({ connect: { ...CHECKED, lookup: lookupLocal, ...(trust && { ca: trust.authority }) } })
  // Chosen at each hop, so that a redirect cannot carry the local trust to another host.
  const dispatcher = local.compose((dispatch) => (options, handler) => {
    if (isLocalName(new URL(String(options.origin)).hostname)) return dispatch(options, handler)
    outward ??= outwardAgent(env)
    return outward.dispatch(options, handler)
  })
  // The library's types and Node's describe the same standard, but not as the same types.
  const standard = request as unknown as (address: string | URL, init: object) => Promise<Response>
  const send: typeof standard = (address, init) => standard(address, init).catch(sayWhy)
  return async (input, init) => {
    if (!(input instanceof Request)) return send(input, { ...init, dispatcher })
    const whole = new Request(input, init)
    const { url, method, headers, signal, redirect, cache } = whole
    // Read first: a stream could not be sent again after a redirect.
    const body = whole.body && (await whole.arrayBuffer())
    return send(url, { method, headers: [...headers], body, signal, redirect, cache, dispatcher })
  }
}
