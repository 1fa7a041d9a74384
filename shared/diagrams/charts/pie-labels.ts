/**
 * Works out the gaps between a pie's slices and where their labels fit, from numbers alone and
 * without drawing. Large slices are labelled inside, smaller or crowded ones beside the pie, and
 * the rest not at all.
 */
export const MANY_SLICES = 24
export const DONUT_RADII = { inner: 30, outer: 46 }

const INSIDE_LABEL_BOX = { width: 24, height: 11 }
const INSIDE_FROM = 0.09
const LABELLED_FROM = 0.03
/** How far an outside label keeps from the slices. */
export const OUTSIDE_PX = 10

/**
 * In degrees: 10 slices get 1 each, 36 get 180 / 36 = 5, so beyond `MANY_SLICES` the gaps take
 * half the circle in all.
 */
export const piePaddingAngle = (count: number): number => (count <= 1 ? 0 : count > MANY_SLICES ? 180 / count : 1)

export const pieLabelRadius = (outer: number, inner: number): number => (inner > 0 ? (inner + outer) / 2 : outer * 0.62)

type PieLabelPlace = 'inside' | 'left' | 'right' | undefined

/** Where each slice's label goes, so that none covers another; nothing for a slice that is too small for one. */
export function pieLabelPlacement(
  values: readonly number[],
  outer = DONUT_RADII.outer,
  inner = DONUT_RADII.inner,
): PieLabelPlace[] {
  const shareOf = (value: number) => (value > 0 ? value / total : 0)
  // Negative values and NaN add nothing.
  const total = values.reduce((sum, value) => sum + Math.max(0, value || 0), 0)
  const radius = pieLabelRadius(outer, inner)
  const insides: { x: number; y: number }[] = []
  const lastHeight: { left?: number; right?: number } = {}
  let before = 0
  return values.map((value) => {
    const share = total > 0 ? shareOf(value) : 0
    const angle = (before + share / 2) * 2 * Math.PI
    // Comes before the return for small slices, as they too push the next ones further round.
    before += share
    if (share < LABELLED_FROM) return undefined

    const spot = { x: Math.cos(angle) * radius, y: -Math.sin(angle) * radius }
    const isTaken = insides.some(
      ({ x, y }) => Math.abs(x - spot.x) < INSIDE_LABEL_BOX.width && Math.abs(y - spot.y) < INSIDE_LABEL_BOX.height,
    )
    // A slice of 9% or more whose spot is taken still tries for a place outside.
    if (share >= INSIDE_FROM && !isTaken) {
      insides.push(spot)
      return 'inside'
    }
    const side = Math.cos(angle) >= 0 ? 'right' : 'left'
    const height = -Math.sin(angle) * (outer + OUTSIDE_PX)
    const last = lastHeight[side]
    // Compared only with the last label kept on that side.
    if (last !== undefined && Math.abs(last - height) < INSIDE_LABEL_BOX.height) return undefined
    lastHeight[side] = height
    return side
  })
}
