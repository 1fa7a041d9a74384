/*
 * Finds one downward shift for a whole arrangement by moving it past whatever it overlaps, again
 * and again until nothing is hit.
 */
import type { Box, Point } from '../graph'

const GAP = 48
const MOST_PASSES = 12

const overlap = (one: Box, other: Box) =>
  one.x < other.x + other.width &&
  other.x < one.x + one.width &&
  one.y < other.y + other.height &&
  other.y < one.y + one.height

/** How far the arranged boxes have to move down to stand clear of all others. */
export function pushBelowOthers(arranged: readonly Box[], others: readonly Box[], offset: Point): number {
  let shift = 0
  for (let pass = 0; pass < MOST_PASSES; pass += 1) {
    let needed = 0
    for (const { x, y, ...size } of arranged) {
      const box = { ...size, x: x + offset.x, y: y + offset.y + shift }
      for (const other of others) {
        // A box at y 0 that hits another at y 50 with height 100 needs 50 + 100 + 48 = 198. The
        // largest need counts, and the next pass checks whether the move has hit something further
        // down.
        if (overlap(box, other)) needed = Math.max(needed, other.y + other.height + GAP - box.y)
      }
    }
    if (needed === 0) break
    shift += needed
  }
  return shift
}
