/*
 * Repeats a request while its deployment is being replaced. `attempt` turns a drain response into
 * a thrown `StillDraining`, because the retry helper repeats on failures, and the end of
 * `waitThroughDrain` turns it back into a response.
 */
import { isNetError } from '@quendal/kit/net-errors'
import { type BackendResponse, discardBody, retryAfterMs, retryWithBackoff } from './wire'

/**
 * Three minutes, used when the caller sets no `maxWaitMs`.
 */
const DRAIN_WAIT_MS = 180_000
const DRAIN_PAUSE = { usualMs: 3000, leastMs: 1000, mostMs: 15_000 }
const OFFLINE_PAUSE_STEP_MS = 1000
const OFFLINE_PAUSE_MOST_MS = 5000

/** Whether the platform refused a request because it is just replacing a deployment. */
export function isDeploymentDrain(response: Response): boolean {
  // A 503 without this header is an ordinary response and is not waited out.
  return response.status === 503 && response.headers.get('X-Orvek-Drain') === 'deployment'
}

class StillDraining extends Error {
  readonly response: Response

  constructor(response: Response) {
    super('The deployment is draining')
    this.response = response
  }
}

/** Repeats the request while a deployment is being replaced. When the time is up, it returns the last refusal. */
export async function waitThroughDrain(
  send: () => Promise<BackendResponse>,
  { maxWaitMs = DRAIN_WAIT_MS, signal }: { readonly maxWaitMs?: number; readonly signal?: AbortSignal },
): Promise<BackendResponse> {
  let lastDrain: BackendResponse | undefined
  let offlineFailures = 0
  // Being offline is waited out only after a drain was seen; before that, the failure goes
  // straight to the caller.
  const isWaitedOut = (failure: unknown) =>
    failure instanceof StillDraining || (lastDrain !== undefined && isNetError(failure) && failure.code === 'offline')

  async function attempt() {
    const received = await send()
    if (!isDeploymentDrain(received.response)) return received
    lastDrain = received
    throw new StillDraining(received.response)
  }

  try {
    return await retryWithBackoff(attempt, {
      attempts: Number.POSITIVE_INFINITY,
      deadlineMs: maxWaitMs,
      signal,
      retryOn: isWaitedOut,
      retryDelayMs(_attempt, failure) {
        if (failure instanceof StillDraining) return retryAfterMs(failure.response, DRAIN_PAUSE)
        offlineFailures += 1
        // Offline pauses grow from 1000 ms by 1000 ms and stay at 5000 ms from the fifth on. A
        // drain response in between does not reset the count.
        return Math.min(offlineFailures * OFFLINE_PAUSE_STEP_MS, OFFLINE_PAUSE_MOST_MS)
      },
      onRetry(_attempt, failure) {
        if (failure instanceof StillDraining) discardBody(failure.response)
      },
    })
  } catch (failure) {
    // Other failures are thrown even after a drain was seen, so they are not hidden behind the old
    // refusal.
    if (lastDrain && isWaitedOut(failure)) return lastDrain
    throw failure
  }
}
