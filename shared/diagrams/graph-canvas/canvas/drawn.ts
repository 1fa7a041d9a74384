import { isGroupNode, isInfoFrame, isInfoNode, specTypeOf } from '@quendal/diagrams/layouts/node-facts'
import type { Edge, Node } from '@xyflow/react'
import type { FoldState } from '../folds/fold-state'

/** Groups, frames and notes: they lie around or beside the graph, and have no details of their own. */
export const isFrameLike = (node: Node): boolean =>
  isGroupNode(node) || (isInfoNode(node) && ['info.frame', 'info.note'].includes(specTypeOf(node) ?? ''))

/** Low enough for thousands of groups, which the library stacks, and for the height that a selected one gains. */
const BEHIND_LINES = -1_000_000

/**
 * Gives each box one drawn form. The canvas draws again what comes as another object, and so would draw all boxes at
 * each step of a drag.
 */
function oneFormEach(make: (node: Node) => Node) {
  const forms = new WeakMap<Node, Node>()
  return (node: Node): Node => {
    const form = forms.get(node) ?? make(node)
    forms.set(node, form)
    return form
  }
}

const behindLines = oneFormEach((node) => ({ ...node, zIndex: (node.zIndex ?? 0) + BEHIND_LINES }))
const hiddenNode = oneFormEach((node) => ({ ...node, hidden: true }))

export const framesBehindLines = (nodes: readonly Node[]): readonly Node[] =>
  nodes.map((node) => (isGroupNode(node) || isInfoFrame(node) ? behindLines(node) : node))

export const foldedNodes = (nodes: readonly Node[], { hiddenNodes }: FoldState): readonly Node[] =>
  hiddenNodes.size === 0 ? nodes : nodes.map((node) => (hiddenNodes.has(node.id) ? hiddenNode(node) : node))

export function foldedEdges(edges: readonly Edge[], { hiddenEdges, reattached }: FoldState): readonly Edge[] {
  if (hiddenEdges.size === 0 && reattached.size === 0) return edges
  return edges.map((edge) => {
    if (hiddenEdges.has(edge.id)) return { ...edge, hidden: true }
    const ends = reattached.get(edge.id)
    if (!ends) return edge
    // The folded box has other handles.
    return {
      ...edge,
      ...ends,
      sourceHandle: ends.source === edge.source ? edge.sourceHandle : undefined,
      targetHandle: ends.target === edge.target ? edge.targetHandle : undefined,
    }
  })
}
