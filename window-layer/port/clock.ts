/** Ends a timer; nothing once it has run. */
export type CancelTimer = () => void

/** The desktop process's time. Tests bring one that they move. */
export interface Clock {
  /** Milliseconds since 1970. */
  now(): number
  after(ms: number, run: () => void): CancelTimer
  every(ms: number, run: () => void): CancelTimer
}

export const systemClock: Clock = {
  now: () => Date.now(),
  after(ms, run) {
    const timer = setTimeout(run, ms)
    return () => clearTimeout(timer)
  },
  every(ms, run) {
    const timer = setInterval(run, ms)
    return () => clearInterval(timer)
  },
}
