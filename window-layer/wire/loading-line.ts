/** Most pages have come by then, and a line that shows for a blink tells nobody anything. */
const SHOWS_AFTER_MS = 300
const SHOWS_AT_LEAST_MS = 300

/** It slows down on its way, as nobody knows how long that is. */
const HALF_OF_REST_MS = 3000
const LONGEST = 0.9
/** Each makes the whole window be drawn anew. */
const STEPS = 40

/**
 * How much of a line says at that time that a page is on its way: none of it at first, nor once that has ended. `endedAt` is
 * infinite until then.
 */
export function loadingLineAt(now: number, beganAt: number, endedAt: number): number {
  const shownAt = beganAt + SHOWS_AFTER_MS
  if (now < shownAt || endedAt < shownAt || now >= Math.max(endedAt, shownAt + SHOWS_AT_LEAST_MS)) return 0
  return Math.ceil(LONGEST * (1 - 2 ** ((beganAt - now) / HALF_OF_REST_MS)) * STEPS) / STEPS
}
