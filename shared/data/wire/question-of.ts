import { isRecord } from '@quendal/kit/unknown-value'
import type { Db } from '../connection/db'
import type { Sendable } from '../rest/requests'

/** A request before it is sent. The library calls these members protected, which is why its version is pinned. */
interface BuiltRequest {
  readonly method?: unknown
  readonly url?: unknown
  readonly headers?: unknown
  readonly schema?: unknown
  readonly body?: unknown
  readonly isMaybeSingle?: unknown
  readonly shouldStripNulls?: unknown
  readonly shouldThrowOnError?: unknown
}

/** The same text for reads that must give the same rows. Null for a request that must not be shared. */
export function questionOf(db: Db, request: Sendable, oneRow: boolean): string | null {
  const built = request as BuiltRequest
  const { method, url, headers } = built
  const isRead = method === 'GET' || method === 'HEAD'
  if (!isRead || !(url instanceof URL) || !isRecord(headers) || typeof request.abortSignal !== 'function') return null
  // A header list walks its names in lower case and in order.
  const sortedHeaders = [...new Headers(headers as Record<string, string>)]
  return JSON.stringify([
    db.role,
    db.signedOut?.() === true,
    method,
    url.href,
    built.schema ?? null,
    sortedHeaders,
    oneRow || built.isMaybeSingle === true,
    built.shouldStripNulls === true,
    built.shouldThrowOnError === true,
    built.body ?? null,
  ])
}
