import { setImmediate as nextTurn } from 'node:timers/promises'

/** Matched against "<method> <path><query>". */
type RequestPattern = Pick<RegExp, 'test'>

/** The network of one copy: what it asked, what is still under way, and trouble for this copy alone. */
export class WatchedFetch {
  /** Each as "<method> <path><query>", oldest first. */
  readonly asked: string[] = []
  /** Requests that match get no connection. */
  unreachable: RequestPattern | null = null
  /** Requests that match are accepted and never answered, also when this has changed since. */
  silent: RequestPattern | null = null

  readonly #real: typeof fetch
  readonly #underWay = new Set<Promise<unknown>>()
  #delay: { readonly pattern: RequestPattern; readonly released: Promise<void> } | null = null

  constructor(real: typeof fetch) {
    this.#real = real
  }

  readonly fetch: typeof fetch = async (input, init) => {
    const { pathname, search } = new URL(input instanceof Request ? input.url : input)
    const request = `${init?.method ?? 'GET'} ${pathname}${search}`
    this.asked.push(request)
    if (this.unreachable?.test(request)) throw new TypeError('fetch failed', { cause: { code: 'ECONNREFUSED' } })
    if (this.silent?.test(request)) return neverAnswered(init?.signal)
    const delay = this.#delay?.pattern.test(request) ? this.#delay : null
    const response = await this.#whole(input, init)
    await delay?.released
    return response
  }

  /** The platform responds to matching requests, but that arrives only once the function returned is called. */
  delayResponses(pattern: RequestPattern): () => void {
    const { promise: released, resolve } = Promise.withResolvers<void>()
    this.#delay = { pattern, released }
    return () => {
      this.#delay = null
      resolve()
    }
  }

  count(pattern: RequestPattern): number {
    return this.asked.filter((request) => pattern.test(request)).length
  }

  /** Ends when no request is on its way. Delayed responses are not waited for. */
  async idle(): Promise<void> {
    await Promise.allSettled(this.#underWay)
    await nextTurn()
  }

  /** With its body, so that nothing of a request is left to arrive unseen. */
  #whole(...request: Parameters<typeof fetch>): Promise<Response> {
    const whole = this.#real(...request).then(async (response) => {
      const body = await response.arrayBuffer()
      const headers = [...response.headers].filter(([name]) => name !== 'content-encoding')
      return new Response(body.byteLength > 0 ? body : null, { status: response.status, headers })
    })
    this.#underWay.add(whole)
    return whole.finally(() => this.#underWay.delete(whole))
  }
}

function neverAnswered(signal: AbortSignal | null | undefined): Promise<never> {
  return new Promise((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)))
}
