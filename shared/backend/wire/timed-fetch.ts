import { withSignals } from '@quendal/kit/joined-signals'
import {
  AbortedError,
  ConnectTimeoutError,
  isNetError,
  isOffline,
  NetworkError,
  OfflineError,
  summarizeError,
  TotalTimeoutError,
} from '@quendal/kit/net-errors'
import { headerValue } from '@quendal/kit/requests-while-quiet'
import { fieldOf } from '@quendal/kit/unknown-value'
import { OrganizationContextError } from '../request-organization'
import type { BackendRequest, BackendResponse, Outgoing } from './request'
import { sleepSafeTimer } from './sleep-safe-timer'

function failureOfFetch(failure: unknown, signal: AbortSignal | undefined): Error {
  if (signal?.aborted || fieldOf(failure, 'name') === 'AbortError') return new AbortedError(signal?.reason ?? failure)
  // A transport that stands in for `fetch` has named its failure already.
  if (isNetError(failure) || failure instanceof OrganizationContextError) return failure
  if (!(failure instanceof TypeError)) return new NetworkError(summarizeError(failure), failure)
  return isOffline() ? new OfflineError() : new NetworkError(failure.message || 'Network request failed', failure)
}

function targetOf(url: string, outgoing: Outgoing) {
  const address = URL.parse(url)
  const requestId = headerValue(null, outgoing, 'x-request-id')
  return { host: address?.host, path: address?.pathname, ...(requestId && { requestId }) }
}

/** One `fetch` with a time limit until the headers arrive. Each failure becomes one of the network errors. */
export async function fetchWithTimeouts(
  { url, signal, totalTimeoutMs, fetchOptions, fetchImpl = fetch }: BackendRequest,
  outgoing: Outgoing,
  connectMs: number,
): Promise<BackendResponse> {
  const controller = new AbortController()
  const timeOutAfter = (ms: number, failure: () => Error) => sleepSafeTimer(ms, () => controller.abort(failure()))
  const timers = [timeOutAfter(connectMs, () => new ConnectTimeoutError(connectMs, undefined, targetOf(url, outgoing)))]
  if (totalTimeoutMs) timers.push(timeOutAfter(totalTimeoutMs, () => new TotalTimeoutError(totalTimeoutMs)))
  try {
    // The caller's signal stays linked after the headers: over a transport it is the only way to end the body.
    const response = await withSignals([signal, controller.signal], (either) =>
      fetchImpl(url, { ...fetchOptions, ...outgoing, signal: either }),
    )
    return { response, controller }
  } catch (failure) {
    throw controller.signal.aborted ? controller.signal.reason : failureOfFetch(failure, signal)
  } finally {
    for (const cancel of timers) cancel()
  }
}
