import { isNetError } from '@quendal/kit/net-errors'
import { type BackendAnswer, discardBody, retryAfterMs, retryWithBackoff } from './wire'

const DRAIN_WAIT_MS = 180_000
const DRAIN_PAUSE = { usualMs: 3000, leastMs: 1000, mostMs: 15_000 }
const OFFLINE_PAUSE_STEP_MS = 1000
const OFFLINE_PAUSE_MOST_MS = 5000

/** How the platform answers while it swaps a deployment. */
export function isDeploymentDrain(response: Response): boolean {
  return response.status === 503 && response.headers.get('X-Orvek-Drain') === 'deployment'
}

class StillDraining extends Error {
  readonly response: Response

  constructor(response: Response) {
    super('The deployment is draining')
    this.response = response
  }
}

/** Sends until the answer is no drain answer. When the time is up, the last drain answer stands. */
export async function waitThroughDrain(
  send: () => Promise<BackendAnswer>,
  { maxWaitMs = DRAIN_WAIT_MS, signal }: { readonly maxWaitMs?: number; readonly signal?: AbortSignal },
): Promise<BackendAnswer> {
  let lastDrain: BackendAnswer | undefined
  let offlineFailures = 0
  const isWaitedOut = (failure: unknown) =>
    failure instanceof StillDraining || (lastDrain !== undefined && isNetError(failure) && failure.code === 'offline')

  async function attempt() {
    const answer = await send()
    if (!isDeploymentDrain(answer.response)) return answer
    lastDrain = answer
    throw new StillDraining(answer.response)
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
        return Math.min(offlineFailures * OFFLINE_PAUSE_STEP_MS, OFFLINE_PAUSE_MOST_MS)
      },
      onRetry(_attempt, failure) {
        if (failure instanceof StillDraining) discardBody(failure.response)
      },
    })
  } catch (failure) {
    if (lastDrain && isWaitedOut(failure)) return lastDrain
    throw failure
  }
}
