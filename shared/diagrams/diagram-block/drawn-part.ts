import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'

/**
 * As many as stand within some seconds, also on a busy computer. Each box takes the page as long as the one before, whatever
 * somebody does there meanwhile, and an answer may bring several diagrams.
 */
const MOST_BOXES = 1000
const MOST_LINES = 2000

/** As much of a diagram as a page can take. Whoever edits it has all of it: an edit of a part would lose the rest. */
export function drawnPart(diagram: DiagramSpec, isEdited: boolean): DiagramSpec {
  const isSmall = diagram.nodes.length <= MOST_BOXES && diagram.edges.length <= MOST_LINES
  if (isEdited || isSmall) return diagram
  const first = diagram.nodes.slice(0, MOST_BOXES)
  const ids = new Set(first.map(({ id }) => id))
  const nodes = first.map(({ parentId, ...node }) => ({ ...node, ...(parentId && ids.has(parentId) && { parentId }) }))
  const edges = diagram.edges.filter(({ source, target }) => ids.has(source) && ids.has(target)).slice(0, MOST_LINES)
  return { ...diagram, nodes, edges }
}
