/**
 * The engine dates presses by the clock of the screen's server, which begins anew after seven weeks. It also dates them too
 * early by all the time that the computer has slept since the application began: mostly before the page, which reads as 0.
 */
const LONGEST_WAIT_MS = 60_000

/** When the person made this press or key. A page that is busy hears of it much later, and can choose to be. */
export function pressedAt({ timeStamp }: Event): number {
  const now = performance.now()
  return timeStamp > 0 && now - timeStamp < LONGEST_WAIT_MS ? Math.min(timeStamp, now) : now
}
