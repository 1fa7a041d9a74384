import type { Unlisten } from '@quendal/window-layer/port'
import type { LiveRuns, UpdaterHost } from './host'
import type { UpdateStatus } from './status'
import { logged } from './words'

/** A run that ends is often followed by the next at once. */
const RUNS_SETTLE_MS = 300

/** Null when they could not be counted. */
export async function countRuns(host: UpdaterHost, runs: LiveRuns): Promise<number | null> {
  try {
    return await runs.liveCount()
  } catch (error) {
    host.log('warn', 'update.runs_count_failed', logged(error))
    return null
  }
}

/**
 * Keeps `waitingFor` up to date, and calls `finished` when the last run has ended. Returns what ends the wait early.
 */
export function waitForRuns(host: UpdaterHost, runs: LiveRuns, status: UpdateStatus, finished: () => void): Unlisten {
  let dropped = false
  let counting = false
  let changed = false
  const waiting = () => (dropped || status.ready?.waitingFor === undefined ? null : status.ready)

  async function recount(): Promise<void> {
    await new Promise<void>((resolve) => host.clock.after(RUNS_SETTLE_MS, resolve))
    if (!waiting()) return
    const count = await countRuns(host, runs)
    const ready = waiting()
    if (!ready || count === null || count === ready.waitingFor) return
    if (count > 0) return status.show({ kind: 'ready', version: ready.version, waitingFor: count })
    host.log('info', 'update.runs_finished', { version: ready.version })
    finished()
  }

  const unlisten = runs.onChange(async () => {
    changed = true
    if (counting) return
    counting = true
    while (changed && !dropped) {
      changed = false
      await recount()
    }
    counting = false
  })
  return () => {
    dropped = true
    unlisten()
  }
}
