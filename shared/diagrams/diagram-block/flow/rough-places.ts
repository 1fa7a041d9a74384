import type { DiagramNode, DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { specLayoutPreset } from '../../layouts/diagram-layout'
import { placeInLayers } from '../../layouts/engine/layers-without-engine'
import type { Point, Size } from '../../layouts/graph'
import { placedBounds } from '../../layouts/measures'
import { arrangementPreset } from '../../layouts/presets'

const BOX: Size = { width: 220, height: 90 }
const LEAST_GROUP: Size = { width: 260, height: 180 }
/** Around what lies in a group, and more on top for its title. */
const MARGIN = 24
const TITLE = 24

/** The diagram with places that can be looked at until the layout engine is there, which can take seconds. */
export function roughlyPlaced(diagram: DiagramSpec): DiagramSpec {
  const { layout, type, edges } = diagram
  const { preset, engineSettings } = specLayoutPreset({ ...layout, type })
  const settings = { ...arrangementPreset(preset).options, ...engineSettings }
  const lyingIn = Map.groupBy(diagram.nodes, ({ parentId }) => parentId)
  const places = new Map<string, Point>()
  const groups = new Map<string, Size>()

  /** Answers how much room there must be for them. */
  function placeAll(group?: string): Size {
    const sized = (lyingIn.get(group) ?? []).map(({ id, isGroup }) => ({ id, ...(isGroup ? placeAll(id) : BOX) }))
    const placed = placeInLayers(sized, edges, settings)
    const { x, y, width, height } = placedBounds(placed, sized)
    const corner = group === undefined ? { x: 0, y: 0 } : { x: MARGIN, y: MARGIN + TITLE }
    for (const [id, place] of placed) places.set(id, { x: place.x - x + corner.x, y: place.y - y + corner.y })
    const room = {
      width: Math.max(LEAST_GROUP.width, width + 2 * MARGIN),
      height: Math.max(LEAST_GROUP.height, height + 2 * MARGIN + TITLE),
    }
    if (group !== undefined) groups.set(group, room)
    return room
  }
  placeAll()
  const place = (node: DiagramNode): DiagramNode => ({
    ...node,
    position: places.get(node.id) ?? node.position,
    ...groups.get(node.id),
  })
  return { ...diagram, nodes: diagram.nodes.map(place) }
}
