// Lines between boxes, for drawings that no canvas makes.
import type { Side } from '../../layouts/diagram-layout'
import type { Box, Point } from '../../layouts/graph'

/** Of each side the point in its middle. */
export function middleOf({ x, y, width, height }: Box, side: Side): Point {
  switch (side) {
    case 'top':
      return { x: x + width / 2, y }
    case 'bottom':
      return { x: x + width / 2, y: y + height }
    case 'left':
      return { x, y: y + height / 2 }
    case 'right':
      return { x: x + width, y: y + height / 2 }
  }
}

export const round = (length: number): number => Math.round(length * 10) / 10
export const at = ({ x, y }: Point): string => `${round(x)} ${round(y)}`

/** A curve that leaves and arrives straight. */
export function curveBetween(from: Point, to: Point, isSideways: boolean): string {
  const middle = isSideways ? (from.x + to.x) / 2 : (from.y + to.y) / 2
  const bend = ({ x, y }: Point) => (isSideways ? { x: middle, y } : { x, y: middle })
  return `M ${at(from)} C ${at(bend(from))}, ${at(bend(to))}, ${at(to)}`
}

/** The sides with which two boxes face each other. */
export function facingSides(source: Box, target: Box): { readonly source: Side; readonly target: Side } {
  if (source.x + source.width <= target.x) return { source: 'right', target: 'left' }
  if (target.x + target.width <= source.x) return { source: 'left', target: 'right' }
  return target.y > source.y ? { source: 'bottom', target: 'top' } : { source: 'top', target: 'bottom' }
}
