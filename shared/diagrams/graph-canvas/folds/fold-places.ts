import type { Box, Point } from '@quendal/diagrams/layouts/graph'
import type { FoldSide } from './fold-button'

export interface FoldPlace extends Point {
  readonly id: string
  readonly side: FoldSide
  /** The box's edge on that side, from its start to its end. */
  readonly from: number
  readonly to: number
}

const centreOf = ({ x, y, width, height }: Box): Point => ({ x: x + width / 2, y: y + height / 2 })

/** The side on which the boxes below lie further away. */
export function foldSide(box: Box, children: readonly Box[]): FoldSide {
  if (children.length === 0) return 'bottom'
  const centre = centreOf(box)
  const away = children.map((child) => {
    const { x, y } = centreOf(child)
    return { x: x - centre.x - (box.width + child.width) / 2, y: y - centre.y - (box.height + child.height) / 2 }
  })
  const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0)
  return sum(away.map(({ x }) => x)) > sum(away.map(({ y }) => y)) ? 'right' : 'bottom'
}

export const foldPlace = (id: string, box: Box, side: FoldSide): FoldPlace =>
  side === 'right'
    ? { id, side, x: box.x + box.width, y: box.y + box.height / 2, from: box.y, to: box.y + box.height }
    : { id, side, x: box.x + box.width / 2, y: box.y + box.height, from: box.x, to: box.x + box.width }

/** About as large as a button. */
const BUTTON = 26

/** Moves the button along its side until no label lies under it; it stays where there is no such place. */
export function clearOfLabels(place: FoldPlace, labels: readonly Box[]): Point {
  const isRight = place.side === 'right'
  const start = isRight ? place.y : place.x
  const covers = (along: number) => {
    const button = isRight
      ? { x: place.x, y: along - BUTTON / 2, width: BUTTON, height: BUTTON }
      : { x: along - BUTTON / 2, y: place.y, width: BUTTON, height: BUTTON }
    return labels.some(
      (label) =>
        label.x < button.x + button.width &&
        label.x + label.width > button.x &&
        label.y < button.y + button.height &&
        label.y + label.height > button.y,
    )
  }
  const steps = [0, 1, -1, 2, -2, 3, -3].map((step) => start + (step * BUTTON) / 2)
  const free = steps.find((along) => along >= place.from && along <= place.to && !covers(along)) ?? start
  return isRight ? { x: place.x, y: free } : { x: free, y: place.y }
}
