import { messageOf } from '@quendal/desktop-plumbing/message-of'
import { parseJson } from '@quendal/kit/parse-json'
import type { ProfileRequest } from '@quendal/window-layer/port'
import { firstHeaderValue, isSecurityCheck, withinReadTimeout } from '../answers'
import { type Fields, fieldsOf } from '../outside-values'
import { upToQuery } from '../places'
import { profileOf, type QuickSignInHost } from './host'
import type { LandResult } from './land-result'

/** Says which step a request is, and in the answer to a landing, how that ended. */
export const COMPANY_APP_HEADER = 'X-Orvek-Company-App'

export interface Question {
  readonly method: 'GET' | 'POST'
  /** On the web site, with its query. */
  readonly path: string
  readonly json?: unknown
  readonly headers?: Readonly<Record<string, string>>
  readonly signal: AbortSignal
}

export interface Answer {
  readonly status: number
  readonly body: string
  readonly securityCheck: boolean
}

/** A body that is no JSON object counts as an empty one. */
export const fieldsIn = (body: string): Fields => fieldsOf(parseJson(body))

/** One request to the web site with the profile's cookies. Any status is an answer; it rejects when none came. */
export function ask(host: QuickSignInHost, key: string, { path, json, headers, ...rest }: Question): Promise<Answer> {
  const request =
    json === undefined
      ? { ...rest, headers }
      : { ...rest, headers: { ...headers, 'Content-Type': 'application/json' }, body: JSON.stringify(json) }
  return send(host, key, path, request, async (answer) => ({
    status: answer.status,
    body: await answer.text(),
    securityCheck: isSecurityCheck(answer.headers),
  }))
}

/** Trades a one-use code for the web site's session cookie, in that profile. It rejects when no answer came. */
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
    // The network's own error may quote the address, and callers record what they catch.
    throw new Error(messageOf(failure).replaceAll(query, ''))
  }
}

function send<T>(
  host: QuickSignInHost,
  key: string,
  path: string,
  request: ProfileRequest & { readonly signal: AbortSignal },
  read: (answer: Response) => Promise<T>,
): Promise<T> {
  const address = host.web + path
  return withinReadTimeout(host.clock, upToQuery(address), async (timedOut) => {
    request.signal.throwIfAborted()
    const signal = AbortSignal.any([request.signal, timedOut])
    return read(await profileOf(host, key).fetch(address, { ...request, signal }))
  })
}
