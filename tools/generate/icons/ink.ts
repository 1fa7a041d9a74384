import { svgPathBbox } from 'svg-path-bbox'
import type { Shape } from './sources'

const GRID = 24
/** Caps and joins are round, so the ink reaches this far beyond the line on every side. */
const HALF_STROKE = 1

/** The x of points among which the shape's leftmost and rightmost are. */
function extremesOf([tag, attributes]: Shape): number[] {
  const number = (name: string) => Number(attributes[name] ?? 0)
  switch (tag) {
    case 'path': {
      const [left, , right] = svgPathBbox(attributes.d ?? '')
      return [left, right]
    }
    case 'circle':
    case 'ellipse': {
      const radius = number(tag === 'circle' ? 'r' : 'rx')
      return [number('cx') - radius, number('cx') + radius]
    }
    case 'rect':
      return [number('x'), number('x') + number('width')]
    case 'line':
      return [number('x1'), number('x2')]
    case 'polyline':
    case 'polygon':
      return (attributes.points ?? '')
        .trim()
        .split(/[\s,]+/)
        .filter((_, index) => index % 2 === 0)
        .map(Number)
    default:
      throw new Error(`The ink of <${tag}> cannot be measured.`)
  }
}

/** The empty grid to the left and to the right of a glyph's ink, to a quarter unit. */
export function airOf(shapes: readonly Shape[]): [left: number, right: number] {
  if (shapes.some(([, { transform }]) => transform)) throw new Error('The ink of a moved shape cannot be measured.')
  const extremes = shapes.flatMap(extremesOf)
  const quarters = (units: number) => Math.max(0, Math.round(units * 4) / 4)
  return [quarters(Math.min(...extremes) - HALF_STROKE), quarters(GRID - Math.max(...extremes) - HALF_STROKE)]
}
