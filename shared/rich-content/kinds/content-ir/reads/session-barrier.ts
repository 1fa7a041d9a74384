import { formatDuration } from '@quendal/kit/format-time'
import { readHostCapability, warnHostMissing } from '@quendal/rich-content/host'

export const SESSION_FALLBACK_MS = 5000

function barrier() {
  const ofHost = readHostCapability('sessionReady')
  if (!ofHost) {
    const delay = formatDuration(SESSION_FALLBACK_MS, { style: 'compact' })
    warnHostMissing(
      'sessionReady',
      `a refused kind-component read retries after ${delay} instead of on sign-in (pass the host's session barrier as sessionReady)`,
    )
  }
  return ofHost
}

export const hasSession = (): boolean => barrier()?.hasSession() ?? false

/** Calls back once somebody has signed in; without the host's word on it, after a while. Answers what cancels that. */
export function whenSessionReady(callback: () => void): () => void {
  const ofHost = barrier()
  if (ofHost) return ofHost.whenSessionReady(callback)
  const timer = setTimeout(callback, SESSION_FALLBACK_MS)
  return () => clearTimeout(timer)
}
