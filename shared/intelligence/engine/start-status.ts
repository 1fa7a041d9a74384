import type { OrvekTransport } from '@quendal/backend/transport'
import { withSignals } from '@quendal/kit/joined-signals'
import { nap } from '@quendal/kit/nap'
import { isOffline } from '@quendal/kit/net-errors'
import { pageWindow } from '@quendal/kit/page-window'
import { readOperation } from '../operations'

/** Whether the service has a request that left without an answer. "never" is the service's own word alone. */
export type StartStatus = 'held' | 'never' | 'unknown' | 'offline' | 'aborted'

export const STATUS_PROBE_DELAYS_MS: readonly number[] = [1000, 2000, 4000, 8000]
const STATUS_ASK_TIMEOUT_MS = 8000

interface StartQuestion {
  readonly conversationId: string
  readonly isNew: boolean
  readonly text: string
  readonly sentAtMs: number
}

/** Looks for the message in the conversation's database: "arrived", "absent" or anything else. */
export type StartArrived = (question: StartQuestion) => unknown

function networkBack(
  signal: AbortSignal | undefined,
  limitMs: number | undefined,
): Promise<'online' | 'offline' | 'aborted'> {
  const page = pageWindow()
  return new Promise((resolve) => {
    const end = (how: 'online' | 'offline' | 'aborted') => {
      clearTimeout(timer)
      page?.removeEventListener('online', online)
      signal?.removeEventListener('abort', abort)
      resolve(how)
    }
    const online = () => end('online')
    const abort = () => end('aborted')
    const timer = limitMs === undefined ? undefined : setTimeout(end, Math.max(0, limitMs), 'offline')
    page?.addEventListener('online', online)
    signal?.addEventListener('abort', abort)
  })
}

/** Waits for so long, and then until there is a network. */
export async function waitForNetwork(
  ms: number,
  signal: AbortSignal | undefined,
  offlineLimitMs?: number,
): Promise<'online' | 'offline' | 'aborted'> {
  if (signal?.aborted) return 'aborted'
  await nap(ms, signal).catch(() => {})
  if (signal?.aborted) return 'aborted'
  return isOffline() ? networkBack(signal, offlineLimitMs) : 'online'
}

interface StatusCheck {
  readonly transport: OrvekTransport
  readonly requestId: string
  readonly signal?: AbortSignal | undefined
  readonly offlineLimitMs?: number | undefined
  /** Asks the conversation's database, when there is one to ask. */
  readonly arrived?: (() => unknown) | undefined
}

async function askDatabase(arrived: () => unknown): Promise<unknown> {
  const over = new AbortController()
  try {
    const late = nap(STATUS_ASK_TIMEOUT_MS, over.signal).then(
      () => undefined,
      () => undefined,
    )
    return await Promise.race([Promise.resolve().then(arrived), late])
  } catch (failure) {
    console.error('agent-chat send: the database could not be asked about a start that never answered', failure)
    return undefined
  } finally {
    over.abort()
  }
}

async function askService({ transport, requestId, signal }: StatusCheck): Promise<'held' | 'never'> {
  const late = new AbortController()
  const timer = setTimeout(
    () => late.abort(new DOMException('The status ask timed out', 'TimeoutError')),
    STATUS_ASK_TIMEOUT_MS,
  )
  try {
    const operation = await withSignals([signal, late.signal], (either) =>
      readOperation(transport, requestId, { signal: either }),
    )
    return operation ? 'held' : 'never'
  } finally {
    clearTimeout(timer)
  }
}

async function probeService(check: StatusCheck, delays = STATUS_PROBE_DELAYS_MS): Promise<StartStatus> {
  const { signal, offlineLimitMs } = check
  for (const delay of delays) {
    const network = await waitForNetwork(delay, signal, offlineLimitMs)
    if (network !== 'online') return network
    try {
      return await askService(check)
    } catch (failure) {
      if (signal?.aborted) return 'aborted'
      console.error('agent-chat send: the server could not be asked about a start that never answered', failure)
    }
  }
  return 'unknown'
}

/**
 * Asks the database, which is quick, and then the service. That the database has no message yet says nothing: the
 * service may save it later, and the words would be sent twice.
 */
export async function checkStartStatus(check: StatusCheck): Promise<StartStatus> {
  const { arrived, signal, offlineLimitMs } = check
  if (!arrived) return probeService(check)
  const [first = 0] = STATUS_PROBE_DELAYS_MS
  const network = await waitForNetwork(first, signal, offlineLimitMs)
  if (network !== 'online') return network
  const answer = await askDatabase(arrived)
  if (signal?.aborted) return 'aborted'
  return answer === 'arrived' ? 'held' : probeService(check)
}

/** The same without the first wait, for a request that was asked for before. */
export const checkAgain = (check: StatusCheck) => probeService(check, [0, ...STATUS_PROBE_DELAYS_MS.slice(1)])
