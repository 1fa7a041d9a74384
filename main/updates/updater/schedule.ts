import type { CancelTimer } from '@quendal/window-layer/port'
import type { UpdaterHost } from './host'

const USUAL_FIRST_CHECK_MS = 15_000

/** Runs `check` soon after the start, and at the settings' interval, which is read afresh for each timer. */
export function scheduleChecks(host: UpdaterHost, check: () => void): CancelTimer {
  const cancelFirst = host.clock.after(host.firstCheckMs ?? USUAL_FIRST_CHECK_MS, check)
  let cancelNext = scheduleNext()

  function scheduleNext(): CancelTimer | null {
    const { checkEveryMs } = host.settings()
    if (checkEveryMs === undefined) {
      const behaviour = 'no background check is scheduled this run; Check for Updates… still checks'
      host.log('warn', 'update.check_interval_unset', { behaviour })
      return null
    }
    return host.clock.after(checkEveryMs, () => {
      check()
      cancelNext = scheduleNext()
    })
  }

  return () => {
    cancelFirst()
    cancelNext?.()
  }
}
