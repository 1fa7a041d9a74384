import { onPageBack } from './page-signs'

const ON_TIME_MS = 50
const GRACE_MS = 2000
const GRACES = 5
const PAGE_BACK_MS = 8000

export interface Silence {
  /** How late the last timer fired. */
  readonly lateMs: number
  readonly graces: number
}

export const isLate = ({ lateMs }: Pick<Silence, 'lateMs'>) => lateMs > ON_TIME_MS

interface SilenceWatch {
  /** Begins the wait for the next line. */
  restart(): void
  stop(): void
}

/**
 * Tells when nothing has come for so long. A timer that fires late belongs to a computer that slept or to a page in the
 * background, whose lines may just be on their way; they are given a little more time.
 */
export function watchSilence(silenceMs: number, onSilent: (silence: Silence) => void): SilenceWatch {
  let timer: ReturnType<typeof setTimeout> | undefined
  let deadline = 0
  let graces = 0

  function arm(ms: number) {
    clearTimeout(timer)
    deadline = performance.now() + ms
    timer = setTimeout(fire, ms)
  }

  function fire() {
    const lateMs = Math.round(performance.now() - deadline)
    if (!isLate({ lateMs }) || graces >= GRACES) return onSilent({ lateMs, graces })
    graces += 1
    arm(GRACE_MS)
  }

  const leave = onPageBack(() => {
    if (deadline - performance.now() > PAGE_BACK_MS) arm(PAGE_BACK_MS)
  })
  return {
    restart() {
      graces = 0
      arm(silenceMs)
    },
    stop() {
      clearTimeout(timer)
      leave()
    },
  }
}
