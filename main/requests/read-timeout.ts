import { withinTime } from '@quendal/kit/within-time'
import type { Clock } from '@quendal/window-layer/port'

/** A timer that is set for longer than this fires at once. */
export const LONGEST_TIMER_MS = 2 ** 31 - 1

export function readTimeoutMs(env: NodeJS.ProcessEnv): number {
  const asked = Number(env.COMPANY_APP_READ_TIMEOUT_MS)
  return asked > 0 ? Math.min(asked, LONGEST_TIMER_MS) : 15_000
}

/** How long any request of the desktop process may take, from its start to the end of its body. */
export const READ_TIMEOUT_MS = readTimeoutMs(process.env)

/** `withinTime` for a request of the desktop process. */
export function withinReadTimeout<T>(
  clock: Pick<Clock, 'after'>,
  address: string,
  work: (signal: AbortSignal) => Promise<T>,
): Promise<T> {
  return withinTime(clock, READ_TIMEOUT_MS, address, work)
}
