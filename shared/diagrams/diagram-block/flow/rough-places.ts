import type { DiagramNode, DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { specLayoutPreset } from '../../layouts/diagram-layout'
import { placeInLayers } from '../../layouts/engine/layers-without-engine'
import { arrangementPreset } from '../../layouts/presets'

const BOX = { width: 220, height: 90 }
const GROUP = { width: 420, height: 260 }
/** Below a group's title. */
const WITHIN_GROUP = { x: 24, y: 48 }

/** The diagram with places that can be looked at until the layout engine is there, which can take seconds. */
export function roughlyPlaced(diagram: DiagramSpec): DiagramSpec {
  const { layout, type, edges } = diagram
  const { preset, engineSettings } = specLayoutPreset({ ...layout, type })
  const settings = { ...arrangementPreset(preset).options, ...engineSettings }
  const places = new Map(
    [...Map.groupBy(diagram.nodes, ({ parentId }) => parentId)].flatMap(([group, nodes]) => {
      const sized = nodes.map(({ id, isGroup }) => ({ id, ...(isGroup ? GROUP : BOX) }))
      const corner = group === undefined ? { x: 0, y: 0 } : WITHIN_GROUP
      return [...placeInLayers(sized, edges, settings)].map(
        ([id, { x, y }]) => [id, { x: x + corner.x, y: y + corner.y }] as const,
      )
    }),
  )
  const place = (node: DiagramNode): DiagramNode => ({ ...node, position: places.get(node.id) ?? node.position })
  return { ...diagram, nodes: diagram.nodes.map(place) }
}
