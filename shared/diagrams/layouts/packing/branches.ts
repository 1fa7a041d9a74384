import type { Link, SizedNode } from '../graph'
import { childLists, linksWithin } from '../links'

export interface Split<Node> {
  /** The one start, where there is only one. */
  readonly head?: Node
  readonly branches: readonly (readonly Node[])[]
}

/**
 * Cuts a graph into all that hangs from its starts, or from the boxes below its one start. A box that hangs from several
 * belongs to the first. Nothing when this gives no two branches.
 */
export function splitIntoBranches<Node extends SizedNode>(
  nodes: readonly Node[],
  edges: readonly Link[],
): Split<Node> | undefined {
  const links = linksWithin(
    nodes.map(({ id }) => id),
    edges,
  )
  const children = childLists(links)
  const entered = new Set(links.map(({ target }) => target))
  const starts = nodes.filter(({ id }) => !entered.has(id))
  const head = starts.length === 1 ? starts[0] : undefined
  const seeds = head ? [...new Set(children.get(head.id))] : starts.map(({ id }) => id)
  if (seeds.length < 2) return undefined

  const branchOf = new Map<string, number>()
  for (const [branch, seed] of seeds.entries()) {
    if (branchOf.has(seed)) continue
    branchOf.set(seed, branch)
    // The list grows while it is walked.
    const reached = [seed]
    for (const id of reached) {
      for (const child of children.get(id) ?? []) {
        if (branchOf.has(child) || child === head?.id) continue
        branchOf.set(child, branch)
        reached.push(child)
      }
    }
  }
  const branches: Node[][] = []
  for (const node of nodes) {
    if (node === head) continue
    // What no seed leads to runs in circles.
    const branch = branchOf.get(node.id) ?? seeds.length
    branches[branch] ??= []
    branches[branch].push(node)
  }
  const filled = branches.filter(Boolean)
  return filled.length < 2 ? undefined : { ...(head && { head }), branches: filled }
}
