import type { Link } from '@quendal/diagrams/layouts/graph'
import { Branches } from './branches'

/** How many lines lie between each box and the start of its branch. */
export function branchDepths<Line extends Link>(
  nodes: readonly { readonly id: string }[],
  edges: readonly Line[],
  isStructural: (edge: Line) => boolean = () => true,
): ReadonlyMap<string, number> {
  const branches = new Branches(nodes, edges.filter(isStructural))
  const depths = new Map<string, number>()
  const walkFrom = (starts: readonly string[]) => {
    let level = starts
    for (let depth = 0; level.length > 0; depth += 1) {
      for (const id of level) depths.set(id, depth)
      level = [...new Set(level.flatMap((id) => branches.childrenOf(id)))].filter((id) => !depths.has(id))
    }
  }
  walkFrom(branches.ids.filter((id) => branches.parentsOf(id).length === 0))
  // What is left lies on circles, which have no start.
  for (const id of branches.ids) if (!depths.has(id)) walkFrom([id])
  return depths
}

export const levelCountOf = (depths: ReadonlyMap<string, number>): number =>
  depths.size === 0 ? 0 : Math.max(0, ...new Set(depths.values())) + 1

/** The boxes to fold so that only so many levels show. */
export const foldedForLevels = (
  count: number,
  foldable: ReadonlySet<string>,
  depths: ReadonlyMap<string, number>,
): readonly string[] => [...foldable].filter((id) => (depths.get(id) ?? 0) >= count - 1)
