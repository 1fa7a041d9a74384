import type { Box, Point, Size } from '@quendal/diagrams/layouts/graph'
import type { ReactFlowInstance, Viewport } from '@xyflow/react'
import { openCanvasArea, screenBox } from './chrome-reading'

const MOST_RINGS = 40
const RING_STEP = 24
/** Kept free between boxes, and at the edges of what is seen. */
const GAP = 12
const REVEAL_MARGIN = 16
const LEAST_ZOOM = 0.05

interface PlaceOptions {
  readonly centreOnly?: boolean
  /** What is seen, in units of the canvas. */
  readonly bounds?: Box
}

/** The free place for a new box that is nearest to the point, within what is seen if possible. */
export function placeNearPoint(
  size: Size,
  centre: Point,
  boxes: readonly Box[],
  { centreOnly = false, bounds }: PlaceOptions = {},
): Point {
  const start = { x: Math.round(centre.x - size.width / 2), y: Math.round(centre.y - size.height / 2) }
  if (centreOnly) return start
  const isInside = ({ x, y }: Point) =>
    !bounds ||
    (x >= bounds.x + GAP &&
      y >= bounds.y + GAP &&
      x + size.width <= bounds.x + bounds.width - GAP &&
      y + size.height <= bounds.y + bounds.height - GAP)
  const isFree = ({ x, y }: Point) =>
    !boxes.some(
      (box) =>
        x < box.x + box.width + GAP &&
        x + size.width > box.x - GAP &&
        y < box.y + box.height + GAP &&
        y + size.height > box.y - GAP,
    )
  if (isFree(start) && isInside(start)) return start

  const distance = ({ x, y }: Point) => (x - start.x) ** 2 + (y - start.y) ** 2
  const nearer = (best: Point | undefined, spot: Point) => (!best || distance(spot) < distance(best) ? spot : best)
  let outside: Point | undefined
  for (let ring = 1; ring <= MOST_RINGS; ring += 1) {
    let inside: Point | undefined
    for (const spot of ringAround(start, ring)) {
      if (!isFree(spot)) continue
      if (isInside(spot)) inside = nearer(inside, spot)
      else outside = nearer(outside, spot)
    }
    if (inside) return inside
  }
  return outside ?? start
}

function* ringAround(start: Point, ring: number): Generator<Point> {
  for (let column = -ring; column <= ring; column += 1) {
    // Only the first and the last column are full.
    const step = Math.abs(column) === ring ? 1 : 2 * ring
    for (let row = -ring; row <= ring; row += step) {
      yield { x: start.x + column * RING_STEP, y: start.y + row * RING_STEP }
    }
  }
}

/** The view that shows the box, moved as little as possible; nothing where it is seen already. */
export function viewportToShow(
  box: Box,
  viewport: Viewport,
  area: Box,
  margin: number = REVEAL_MARGIN,
): Viewport | undefined {
  const fit = Math.min((area.width - 2 * margin) / box.width, (area.height - 2 * margin) / box.height)
  if (fit < viewport.zoom) {
    const zoom = Math.max(fit, LEAST_ZOOM)
    return {
      zoom,
      x: area.x + area.width / 2 - (box.x + box.width / 2) * zoom,
      y: area.y + area.height / 2 - (box.y + box.height / 2) * zoom,
    }
  }
  const { zoom } = viewport
  const shift = (start: number, length: number, from: number, room: number) => {
    if (start < from + margin) return from + margin - start
    return Math.min(0, from + room - margin - (start + length))
  }
  const x = shift(box.x * zoom + viewport.x, box.width * zoom, area.x, area.width)
  const y = shift(box.y * zoom + viewport.y, box.height * zoom, area.y, area.height)
  return x === 0 && y === 0 ? undefined : { zoom, x: viewport.x + x, y: viewport.y + y }
}

/** Where a new box stands so that the person sees it, and the view that shows it, if it must move. */
export function placeInView(
  flow: Pick<ReactFlowInstance, 'getViewport' | 'screenToFlowPosition'>,
  canvas: Element,
  size: Size,
  boxes: readonly Box[],
  /** Kept free above the box, for a frame's title. */
  { titleRoom = 0 }: { readonly titleRoom?: number } = {},
): { readonly position: Point; readonly viewport: Viewport | undefined } {
  const whole = { width: size.width, height: size.height + titleRoom }
  const area = openCanvasArea(canvas)
  const corner = flow.screenToFlowPosition({ x: area.x, y: area.y })
  const end = flow.screenToFlowPosition({ x: area.x + area.width, y: area.y + area.height })
  const bounds = { ...corner, width: end.x - corner.x, height: end.y - corner.y }
  const centre = { x: bounds.x + bounds.width / 2, y: bounds.y + bounds.height / 2 }
  const { x, y } = placeNearPoint(whole, centre, boxes, { bounds })
  const { x: left, y: top } = screenBox(canvas)
  const seen = { ...area, x: area.x - left, y: area.y - top }
  return { position: { x, y: y + titleRoom }, viewport: viewportToShow({ x, y, ...whole }, flow.getViewport(), seen) }
}
