import { AbortedError, HeadersTimeoutError } from '@quendal/kit/net-errors'
import type { CredentialSource } from '../credentials'
import type { BackendRequest, HeaderRecord } from './request'

export const READY_WAIT_MS = 3000

/** Reserved names, which a backend request never carries. */
export const CLIENT_CAPTURE_HEADERS: readonly string[] = ['x-orvek-client-capture', 'x-orvek-client-expected-status']

/** A later header replaces an earlier one of the same name in any case. */
export function mergeHeaders(...records: readonly (HeaderRecord | null | undefined)[]): Record<string, string> {
  const headers = records.flatMap((record) => Object.entries(record ?? {}))
  return Object.fromEntries(Object.values(Object.fromEntries(headers.map((one) => [one[0].toLowerCase(), one]))))
}

/** `names` are in lower case. */
export function withoutHeaders(headers: HeaderRecord | undefined, names: readonly string[]): HeaderRecord {
  return Object.fromEntries(Object.entries(headers ?? {}).filter(([name]) => !names.includes(name.toLowerCase())))
}

/** The work's result, unless it takes too long or the signal aborts first. */
async function readyInTime<Result>(work: () => Result | Promise<Result>, waitMs: number, signal?: AbortSignal) {
  const { promise: givenUp, reject } = Promise.withResolvers<never>()
  const abort = () => reject(new AbortedError(signal?.reason))
  const timer = setTimeout(() => reject(new HeadersTimeoutError(waitMs)), waitMs)
  if (signal?.aborted) abort()
  signal?.addEventListener('abort', abort)
  try {
    return await Promise.race([givenUp, Promise.resolve().then(work)])
  } finally {
    clearTimeout(timer)
    signal?.removeEventListener('abort', abort)
  }
}

export async function awaitCredentialsReady(
  source: CredentialSource | undefined,
  waitMs = READY_WAIT_MS,
): Promise<void> {
  // Credentials that are late or broken do not hold a request back: the server says whether it needs them.
  if (source?.ready) await readyInTime(() => source.ready?.(), waitMs).catch(() => {})
}

export async function resolveRequestHeaders({ headers, signal }: BackendRequest, waitMs = READY_WAIT_MS) {
  return typeof headers === 'function' ? readyInTime(headers, waitMs, signal) : headers
}
