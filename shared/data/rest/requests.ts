import type { WireAnswer } from './answer'
import type { RestRequest, TableRequest } from './client'
import type { RequestHeaders } from './headers'

/** The least that is sent. Over a data source that only answers function calls, a request is a bare promise. */
export type Sendable = PromiseLike<WireAnswer> & Partial<Pick<RestRequest, 'abortSignal' | 'setHeader'>>

export const carriesHeaders = (request: Sendable) => typeof request.setHeader === 'function'

/** The request with these headers. One that cannot carry them fails. */
export function carrying(request: RestRequest, headers: RequestHeaders = {}): RestRequest {
  return Object.entries(headers).reduce((carried, [name, value]) => carried.setHeader(name, value), request)
}

/** The request under the caller's signal. One that cannot carry it fails: a signal is never dropped in silence. */
export function aborting(request: RestRequest, signal?: AbortSignal): RestRequest {
  return signal ? request.abortSignal(signal) : request
}

export interface HeaderOptions {
  readonly headers?: RequestHeaders
  /** Told the names when the request cannot carry headers; without it they are named in a warning. */
  readonly onHeadersDropped?: (names: string[]) => void
}

/** For function calls, which go on without their headers where the request cannot carry any. */
export function carryingIfAble(door: string, request: RestRequest, options: HeaderOptions): RestRequest {
  const names = Object.keys(options.headers ?? {})
  if (names.length === 0 || carriesHeaders(request)) return carrying(request, options.headers)
  if (options.onHeadersDropped) options.onHeadersDropped(names)
  else console.warn(`${door}: cannot carry header ${names.join(',')}`)
  return request
}

/** The table, with every request that it builds handed through `adapt` and every payload through `payload`. */
export function withEachRequest(
  table: TableRequest,
  adapt: (request: RestRequest) => RestRequest,
  payload: <Value>(value: Value) => Value = (value) => value,
): TableRequest {
  return {
    select: (...args) => adapt(table.select(...args)),
    insert: (rows, options) => adapt(table.insert(payload(rows), options)),
    upsert: (rows, options) => adapt(table.upsert(payload(rows), options)),
    update: (patch) => adapt(table.update(payload(patch))),
    delete: () => adapt(table.delete()),
  }
}
