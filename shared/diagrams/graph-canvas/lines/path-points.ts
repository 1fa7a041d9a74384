import type { Box, Point } from '@quendal/diagrams/layouts/graph'

const SAMPLES = 12

/** A line's SVG path as points. It knows straight lines and curves, of absolute coordinates. */
export function pathPoints(path: string): readonly Point[] {
  const tokens = path.match(/[MLQC]|-?(?:\d+\.?\d*|\.\d+)(?:e-?\d+)?/gi) ?? []
  const points: Point[] = []
  let command = ''
  let current: Point | undefined
  let at = 0
  const readPoint = (): Point => {
    const point = { x: Number(tokens[at] ?? Number.NaN), y: Number(tokens[at + 1] ?? Number.NaN) }
    at += 2
    return point
  }
  while (at < tokens.length) {
    const token = tokens[at] ?? ''
    if (/[a-z]/i.test(token) && token.length === 1) {
      command = token.toUpperCase()
      at += 1
    } else if (command === 'M' || command === 'L') {
      current = readPoint()
      points.push(current)
      command = 'L'
    } else if ((command === 'Q' || command === 'C') && current) {
      const curve = [current, readPoint(), readPoint(), ...(command === 'C' ? [readPoint()] : [])]
      for (let sample = 1; sample <= SAMPLES; sample += 1) points.push(pointOnCurve(curve, sample / SAMPLES))
      current = curve.at(-1)
    } else {
      break
    }
  }
  return points.filter(({ x, y }) => Number.isFinite(x) && Number.isFinite(y))
}

const between = (one: Point, other: Point, part: number): Point => ({
  x: one.x + (other.x - one.x) * part,
  y: one.y + (other.y - one.y) * part,
})

/** Halves the curve's corners until one point is left. */
function pointOnCurve(curve: readonly Point[], part: number): Point {
  let points = curve
  while (points.length > 1) points = points.slice(1).map((point, index) => between(points[index] ?? point, point, part))
  return points[0] ?? { x: Number.NaN, y: Number.NaN }
}

/** Whether the line passes through one of the boxes, and would so seem to end there. */
export const passesThrough = (path: string, boxes: readonly Box[]): boolean =>
  boxes.length > 0 &&
  pathPoints(path).some((point) =>
    boxes.some(({ x, y, width, height }) => point.x > x && point.x < x + width && point.y > y && point.y < y + height),
  )

/** The point at that part of the line's length; null without any. */
export function pointAlongLine(points: readonly Point[], fraction: number): Point | null {
  const [first] = points
  const last = points.at(-1)
  if (!first || !last) return null
  const steps = points.slice(1).map((to, index) => {
    const from = points[index] ?? to
    return { from, to, length: Math.hypot(to.x - from.x, to.y - from.y) }
  })
  const length = steps.reduce((sum, step) => sum + step.length, 0)
  if (length === 0) return first
  let left = Math.min(Math.max(fraction, 0), 1) * length
  for (const step of steps) {
    if (step.length > 0 && step.length >= left) return between(step.from, step.to, left / step.length)
    left -= step.length
  }
  return last
}
