/** How far a dock's swell reaches to either side of the pointer, in px. */
const REACH = 150

/** The size of something in a dock, so far from the pointer. It is largest right under it. */
export function swollenSize(base: number, growth: number, distance: number): number {
  const nearness = Math.max(0, 1 - Math.abs(distance) / REACH)
  return base + (base * growth - base) * nearness
}
