/**
 * How long ago that was. Where the clock was set back since, it counts as long ago too: what is good for a minute would
 * otherwise stay good until the clock has caught up, which can take an hour or a day.
 */
export const ageOf = (at: number, now = Date.now()): number => Math.abs(now - at)

const LONGEST_WAIT_MS = 600_000

/**
 * Whether the computer has slept since a press: that is longer than all waits for the network together. Whoever opens the lid on
 * Monday no longer means "Order lunch for today", and would pay for it.
 */
export const isOutdatedPress = (pressedAt: number, now?: number): boolean => ageOf(pressedAt, now) > LONGEST_WAIT_MS
