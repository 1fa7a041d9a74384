import { once } from 'node:events'
import { createServer, type IncomingMessage, type RequestListener, type ServerResponse } from 'node:http'
import { finished } from 'node:stream/promises'
import { fieldOf } from '@quendal/kit/unknown-value'
import type { CancelTimer, Clock } from '@quendal/window-layer/port'
import type { LoopbackPages } from './loopback-pages'

export class PortBusyError extends Error {
  override readonly name = 'PortBusyError'
  readonly port: number

  constructor(port: number) {
    super(`port ${port} is in use by another program`)
    this.port = port
  }
}

export class CallbackTimeoutError extends Error {
  override readonly name = 'CallbackTimeoutError'

  constructor() {
    super('the browser never returned to the app')
  }
}

export class CallbackCancelledError extends Error {
  override readonly name = 'CallbackCancelledError'

  constructor() {
    super('sign-in was canceled')
  }
}

export type CallbackParams =
  | { readonly kind: 'code'; readonly code: string; readonly state: string }
  | { readonly kind: 'error'; readonly error: string; readonly description: string; readonly state: string }

export interface Callback {
  readonly params: CallbackParams
  /** Shows the waiting tab how the sign-in ended. Only the first call counts. */
  readonly respond: (ok: boolean) => void
}

export function parseCallback(address: string): CallbackParams | undefined {
  const query = URL.parse(address, 'http://localhost')?.searchParams
  const value = (name: string) => query?.get(name) ?? ''
  const [code, error, state] = [value('code'), value('error'), value('state')]
  if (code) return { kind: 'code', code, state }
  return error ? { kind: 'error', error, description: value('error_description'), state } : undefined
}

export interface LoopbackOptions {
  readonly pages: LoopbackPages
  readonly clock: Pick<Clock, 'after'>
  /** How long a tab that has come back waits for `respond`. */
  readonly browserWaitMs: () => number
  /** For a host that serves the port itself: adds the route there, and returns the function that removes it. */
  readonly attach?: (port: number, path: string, handler: RequestListener) => (() => void) | undefined
}

const PAGE_HEADERS = { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' }

/**
 * Receives the browser at the end of one sign-in (RFC 8252, 7.3): `open`, `wait` before the browser is sent off,
 * `respond` once the outcome is known, `close`.
 */
export class LoopbackReceiver {
  readonly #port: number
  readonly #path: string
  readonly #options: LoopbackOptions
  #stopListening: (() => void) | null = null
  #settle: ((result: Callback | Error) => void) | null = null
  #state: string | undefined
  #tab: { readonly response: ServerResponse; readonly cancelTimer: CancelTimer } | null = null

  constructor(port: number, path: string, options: LoopbackOptions) {
    this.#port = port
    this.#path = path
    this.#options = options
  }

  async open(): Promise<void> {
    const handler: RequestListener = (request, response) => this.#handle(request, response)
    const server = createServer((request, response) => {
      if (request.url?.split('?')[0] === this.#path) handler(request, response)
      else response.writeHead(404, { 'content-type': 'text/plain' }).end('not found')
    })
    try {
      await once(server.listen(this.#port, '127.0.0.1'), 'listening')
      this.#stopListening = () => server.close().closeAllConnections()
    } catch (failure) {
      if (fieldOf(failure, 'code') !== 'EADDRINUSE') throw failure
      this.#stopListening = this.#options.attach?.(this.#port, this.#path, handler) ?? null
      if (!this.#stopListening) throw new PortBusyError(this.#port)
    }
  }

  /** With a state, a callback that names another one is refused, and the wait goes on: any web page can send one. */
  wait(timeoutMs: number, state?: string): Promise<Callback> {
    this.#state = state
    const cancelTimer = this.#options.clock.after(timeoutMs, () => this.finish(new CallbackTimeoutError()))
    return new Promise((resolve, reject) => {
      this.#settle = (result) => {
        cancelTimer()
        this.#settle = null
        if (result instanceof Error) reject(result)
        else resolve(result)
      }
    })
  }

  /** Ends the wait, if there is one. */
  finish(result: Callback | Error): void {
    this.#settle?.(result)
  }

  cancel(): void {
    this.finish(new CallbackCancelledError())
  }

  /** Returns when the port is free. A page that is being sent arrives whole before its connection is closed. */
  async close(): Promise<void> {
    this.cancel()
    this.#tab?.cancelTimer()
    // A tab that was closed makes this fail, and then there is nothing to wait for.
    if (this.#tab?.response.writableEnded) await finished(this.#tab.response).catch(() => {})
    this.#stopListening?.()
    this.#stopListening = null
  }

  #handle(request: IncomingMessage, response: ServerResponse): void {
    const { pages, clock, browserWaitMs } = this.#options
    const params = request.method === 'GET' ? parseCallback(request.url ?? '') : undefined
    const isForeign = !params || (this.#state !== undefined && params.state !== this.#state)
    if (isForeign || !this.#settle) {
      response.writeHead(isForeign ? 400 : 410, PAGE_HEADERS).end(pages.failed)
      return
    }
    const respond = (ok: boolean) => {
      cancelTimer()
      if (response.writableEnded) return
      response.writeHead(200, { ...PAGE_HEADERS, connection: 'close' }).end(ok ? pages.done : pages.failed)
    }
    const cancelTimer = clock.after(browserWaitMs(), () => respond(false))
    this.#tab = { response, cancelTimer }
    this.#settle({ params, respond })
  }
}
