import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'

/** As many as stand within some seconds. An answer may bring several diagrams, and the page is held up by each. */
const MOST_BOXES = 2500
const MOST_LINES = 5000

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
