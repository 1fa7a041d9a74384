import { messageOf } from '@quendal/kit/message-of'
import type { Clock, Profile } from '@quendal/window-layer/port'
import { parseAddress, upToQuery } from '../places'
import { withinReadTimeout } from './read-timeout'

/** What is read is small, so a larger body is refused without reading on. */
export const MAX_READ_BYTES = 2 * 1024 * 1024

const MAX_REDIRECTS = 20
const REDIRECT_STATUSES = [301, 302, 303, 307, 308]

export interface Network {
  readonly fetch: typeof fetch
  readonly clock: Pick<Clock, 'after'>
}

export type ReadProfile = Pick<Profile, 'name' | 'fetch'>

export interface ReadOptions {
  /** "follow" follows only to https addresses. */
  readonly redirects?: 'error' | 'follow'
  /** The profile whose cookies are sent; without one none are. */
  readonly profile?: ReadProfile | null
  readonly onHeaders?: (headers: Headers) => void
}

/** A response with a status outside 200 to 299. */
export class ReadStatusError extends Error {
  override readonly name = 'ReadStatusError'

  constructor(
    address: string,
    readonly status: number,
    readonly challenged: boolean,
  ) {
    super(`${address} answered ${status}${challenged ? " (the host's security check)" : ''}`)
  }
}

/** No response has come, so nobody knows what the server would say. */
export class NoResponseError extends Error {
  override readonly name = 'NoResponseError'

  constructor(cause: unknown) {
    super(messageOf(cause), { cause })
  }
}

/** To a clock that is days off, the servers' certificates are not valid yet, or no more. */
export const blamesClock = (failure: string) => /CERT_(?:NOT_YET_VALID|HAS_EXPIRED)/.test(failure)

/** The HTTP status of a failed read; null when no response came. */
export function statusOf(error: unknown): number | null {
  return error instanceof ReadStatusError ? error.status : null
}

/** The app is not there, or not shared with this account: what was published earlier must not stand in. */
export function isGone(error: unknown): boolean {
  return statusOf(error) === 404
}

export function isChallenged(error: unknown): boolean {
  return error instanceof ReadStatusError && error.challenged
}

/** `Headers` joins the values of a repeated header with commas. */
export function firstHeaderValue(headers: Headers, name: string): string | null {
  return headers.get(name)?.split(',')[0]?.trim() ?? null
}

/** A check in front of the web site has responded, so the status says nothing about the person or the app. */
export function isSecurityCheck(headers: Headers): boolean {
  return firstHeaderValue(headers, 'x-vercel-mitigated') === 'challenge'
}

/** The desktop process's one reader of JSON and pictures: never cached, bounded in time and in size. */
export async function getBytes(
  network: Network,
  address: string,
  accept: string,
  { redirects = 'error', profile, onHeaders }: ReadOptions = {},
): Promise<Uint8Array> {
  let responded = false
  try {
    return await withinReadTimeout(network.clock, address, async (signal) => {
      const request = { headers: { accept }, signal, redirect: redirects === 'follow' ? 'manual' : 'error' } as const
      const response = await finalResponse(address, async (at) => {
        const answer = await (profile ?? network).fetch(at, request)
        responded = true
        return answer
      })
      onHeaders?.(response.headers)
      const body = await cappedBody(address, response)
      if (response.ok) return body
      throw new ReadStatusError(address, response.status, isSecurityCheck(response.headers))
    })
  } catch (error) {
    throw responded ? error : new NoResponseError(error)
  }
}

export async function getJson(network: Network, address: string, profile?: ReadProfile | null): Promise<unknown> {
  const bytes = await getBytes(network, address, 'application/json', { profile })
  try {
    return JSON.parse(new TextDecoder().decode(bytes))
  } catch {
    throw new Error(`${address} answered with something that is not JSON`)
  }
}

async function finalResponse(address: string, ask: (at: string) => Promise<Response>): Promise<Response> {
  let at = address
  for (let followed = 0; followed <= MAX_REDIRECTS; followed++) {
    const response = await ask(at)
    const location = REDIRECT_STATUSES.includes(response.status) ? response.headers.get('location') : null
    if (location === null) return response
    await response.body?.cancel()
    at = parseAddress(location, at)?.href ?? location
    if (!at.startsWith('https://')) throw new Error(`${address} redirected to ${upToQuery(at)}, which is not https`)
  }
  throw new Error(`${address} redirected more than ${MAX_REDIRECTS} times`)
}

async function cappedBody(address: string, response: Response): Promise<Uint8Array> {
  const chunks: Uint8Array[] = []
  let size = 0
  for await (const chunk of response.body ?? []) {
    size += chunk.length
    if (size > MAX_READ_BYTES) throw new Error(`${address} answered more than 2 MB`)
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}
