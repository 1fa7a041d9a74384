/** How long ago that was. After the clock was set back it may lie ahead, and then counts as so long ago. */
export const ageOf = (at: number, now = Date.now()): number => Math.abs(now - at)

const LONGEST_WAIT_MS = 600_000

/** Whether a press is older than all waits for the network together, as after the computer has slept: it is no longer meant. */
export const isOutdatedPress = (pressedAt: number, now?: number): boolean => ageOf(pressedAt, now) > LONGEST_WAIT_MS
