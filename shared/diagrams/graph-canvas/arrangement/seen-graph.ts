/*
 * Works out which boxes and lines the folds hide, and gives back the rest as a smaller graph.
 */
import type { Edge, Node } from '@xyflow/react'
import { foldedEdges, isFrameLike } from '../canvas/drawn'
import { computeFolds } from '../folds/compute-folds'

interface SeenGraph {
  readonly nodes: readonly Node[]
  readonly edges: readonly Edge[]
}

/** What folded branches leave of the graph, so that the rest can close up. */
export function seenGraph(
  nodes: readonly Node[],
  edges: readonly Edge[],
  folded: readonly string[],
  foldsAlong?: (edge: Edge) => boolean,
): SeenGraph {
  // Without folds the very same lists come back.
  if (folded.length === 0) return { nodes, edges }
  const state = computeFolds({
    nodes,
    edges,
    folded: new Set(folded),
    isFoldable: (node) => !isFrameLike(node),
    // A line marked `across` doesn't count as structure, whatever `foldsAlong` says. Without that
    // function the others do.
    isStructural: (edge) => edge.data?.across !== true && (foldsAlong?.(edge) ?? true),
  })
  return {
    nodes: nodes.filter(({ id }) => !state.hiddenNodes.has(id)),
    edges: foldedEdges(edges, state).filter(({ hidden }) => !hidden),
  }
}
