import { messageOf } from '@quendal/kit/message-of'
import { fieldOf } from '@quendal/kit/unknown-value'
import type { Clock } from '../port'

/**
 * The longest silence before the response, and then between its pieces. As long as something comes, a slow line may
 * take its time.
 */
export const SILENCE_LIMIT_MS = 30_000

export interface Network {
  readonly fetch: typeof fetch
  readonly clock: Clock
}

/** The response's body in pieces. It throws for a refusal, a silence, and for more than `mostBytes`. */
export async function* piecesOf(
  { fetch, clock }: Network,
  address: URL,
  mostBytes: number,
  cancelled?: AbortSignal,
): AsyncGenerator<Uint8Array> {
  const request = new AbortController()
  const signal = cancelled ? AbortSignal.any([request.signal, cancelled]) : request.signal

  async function heard<Answer>(answer: Promise<Answer>): Promise<Answer> {
    const stopTimer = clock.after(SILENCE_LIMIT_MS, () => request.abort())
    try {
      return await answer
    } catch (error) {
      if (request.signal.aborted) throw new Error(`net::ERR_TIMED_OUT at ${address.host}`)
      throw new Error(`net::ERR_FAILED at ${address.host}: ${messageOf(fieldOf(error, 'cause') ?? error)}`)
    } finally {
      stopTimer()
    }
  }

  try {
    const { ok, status, body } = await heard(fetch(address, { signal, headers: { 'cache-control': 'no-cache' } }))
    if (!ok || !body) throw new Error(`${address} answered ${status}`)
    const reader = body.getReader()
    for (let bytes = 0; ; ) {
      const { done, value } = await heard(reader.read())
      if (done) return
      bytes += value.length
      if (bytes > mostBytes) throw new Error(`${address} is larger than ${mostBytes} bytes`)
      yield value
    }
  } finally {
    request.abort()
  }
}
