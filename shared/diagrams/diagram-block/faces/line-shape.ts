// The way of a line between two boxes.
import { getBezierPath, getSmoothStepPath, getStraightPath, Position } from '@xyflow/react'
import { passesThrough } from '../../graph-canvas/lines/path-points'
import type { Side } from '../../layouts/diagram-layout'
import type { Box } from '../../layouts/graph'
import { boundsOf } from '../../layouts/measures'
import { reportingLine } from '../../layouts/org-chart/reporting-line'
import { backEdgeSides, detourRoute, type RouteEnds, roundedPolylinePath } from '../../layouts/routes'
import { isCouple, REPORTING_LINE } from '../elements/elements'
import { facingSides, middleOf } from '../paper/curve'
import { PERSON_SYMBOL } from './person'

/** As the canvas hands them over. */
export interface LineEnds {
  readonly sourceX: number
  readonly sourceY: number
  readonly sourcePosition: Position
  readonly targetX: number
  readonly targetY: number
  readonly targetPosition: Position
}

/** As SVG writes paths, with the place of its label. */
export interface DrawnLine {
  readonly path: string
  readonly x: number
  readonly y: number
  /** It doesn't run with the flow, and so reaches its box at a place of its own. */
  readonly isAside?: boolean
}

const SIDES: Readonly<Record<Position, Side>> = {
  [Position.Top]: 'top',
  [Position.Bottom]: 'bottom',
  [Position.Left]: 'left',
  [Position.Right]: 'right',
}

const POSITIONS: Readonly<Record<Side, Position>> = {
  top: Position.Top,
  bottom: Position.Bottom,
  left: Position.Left,
  right: Position.Right,
}

export const sideOf = (position: Position): Side => SIDES[position]

const ROUNDED_CORNER = 10

/** The line in that shape. Any other word than these means a curve. */
export function edgePathFor(ends: LineEnds, shape: string | undefined): DrawnLine {
  const [path, x, y] =
    shape === 'straight'
      ? getStraightPath(ends)
      : shape === 'step' || shape === 'smoothstep'
        ? getSmoothStepPath({ ...ends, borderRadius: shape === 'step' ? 0 : ROUNDED_CORNER })
        : getBezierPath(ends)
  return { path, x, y }
}

/** A longer curve is hard to follow among other boxes. */
const LONG = 320
/** How far beside its own area a long line may go. */
const DETOUR_ROOM = 160
/** So that a straight line has an area too. */
const OWN_ROOM = 1

interface LineRequest {
  readonly ends: LineEnds
  readonly shape: string | undefined
  readonly relationship?: unknown
  readonly source: Box | undefined
  readonly target: Box | undefined
  /** The boxes that reach into the area, without `source` and `target`. */
  othersIn(area: Box): readonly Box[]
}

const toRoute = (ends: LineEnds): RouteEnds => ({
  sx: ends.sourceX,
  sy: ends.sourceY,
  tx: ends.targetX,
  ty: ends.targetY,
  sourceSide: sideOf(ends.sourcePosition),
  targetSide: sideOf(ends.targetPosition),
})

const fromRoute = ({ sx, sy, tx, ty, sourceSide, targetSide }: RouteEnds): LineEnds => ({
  sourceX: sx,
  sourceY: sy,
  sourcePosition: POSITIONS[sourceSide],
  targetX: tx,
  targetY: ty,
  targetPosition: POSITIONS[targetSide],
})

const endsAt = (source: Box, target: Box, sides: { readonly source: Side; readonly target: Side }): RouteEnds => {
  const from = middleOf(source, sides.source)
  const to = middleOf(target, sides.target)
  return { sx: from.x, sy: from.y, tx: to.x, ty: to.y, sourceSide: sides.source, targetSide: sides.target }
}

const isSideways = (side: Side) => side === 'left' || side === 'right'

/** Where a line leaves and arrives that doesn't run with the flow: back, or across it to a box beside its own. */
export function asideEnds(flowSide: Side, source: Box, target: Box): RouteEnds | undefined {
  const isBeside = source.x + source.width <= target.x || target.x + target.width <= source.x
  const isBelow = source.y + source.height <= target.y || target.y + target.height <= source.y
  const runsAcross = isSideways(flowSide) ? isBelow && !isBeside : isBeside && !isBelow
  return runsAcross ? endsAt(source, target, facingSides(source, target)) : backEdgeSides(flowSide, source, target)
}

/** Between the symbols of two people, which lie over it and hide its ends. */
function coupleLine(ends: LineEnds, source: Box | undefined, target: Box | undefined): DrawnLine {
  if (!source || !target) return edgePathFor(ends, 'straight')
  const symbolOf = ({ x, y, width }: Box) => ({ x: x + width / 2, y: y + PERSON_SYMBOL / 2 })
  const [from, to] = [symbolOf(source), symbolOf(target)]
  return edgePathFor({ ...ends, sourceX: from.x, sourceY: from.y, targetX: to.x, targetY: to.y }, 'straight')
}

/** The line as it keeps clear of other boxes, and goes its own way where it doesn't run with the flow. */
export function routedLine({ ends, shape, relationship, source, target, othersIn }: LineRequest): DrawnLine {
  if (isCouple(relationship)) return coupleLine(ends, source, target)
  if (shape === REPORTING_LINE && source && target) {
    const corners = reportingLine(sideOf(ends.sourcePosition), source, target)
    const path = corners && roundedPolylinePath(corners)
    if (path && !passesThrough(path, othersIn(boundsOf([source, target]))))
      return { path, x: ends.targetX, y: ends.targetY }
  }
  const aside = source && target && asideEnds(sideOf(ends.sourcePosition), source, target)
  const drawn = aside ? fromRoute(aside) : ends
  const isAside = aside !== undefined
  const isCurve = !shape || ['bezier', 'default', REPORTING_LINE].includes(shape)
  const line = edgePathFor(drawn, shape)
  const isFree = lengthOf(drawn) <= LONG && !passesThrough(line.path, othersIn(areaOf(drawn, OWN_ROOM)))
  if (!isCurve || isFree) return { ...line, isAside }
  const detour = detourRoute(toRoute(drawn), othersIn(areaOf(drawn, DETOUR_ROOM)))
  if (detour) return { path: detour.path, x: detour.labelX, y: detour.labelY, isAside }
  return { ...edgePathFor(drawn, 'smoothstep'), isAside }
}

const lengthOf = ({ sourceX, sourceY, targetX, targetY }: LineEnds) => Math.hypot(targetX - sourceX, targetY - sourceY)

const areaOf = ({ sourceX, sourceY, targetX, targetY }: LineEnds, room: number): Box => ({
  x: Math.min(sourceX, targetX) - room,
  y: Math.min(sourceY, targetY) - room,
  width: Math.abs(targetX - sourceX) + 2 * room,
  height: Math.abs(targetY - sourceY) + 2 * room,
})
