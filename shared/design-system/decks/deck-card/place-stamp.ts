// Finds the place for the word that tells what a drag would answer: near the edge that the card moves to, and on
// nothing that the person reads or presses.
import { type Box, overlapArea } from './boxes'

interface Size {
  readonly w: number
  readonly h: number
}

interface StampPlace {
  readonly x: number
  readonly y: number
  /** It covers nothing. */
  readonly free: boolean
}

/**
 * Step in px between the places that are tried. A finer step finds closer places but costs more
 * rows for each search.
 */
const GRID = 8
const FRAME_GAP = 8
/**
 * Kept free around the stamp on all sides, on top of its own size.
 */
const CLEARANCE = 4
/** For the least covered place, which need not be exact. */
const COARSE_GRID = 32

/**
 * A tie goes to the horizontal, and a vector of 0, 0 counts as right.
 */
const sideOf = ({ x, y }: { x: number; y: number }) =>
  Math.abs(x) >= Math.abs(y) ? (x >= 0 ? 'right' : 'left') : y < 0 ? 'up' : 'down'

type Side = ReturnType<typeof sideOf>

const centre = ({ left, top, right, bottom }: Box) => ({ x: (left + right) / 2, y: (top + bottom) / 2 })

/**
 * The wished centre of the stamp, 8 px inside the card's edge. For a 100 by 40 stamp dragged right
 * on a card from 300, 100 to 700, 600 it is x = 700 - 8 - 50 = 642 and y = 100 + 8 + 20 = 128.
 * Only a drag downwards puts it at the bottom.
 */
function targetOf(side: Side, card: Box, { w, h }: Size) {
  const middle = centre(card)
  const x =
    side === 'right' ? card.right - FRAME_GAP - w / 2 : side === 'left' ? card.left + FRAME_GAP + w / 2 : middle.x
  const y = side === 'down' ? card.bottom - FRAME_GAP - h / 2 : card.top + FRAME_GAP + h / 2
  return { x, y }
}

/** The half of the card on the side of the travel. */
function cardHalf(side: Side, card: Box, { w, h }: Size): Box {
  const { x, y } = centre(card)
  // Half a stamp is added beyond the middle, because clearPlace takes it off again: the stamp's
  // centre can then reach the card's middle.
  if (side === 'right') return { ...card, left: x - w / 2 }
  if (side === 'left') return { ...card, right: x + w / 2 }
  return side === 'down' ? { ...card, top: y - h / 2 } : { ...card, bottom: y + h / 2 }
}

/**
 * The strip along the frame's edge is just one stamp and the gap deep, so clearPlace has a single
 * column, or a single row, of centres to try in it.
 */
function frameStrip(side: Side, frame: Box, { w, h }: Size): Box {
  if (side === 'right') return { ...frame, left: frame.right - w - FRAME_GAP }
  if (side === 'left') return { ...frame, right: frame.left + w + FRAME_GAP }
  return side === 'down'
    ? { ...frame, top: frame.bottom - h - FRAME_GAP }
    : { ...frame, bottom: frame.top + h + FRAME_GAP }
}

/** The nearest x of the grid that no obstacle of this row blocks. */
function nearestInRow(
  first: number,
  count: number,
  wished: number,
  blocked: readonly (readonly [number, number])[],
): number | undefined {
  // The ends of a range are free, as the clearance is already part of it.
  const blockAt = (x: number) => blocked.find(([from, to]) => x > from && x < to)
  const start = Math.min(count - 1, Math.max(0, Math.round((wished - first) / GRID)))
  const seek = (towards: 1 | -1) => {
    let at = start
    while (at >= 0 && at < count) {
      const block = blockAt(first + at * GRID)
      if (!block) return first + at * GRID
      // Jumps to the first grid point past the obstacle instead of trying each one: with `first`
      // at 50 and a block up to 75, ceil(25 / 8) = 4 leads to x = 82. The step of at least one
      // keeps the loop from standing still when rounding lands on the same point.
      const next = towards === 1 ? Math.ceil((block[1] - first) / GRID) : Math.floor((block[0] - first) / GRID)
      at = towards === 1 ? Math.max(next, at + 1) : Math.min(next, at - 1)
    }
    return undefined
  }
  const [left, right] = [seek(-1), seek(1)]
  // Compared with undefined, since 0 is a valid x.
  if (left === undefined || right === undefined) return left ?? right
  return wished - left <= right - wished ? left : right
}

function clearPlace(region: Box, frame: Box, { w, h }: Size, target: { x: number; y: number }, avoid: readonly Box[]) {
  const left = Math.max(region.left + w / 2, frame.left + FRAME_GAP + w / 2)
  const top = Math.max(region.top + h / 2, frame.top + FRAME_GAP + h / 2)
  const right = Math.min(region.right - w / 2, frame.right - FRAME_GAP - w / 2)
  const bottom = Math.min(region.bottom - h / 2, frame.bottom - FRAME_GAP - h / 2)
  // Counts both ends: a span of 20 px gives 3 columns, at 0, 8 and 16. A region narrower than the
  // stamp gives a negative span and so no column.
  const count = Math.floor((right - left) / GRID) + 1
  if (count < 1) return undefined
  let best: { x: number; y: number; distance: number } | undefined
  for (let y = top; y <= bottom; y += GRID) {
    // Such a row cannot come closer than the best place so far. Later rows still can, as the
    // search runs from top to bottom and may not have reached the target yet, so this must not end
    // the loop.
    if (best && Math.abs(y - target.y) >= best.distance) continue
    // Obstacles that the stamp would touch in this row, widened by half a stamp and the clearance.
    // The stamp can then be treated as a single point, its centre.
    const blocked = avoid
      .filter((box) => box.bottom > y - h / 2 - CLEARANCE && box.top < y + h / 2 + CLEARANCE)
      .map((box) => [box.left - w / 2 - CLEARANCE, box.right + w / 2 + CLEARANCE] as const)
    const x = nearestInRow(left, count, target.x, blocked)
    if (x === undefined) continue
    const distance = Math.hypot(x - target.x, y - target.y)
    if (!best || distance < best.distance) best = { x, y, distance }
  }
  return best
}

function leastCovered(
  frame: Box,
  card: Box | undefined,
  { w, h }: Size,
  target: { x: number; y: number },
  avoid: readonly Box[],
) {
  let best: { x: number; y: number; score: number; covered: number } | undefined
  for (let y = frame.top + FRAME_GAP + h / 2; y <= frame.bottom - FRAME_GAP - h / 2; y += COARSE_GRID) {
    for (let x = frame.left + FRAME_GAP + w / 2; x <= frame.right - FRAME_GAP - w / 2; x += COARSE_GRID) {
      const stamp = {
        left: x - w / 2 - CLEARANCE,
        right: x + w / 2 + CLEARANCE,
        top: y - h / 2 - CLEARANCE,
        bottom: y + h / 2 + CLEARANCE,
      }
      if (card && overlapArea(stamp, card) > 0) continue
      const covered = avoid.reduce((sum, box) => sum + overlapArea(stamp, box), 0)
      // Covered area outweighs distance by far, so distance decides only between places that cover
      // about the same.
      const score = covered * 1_000_000 + Math.hypot(x - target.x, y - target.y)
      if (!best || score < best.score) best = { x, y, score, covered }
    }
  }
  return best
}

/**
 * Tries the card's half towards the drag, then the frame's edge on that side, then the whole
 * frame, and takes the first region with a clear place, even if a later one has a nearer place.
 * Without any, it looks for the least covered place off the card, and then anywhere. All boxes
 * must share one coordinate system; the answer is the stamp's centre in it.
 */
export function placeStamp(
  vector: { readonly x: number; readonly y: number },
  size: Size,
  card: Box | undefined,
  avoid: readonly Box[],
  frame: Box,
): StampPlace {
  const side = sideOf(vector)
  const box = card ?? frame
  const target = targetOf(side, box, size)
  for (const region of [cardHalf(side, box, size), frameStrip(side, frame, size), frame]) {
    const place = clearPlace(region, frame, size, target, avoid)
    if (place) return { x: place.x, y: place.y, free: true }
  }
  const place =
    (card && leastCovered(frame, card, size, target, avoid)) ?? leastCovered(frame, undefined, size, target, avoid)
  if (place) return { x: place.x, y: place.y, free: place.covered === 0 }
  // Reached when the frame has no room for even one stamp with its gaps. The lower bound wins when
  // the bounds cross, so the stamp keeps its gap at the left and top.
  const within = (value: number, low: number, high: number) => Math.max(low, Math.min(high, value))
  return {
    x: within(target.x, frame.left + FRAME_GAP + size.w / 2, frame.right - FRAME_GAP - size.w / 2),
    y: within(target.y, frame.top + FRAME_GAP + size.h / 2, frame.bottom - FRAME_GAP - size.h / 2),
    free: false,
  }
}
