/** The engine dates presses by the clock of the screen's server, which begins anew after seven weeks. */
const LONGEST_WAIT_MS = 60_000

/** When the person made this press or key. A page that is busy hears of it much later, and can choose to be. */
export function pressedAt({ timeStamp }: Event): number {
  const now = performance.now()
  return now - timeStamp < LONGEST_WAIT_MS ? Math.min(timeStamp, now) : now
}
