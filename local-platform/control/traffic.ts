import type { HostLabel } from '../hosts'
import type { Fault, FaultAnswer, RequestMatch, SeenRequest } from './contract'
import { madeUpResponse } from './fault-answers'
import { matches } from './match'
import { withStreamFault } from './stream-faults'

/** A platform may run for days beside `./start`. */
const MAX_SEEN = 20_000

export async function seenRequest(request: Request, host: HostLabel): Promise<SeenRequest> {
  const { pathname, search } = new URL(request.url)
  const headers = Object.fromEntries(request.headers)
  return {
    host,
    method: request.method,
    path: pathname,
    query: search,
    headers,
    body: await request.clone().text(),
    status: null,
  }
}

/** Every request passes here: it is noted, and it meets the fault that waits for it. */
export class Traffic {
  #seen: SeenRequest[] = []
  #faults: { readonly fault: Fault; skip: number; left: number }[] = []
  #hanging = Promise.withResolvers<'go-on' | 'cut'>()

  addFault(fault: Fault): void {
    const { skip = 0, times = 1 } = fault
    this.#faults.push({ fault, skip, left: times === 'always' ? Number.POSITIVE_INFINITY : times })
  }

  clearFaults(): void {
    this.#faults = []
  }

  release(outcome: 'go-on' | 'cut'): void {
    this.#hanging.resolve(outcome)
    this.#hanging = Promise.withResolvers()
  }

  requests(match: RequestMatch): SeenRequest[] {
    return this.#seen.filter((request) => matches(match, request))
  }

  clearRequests(): void {
    this.#seen = []
  }

  /** The answer to send, or that the connection is to be cut. */
  async pass(request: SeenRequest, work: () => Promise<Response>): Promise<Response | 'cut'> {
    if (this.#seen.push(request) > MAX_SEEN) this.#seen.shift()
    const answer = await this.#answer(request, work)
    if (answer !== 'cut') request.status = answer.status
    return answer
  }

  async #answer(request: SeenRequest, work: () => Promise<Response>): Promise<Response | 'cut'> {
    const fault = this.#takeFault(request)
    if (!fault) return work()
    switch (fault.kind) {
      case 'hang': {
        const released = this.#hanging.promise
        const done = fault.when === 'after' ? await work() : undefined
        return (await released) === 'cut' ? 'cut' : (done ?? work())
      }
      case 'cut':
        if (fault.when === 'after') await work()
        return 'cut'
      case 'unknown-total': {
        const response = await work()
        response.headers.set('content-range', (response.headers.get('content-range') ?? '*/*').replace(/\/.*/, '/*'))
        return response
      }
      case 'stream':
        return withStreamFault(await work(), fault, this.#hanging.promise)
      default:
        return madeUpResponse(fault, request)
    }
  }

  #takeFault(request: SeenRequest): FaultAnswer | undefined {
    for (const waiting of this.#faults) {
      if (waiting.left <= 0 || !matches(waiting.fault, request) || waiting.skip-- > 0) continue
      waiting.left--
      return waiting.fault.answer
    }
    return undefined
  }
}
