import { type DiagramSpec, defaultNodePosition } from '@quendal/rich-content/figures/diagram-spec'
import { BoxGrid } from '../../graph-canvas/lines/box-grid'

/** Smaller than any box, so that those which lie on each other here do so on the canvas. */
const LEAST_BOX = { width: 140, height: 44 }

/**
 * Whether the diagram itself says where its boxes stand. Who writes one as text often guesses places at which boxes lie
 * on each other, and those count as none.
 */
export function standsAsDrawn({ nodes, type }: Pick<DiagramSpec, 'nodes' | 'type'>): boolean {
  const grids = new Map<string | undefined, BoxGrid>()
  return nodes.every((node, index) => {
    const { x, y } = node.position
    const usual = defaultNodePosition(index, type)
    if (x === usual.x && y === usual.y) return false
    if (node.isGroup) return true
    const box = { x, y, ...LEAST_BOX }
    const grid = grids.get(node.parentId) ?? new BoxGrid([])
    grids.set(node.parentId, grid)
    if (grid.overlapOf(box) > 0) return false
    grid.add(box)
    return true
  })
}
