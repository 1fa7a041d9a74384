import type { Point } from '../layouts/graph'
import type { MeasuredText } from './texts'

interface DrawnLine {
  readonly id: string
  /** Along its way, on the screen. */
  readonly points: readonly Point[]
}

/** What leads from one box to another has a head in most drawings, or says that it is a line. */
const LINES = 'path[marker-end], path[marker-start], line[marker-end], .react-flow__edge-path, .ovd-line'
/** More would take longer than anybody waits for a check. */
const MOST_LINES = 300
const PIECES = 24

export function drawnLines(surface: Element): readonly DrawnLine[] {
  const paths = [...surface.querySelectorAll<SVGGeometryElement>(LINES)].slice(0, MOST_LINES)
  return paths.flatMap((path, index) => {
    const matrix = path.getScreenCTM()
    const length = matrix ? path.getTotalLength() : 0
    if (!matrix || length === 0) return []
    const points = Array.from({ length: PIECES + 1 }, (_, at) => {
      const { x, y } = path.getPointAtLength((length * at) / PIECES).matrixTransform(matrix)
      return { x, y }
    })
    return [{ id: path.closest('[data-id]')?.getAttribute('data-id') ?? (path.id || `line ${index + 1}`), points }]
  })
}

const turn = (a: Point, b: Point, c: Point) => Math.sign((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x))

const crosses = (a: Point, b: Point, c: Point, d: Point) =>
  turn(a, b, c) !== turn(a, b, d) && turn(c, d, a) !== turn(c, d, b)

const NEAR = 6
const isNear = (one: Point | undefined, other: Point | undefined) =>
  one !== undefined && other !== undefined && Math.hypot(one.x - other.x, one.y - other.y) < NEAR

const sharesEnd = ({ points: one }: DrawnLine, { points: other }: DrawnLine) =>
  [one[0], one.at(-1)].some((end) => isNear(end, other[0]) || isNear(end, other.at(-1)))

function doCross({ points: one }: DrawnLine, { points: other }: DrawnLine): boolean {
  return one.some((from, index) => {
    const to = one[index + 1]
    return (
      to !== undefined &&
      other.some((start, at) => {
        const end = other[at + 1]
        return end !== undefined && crosses(from, to, start, end)
      })
    )
  })
}

/** Lines of one box meet at it, which is no crossing. */
export function crossingsOf(lines: readonly DrawnLine[]): (readonly [string, string])[] {
  return lines.flatMap((line, index) =>
    lines
      .slice(index + 1)
      .filter((other) => !sharesEnd(line, other) && doCross(line, other))
      .map((other) => [line.id, other.id] as const),
  )
}

const INSIDE = 3
/** A line's own label stands on it, on a plate of its own. */
const OWN_LABELS = '.edgeLabel, .edgeLabels, .ovd-line-label, [data-graph-edge-label], .messageText'

export function linesThrough({ element, box }: MeasuredText, lines: readonly DrawnLine[]): boolean {
  if (element.closest(OWN_LABELS)) return false
  return lines.some(({ points }) =>
    points.some(
      ({ x, y }) => x > box.left + INSIDE && x < box.right - INSIDE && y > box.top + INSIDE && y < box.bottom - INSIDE,
    ),
  )
}
