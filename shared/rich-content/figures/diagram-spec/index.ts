// What the text of an interactive diagram says: boxes, lines, and how they want to be arranged. Nothing here draws.
export {
  CANVAS_BACKGROUNDS,
  type CanvasBackground,
  DEFAULT_RENDER_HINTS,
  DIAGRAM_COLORS,
  type DiagramColor,
  type DiagramEdge,
  type DiagramLayout,
  type DiagramNode,
  type DiagramPoint,
  type DiagramSpec,
  EDGE_MARKERS,
  type EdgeMarker,
  LAYOUT_ALGORITHMS,
  type LayoutAlgorithm,
  LINE_STYLES,
  type LineStyle,
  NODE_SHAPES,
  type NodeShape,
  type RenderHints,
  type TextAlign,
} from './diagram-spec'
export { DIAGRAM_ICON_NAMES, type DiagramIcon, iconComponentName } from './icon-names'
export { defaultNodePosition, type NodeLook, nodeLookDefaults } from './looks'
export { type DiagramSource, isPoint, normalizeDiagramSpec } from './normalize'
export { ORG_ROLE_ICONS, orgChartIcon } from './org-roles'
export { soundParents } from './parents'
export { diagramIn, parseDiagramSpec } from './read-source'
export { edgeEndpoints, isOneOf, nodeText } from './source-elements'
