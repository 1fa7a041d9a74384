/*
 * Works out which boxes and lines vanish when some boxes are folded, and which lines are drawn to
 * a folded box instead. Structural lines alone decide what hangs from what, yet all lines are then
 * hidden, moved or left as they are. The hidden boxes must be known first, since both the folded
 * boxes that still show and the lines depend on them.
 */
import type { GraphEdge, Link } from '@quendal/diagrams/layouts/graph'
import { Branches } from './branches'
import type { FoldState } from './fold-state'

interface FoldInput<Node extends { readonly id: string }, Edge extends GraphEdge> {
  readonly nodes: readonly Node[]
  readonly edges: readonly Edge[]
  /** The boxes that a person has folded. */
  readonly folded: ReadonlySet<string>
  isFoldable?(node: Node): boolean
  /** Whether a line makes one box hang from another. All do where this is left out. */
  isStructural?(edge: Edge): boolean
}

const NOTHING_HIDDEN: ReadonlySet<string> = new Set()
const NOTHING_REATTACHED: ReadonlyMap<string, Link> = new Map()

export function computeFolds<Node extends { readonly id: string }, Edge extends GraphEdge>({
  nodes,
  edges,
  folded: wanted,
  isFoldable = () => true,
  isStructural = () => true,
}: FoldInput<Node, Edge>): FoldState {
  const branches = new Branches(nodes, edges.filter(isStructural))
  const foldable = new Set(
    nodes.filter((node) => branches.childrenOf(node.id).length > 0 && isFoldable(node)).map(({ id }) => id),
  )
  const descendantCount = branches.countsBelow(foldable)
  // Drops ids that are gone or have nothing below them, and puts the rest in the order of the
  // boxes.
  const requested = branches.ids.filter((id) => wanted.has(id) && foldable.has(id))
  if (requested.length === 0) {
    return {
      foldable,
      descendantCount,
      folded: new Set(),
      hiddenNodes: NOTHING_HIDDEN,
      hiddenEdges: NOTHING_HIDDEN,
      reattached: NOTHING_REATTACHED,
    }
  }
  const hiddenNodes = hiddenBelow(branches, new Set(requested))
  // A folded box inside another folded branch is hidden itself, so it isn't listed here. The
  // caller's set is left as it was.
  const folded = new Set(requested.filter((id) => !hiddenNodes.has(id)))
  return {
    foldable,
    descendantCount,
    folded,
    hiddenNodes,
    ...foldLines(edges, isStructural, branches, hiddenNodes, folded),
  }
}

/** What hangs only from the folded boxes. */
function hiddenBelow(branches: Branches, folded: ReadonlySet<string>): ReadonlySet<string> {
  const candidates = branches.belowAnother(folded)
  const isFolded = (id: string) => folded.has(id)
  // Walks down from all boxes that lie below no other folded box, and stops at folded ones. A box
  // with a second, open way in is reached and stays.
  const shown = branches.reachedFrom(
    branches.ids.filter((id) => !candidates.has(id)),
    isFolded,
  )
  const hidden = new Set([...candidates].filter((id) => !shown.has(id)))
  // Must come after the first reckoning, which can hide a whole circle. With A to B to C to A and
  // both A and B folded, all three are hidden at first; A is then kept as the way back in.
  for (const id of lastWayIn(
    branches,
    [...folded].filter((one) => !hidden.has(one)),
    [...folded],
  ))
    hidden.delete(id)
  return hidden
}

/**
 * The folded boxes that stay although they hang from others. On a circle each box hangs from the next: folded whole, it
 * would vanish with every button that brings it back.
 */
function lastWayIn(branches: Branches, seen: readonly string[], folded: readonly string[]): readonly string[] {
  const led = new Set(branches.reachedFrom(seen))
  let kept: readonly string[] = []
  for (const id of folded) {
    if (led.has(id)) continue
    const below = branches.reachedFrom([id])
    // A later box can lead to one kept before, which is then no longer needed: if X was kept and Y
    // leads to X, only Y stays.
    kept = [...kept.filter((one) => !below.has(one)), id]
    for (const one of below) led.add(one)
  }
  return kept
}

/** The lines that vanish, and those that lead to a folded box meanwhile. */
function foldLines<Edge extends GraphEdge>(
  edges: readonly Edge[],
  isStructural: (edge: Edge) => boolean,
  branches: Branches,
  hidden: ReadonlySet<string>,
  folded: ReadonlySet<string>,
): Pick<FoldState, 'hiddenEdges' | 'reattached'> {
  const standIns = new Map<string, string | undefined>()
  const seenEnd = (id: string) => {
    if (!hidden.has(id)) return id
    // Asks for the key and not the value, since undefined is an answer too: no folded box lies
    // above.
    if (!standIns.has(id)) standIns.set(id, nearestAbove(branches, id, folded))
    return standIns.get(id)
  }
  // The kind of line is part of the pair, so a structural line and another one between the same
  // boxes don't replace each other.
  const pairOf = (edge: Edge, { source, target }: Link) => JSON.stringify([isStructural(edge), source, target])
  const drawn = new Set(
    edges.filter(({ source, target }) => !hidden.has(source) && !hidden.has(target)).map((edge) => pairOf(edge, edge)),
  )
  const hiddenEdges = new Set<string>()
  const reattached = new Map<string, Link>()
  for (const edge of edges) {
    const hiddenEnds = [edge.source, edge.target].filter((id) => hidden.has(id)).length
    if (hiddenEnds === 0) continue
    // A line with both ends hidden is never moved. With A folded over B, the line from A to B
    // would run from A to A and vanishes, while one from B to a shown D becomes A to D.
    const source = hiddenEnds === 1 ? seenEnd(edge.source) : undefined
    const target = hiddenEnds === 1 ? seenEnd(edge.target) : undefined
    if (source === undefined || target === undefined || source === target) {
      hiddenEdges.add(edge.id)
      continue
    }
    const pair = pairOf(edge, { source, target })
    if (drawn.has(pair)) hiddenEdges.add(edge.id)
    else reattached.set(edge.id, { source, target })
    // The next line that would take the same course is hidden, so the first in the order of the
    // lines wins.
    drawn.add(pair)
  }
  return { hiddenEdges, reattached }
}

function nearestAbove(branches: Branches, id: string, folded: ReadonlySet<string>): string | undefined {
  const above = new Set(branches.parentsOf(id))
  // Parents join the end of the set while it is walked, so nearer boxes are tried before farther
  // ones, and a circle ends because a set takes each box once.
  for (const one of above) {
    if (folded.has(one)) return one
    for (const parent of branches.parentsOf(one)) above.add(parent)
  }
  return undefined
}
