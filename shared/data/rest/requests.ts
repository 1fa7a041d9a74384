import type { WireAnswer } from './answer'
import type { RestRequest, TableRequest } from './client'
import type { RequestHeaders } from './headers'

/** The least that a request can do. Over a data source that only calls functions, it is a bare promise. */
export type Sendable = PromiseLike<WireAnswer> & Partial<Pick<RestRequest, 'abortSignal' | 'setHeader'>>

export const takesHeaders = (request: Sendable) => typeof request.setHeader === 'function'

/** Adds the headers. It throws when the request cannot take any. */
export function withHeaders(request: RestRequest, headers: RequestHeaders = {}): RestRequest {
  return Object.entries(headers).reduce((carried, [name, value]) => carried.setHeader(name, value), request)
}

/** Lets the signal abort the request. It throws when the request cannot be aborted: no signal is dropped in silence. */
export function withSignal(request: RestRequest, signal?: AbortSignal): RestRequest {
  return signal ? request.abortSignal(signal) : request
}

export interface HeaderOptions {
  readonly headers?: RequestHeaders
  /** Called with the names of the headers when the request cannot take any. Without it, a warning names them. */
  readonly onHeadersDropped?: (names: string[]) => void
}

/** Adds the headers to a function call. Where the request cannot take any, the call goes out without them. */
export function withHeadersIfAble(door: string, request: RestRequest, options: HeaderOptions): RestRequest {
  const names = Object.keys(options.headers ?? {})
  if (names.length === 0 || takesHeaders(request)) return withHeaders(request, options.headers)
  if (options.onHeadersDropped) options.onHeadersDropped(names)
  else console.warn(`${door}: cannot carry header ${names.join(',')}`)
  return request
}

/** The table, but each request that it builds goes through `adapt`, and each written value through `payload`. */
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
