import type { Link } from '../graph'
import { childLists, linksWithin, pairOf } from '../links'

const LEAST_BOXES = 20
const DEEPEST_LEVEL = 8
/** At least one box in so many has none below it. */
const BOXES_PER_LEAF = 3

export interface Forest {
  readonly roots: readonly string[]
  readonly children: ReadonlyMap<string, readonly string[]>
}

/** The parent of each box that has one; nothing when a box has two different ones. */
function soleParents(links: readonly Link[]): ReadonlyMap<string, string> | undefined {
  const parents = new Map<string, string>()
  for (const { source, target } of links) {
    if ((parents.get(target) ?? source) !== source) return undefined
    parents.set(target, source)
  }
  return parents
}

/** Whether a graph is a large, flat tree, which reads best as an indented outline. */
export function isOutlineForest(ids: readonly string[], edges: readonly Link[]): boolean {
  if (ids.length < LEAST_BOXES) return false
  const parents = soleParents(linksWithin(ids, edges))
  if (!parents) return false
  const leaves = ids.length - new Set(parents.values()).size
  if (leaves * BOXES_PER_LEAF < ids.length) return false
  return ids.every((id) => {
    let at = parents.get(id)
    let steps = 0
    // A way that runs in a circle takes too many steps as well.
    while (at !== undefined && steps <= DEEPEST_LEVEL) {
      steps += 1
      at = parents.get(at)
    }
    return steps <= DEEPEST_LEVEL
  })
}

/** The graph as trees, with the boxes and lines in their order; nothing when it is none. */
export function forestOf(ids: readonly string[], edges: readonly Link[]): Forest | undefined {
  const links = [...new Map(linksWithin(ids, edges).map((link) => [pairOf(link), link])).values()]
  const parents = soleParents(links)
  if (!parents) return undefined
  const children = childLists(links)
  const roots = ids.filter((id) => !parents.has(id))
  // With one parent each, no box is met twice. A box that is never met hangs in a circle.
  const reached = [...roots]
  for (const id of reached) for (const child of children.get(id) ?? []) reached.push(child)
  return reached.length === ids.length ? { roots, children } : undefined
}
