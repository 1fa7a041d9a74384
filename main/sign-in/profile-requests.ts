import { messageOf } from '@quendal/kit/message-of'
import type { ProfileRequest } from '@quendal/window-layer/port'
import { upToQuery } from '../places'
import { firstHeaderValue, isSecurityCheck, withinReadTimeout } from '../requests'
import { profileOf, type QuickSignInHost } from './host'
import type { LandResult } from './land-result'

/** Says which step a request is; in the response to `land` it says how that ended. */
export const COMPANY_APP_HEADER = 'X-Orvek-Company-App'

export interface SiteRequest {
  readonly method: 'GET' | 'POST'
  /** On the web site, with its query. */
  readonly path: string
  readonly json?: unknown
  readonly headers?: Readonly<Record<string, string>>
  readonly signal: AbortSignal
}

export interface SiteResponse {
  readonly status: number
  readonly body: string
  readonly securityCheck: boolean
}

/** One request to the web site with the profile's cookies. Any status is a response; it rejects when none came. */
export function ask(
  host: QuickSignInHost,
  key: string,
  { path, json, headers, ...rest }: SiteRequest,
): Promise<SiteResponse> {
  const request =
    json === undefined
      ? { ...rest, headers }
      : { ...rest, headers: { ...headers, 'Content-Type': 'application/json' }, body: JSON.stringify(json) }
  return send(host, key, path, request, async (response) => ({
    status: response.status,
    body: await response.text(),
    securityCheck: isSecurityCheck(response.headers),
  }))
}

/** Trades a one-use code for the web site's session cookie, in that profile. It rejects when no response came. */
export async function land(
  host: QuickSignInHost,
  key: string,
  proof: { readonly code: string; readonly verifier: string },
  signal: AbortSignal,
): Promise<LandResult> {
  const query = `?${new URLSearchParams({ code: proof.code, verifier: proof.verifier })}`
  const request = { headers: { [COMPANY_APP_HEADER]: 'land' }, signal }
  try {
    // The body is not waited for: the cookie is in the jar by now, so the profile is signed in whatever follows.
    return await send(host, key, `/api/company-app/land${query}`, request, async ({ status, headers }) => {
      const state = firstHeaderValue(headers, COMPANY_APP_HEADER) ?? ''
      return status === 200 && state === 'signed-in' ? { ok: true } : { ok: false, status, state }
    })
  } catch (failure) {
    // The network's own error may quote the address with the code in it, and callers record what they catch.
    throw new Error(messageOf(failure).replaceAll(query, ''))
  }
}

function send<T>(
  host: QuickSignInHost,
  key: string,
  path: string,
  request: ProfileRequest & { readonly signal: AbortSignal },
  read: (response: Response) => Promise<T>,
): Promise<T> {
  const address = host.web + path
  return withinReadTimeout(host.clock, upToQuery(address), async (timedOut) => {
    request.signal.throwIfAborted()
    const signal = AbortSignal.any([request.signal, timedOut])
    return read(await profileOf(host, key).fetch(address, { ...request, signal }))
  })
}
