import { READABLE_ZOOM as LEAST_READABLE_ZOOM } from '@quendal/rich-content/canvas/fit'
import { branchDepths, levelCountOf } from '../../graph-canvas/folds/depths'
import type { Link, Size, SizedNode } from '../../layouts/graph'
import { fitZoom, placedBounds } from '../../layouts/measures'
import { placePeople } from '../../layouts/org-chart/place-people'

/** The boss alone would say nothing. */
const LEAST_LEVELS = 2

export function isReadable(people: readonly SizedNode[], edges: readonly Link[], frame: Size): boolean {
  const { width, height } = placedBounds(placePeople(people, edges, frame), people)
  return fitZoom(width, height, frame) >= LEAST_READABLE_ZOOM
}

interface Levels {
  /** So many upper levels can be read at once. */
  readonly count: number
  readonly depths: ReadonlyMap<string, number>
}

export function readableLevels(people: readonly SizedNode[], edges: readonly Link[], frame: Size): Levels {
  const depths = branchDepths(people, edges)
  const upper = (levels: number) => people.filter(({ id }) => (depths.get(id) ?? 0) < levels)
  const all = levelCountOf(depths)
  // From the top, since a chart of thousands takes long to place, and its upper levels don't.
  let count = LEAST_LEVELS
  while (count < all && isReadable(upper(count + 1), edges, frame)) count += 1
  return { count, depths }
}
