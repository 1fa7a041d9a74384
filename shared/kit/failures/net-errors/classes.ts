/**
 * Gives each way a request can fail its own error class, with a code to tell them apart and a
 * `retryable` flag that callers go by. The base class stores what the subclasses pass up, and each
 * subclass fixes its code and decides whether another try makes sense. Running out of the total
 * budget and being aborted keep the default, which is no retry.
 */
type NetErrorCode = 'network' | 'http' | 'connect-timeout' | 'headers-timeout' | 'total-timeout' | 'aborted' | 'offline'

interface NetErrorOptions {
  readonly cause?: unknown
  readonly status?: number
  readonly retryable?: boolean
}

/** Where a request went, such as its host, path and request id. */
type RequestTarget = Readonly<Record<string, unknown>>

/** A failed request. Callers try again only when it is `retryable`. */
export class NetError extends Error {
  // Names are spelled out because the minifier renames classes.
  override name = 'NetError'
  readonly code: NetErrorCode
  readonly retryable: boolean
  /**
   * `declare` emits no field, so `'status' in error` stays false until the constructor sets one.
   */
  declare readonly status?: number

  constructor(code: NetErrorCode, message: string, { cause, status, retryable = false }: NetErrorOptions = {}) {
    // An options object with `cause: undefined` would still create a `cause` property on the
    // error, so it is left out altogether.
    super(message, cause === undefined ? undefined : { cause })
    this.code = code
    this.retryable = retryable
    if (status !== undefined) this.status = status
  }
}

export class NetworkError extends NetError {
  override name = 'NetworkError'

  constructor(message: string, cause?: unknown) {
    super('network', message, { cause, retryable: true })
  }
}

export class HttpError extends NetError {
  override name = 'HttpError'
  /**
   * Only narrows the type. Without `declare`, a class field could be initialised after `super`
   * returns and wipe the status just stored.
   */
  declare readonly status: number

  constructor(status: number, message: string, cause?: unknown) {
    // A 404 would fail the same way again; 408, 429 and anything from 500 up may pass on a later
    // try.
    super('http', message, { cause, status, retryable: status === 408 || status === 429 || status >= 500 })
  }
}

export class ConnectTimeoutError extends NetError {
  override name = 'ConnectTimeoutError'
  readonly timeoutMs: number
  declare readonly target?: RequestTarget

  constructor(timeoutMs: number, cause?: unknown, target?: RequestTarget) {
    super('connect-timeout', `Connection timed out after ${timeoutMs}ms`, { cause, retryable: true })
    this.timeoutMs = timeoutMs
    // Set only when given, so that an error without a target has no such key.
    if (target) this.target = target
  }
}

export class HeadersTimeoutError extends NetError {
  override name = 'HeadersTimeoutError'

  constructor(timeMs: number) {
    super('headers-timeout', `Request headers were not ready after ${timeMs}ms`, { retryable: true })
  }
}

export class TotalTimeoutError extends NetError {
  override name = 'TotalTimeoutError'

  constructor(budgetMs: number, cause?: unknown) {
    super('total-timeout', `Request exceeded ${budgetMs}ms total budget`, { cause })
  }
}

export class AbortedError extends NetError {
  override name = 'AbortedError'

  constructor(cause?: unknown) {
    super('aborted', 'Request was aborted', { cause })
  }
}

export class OfflineError extends NetError {
  override name = 'OfflineError'

  constructor() {
    super('offline', 'Browser is offline', { retryable: true })
  }
}

export function isNetError(value: unknown): value is NetError {
  return value instanceof NetError
}
