/**
 * How long ago that was. Where the clock was set back since, it counts as long ago too: what is good for a minute would
 * otherwise stay good until the clock has caught up, which can take an hour or a day.
 */
export const ageOf = (at: number, now = Date.now()): number => Math.abs(now - at)
