import type { Box, Point, Size } from '@quendal/diagrams/layouts/graph'
import { BoxGrid } from './box-grid'
import { pathPoints, pointAlongLine } from './path-points'

/** Where a label's middle stands, in units of the canvas. */
export interface LabelPlacement extends Point {
  /** It shows as a dot. */
  readonly folded: boolean
  /** Not even the dot has room: it shows only once it is opened. */
  readonly hidden: boolean
}

export interface LabelCandidate extends Size {
  readonly id: string
  /** The line's SVG path. */
  readonly path: string
  /** The side of the square that its dot needs. */
  readonly dot: number
}

/** Parts of a line's length, the best place first. */
const PLACES = [0.5, 0.42, 0.58, 0.34, 0.66, 0.26, 0.74, 0.18, 0.82]

interface Spot {
  readonly point: Point
  readonly box: Box
  readonly overlap: number
}

const around = ({ x, y }: Point, { width, height }: Size): Box => ({
  x: x - width / 2,
  y: y - height / 2,
  width,
  height,
})

/** The first of these places where nothing is in the way, or else the one that is covered least. */
function bestSpot(points: readonly Point[], size: Size, taken: BoxGrid): Spot | undefined {
  let best: Spot | undefined
  for (const place of PLACES) {
    const point = pointAlongLine(points, place)
    if (!point) break
    const box = around(point, size)
    const spot = { point, box, overlap: taken.overlapOf(box) }
    if (spot.overlap === 0) return spot
    if (!best || spot.overlap < best.overlap) best = spot
  }
  return best
}

/** Finds room for labels on their lines, beside boxes and each other. Those that come first have the first choice. */
export function placeEdgeLabels(
  labels: readonly LabelCandidate[],
  obstacles: readonly Box[],
  { foldAll = false }: { readonly foldAll?: boolean } = {},
): ReadonlyMap<string, LabelPlacement> {
  const taken = new BoxGrid(obstacles)
  const placed = new Map<string, LabelPlacement>()
  for (const { id, path, dot, ...size } of labels) {
    const points = pathPoints(path)
    const whole = bestSpot(points, size, taken)
    if (!whole) continue
    if (whole.overlap === 0 && !foldAll) {
      taken.add(whole.box)
      placed.set(id, { ...whole.point, folded: false, hidden: false })
      continue
    }
    const small = bestSpot(points, { width: dot, height: dot }, taken) ?? whole
    const hidden = small.overlap > 0
    if (!hidden) taken.add(small.box)
    placed.set(id, { ...small.point, folded: true, hidden })
  }
  return placed
}
