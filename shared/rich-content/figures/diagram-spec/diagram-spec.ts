export const NODE_SHAPES = ['rounded', 'rectangle', 'pill', 'circle', 'diamond', 'hexagon'] as const

/** How a line, a box's border or a group's frame is drawn. */
export const LINE_STYLES = ['solid', 'dashed', 'dotted'] as const

/** At which ends of a line there is an arrowhead. */
export const EDGE_MARKERS = ['none', 'end', 'start', 'both'] as const

export const CANVAS_BACKGROUNDS = ['dots', 'lines', 'cross'] as const

export const LAYOUT_ALGORITHMS = ['flow', 'grid', 'radial', 'pedigree'] as const

/** The colours that can be chosen for a box, by name. With `auto` the canvas chooses. */
export const DIAGRAM_COLORS = {
  gray: 'Gray',
  purple: 'Purple',
  slate: 'Slate',
  blue: 'Blue',
  indigo: 'Indigo',
  violet: 'Violet',
  pink: 'Pink',
  red: 'Red',
  orange: 'Orange',
  amber: 'Amber',
  yellow: 'Yellow',
  green: 'Green',
  teal: 'Teal',
  cyan: 'Cyan',
} as const

export type NodeShape = (typeof NODE_SHAPES)[number]
export type LineStyle = (typeof LINE_STYLES)[number]
export type EdgeMarker = (typeof EDGE_MARKERS)[number]
export type CanvasBackground = (typeof CANVAS_BACKGROUNDS)[number]
export type LayoutAlgorithm = (typeof LAYOUT_ALGORITHMS)[number]
export type DiagramColor = keyof typeof DIAGRAM_COLORS | 'auto'
export type TextAlign = 'left' | 'center'

/** A place on the canvas, in its own units. */
export interface DiagramPoint {
  readonly x: number
  readonly y: number
}

/** What a diagram says of a box beyond its look is unchecked, so whoever shows it reads it as it comes. */
export interface DiagramNode {
  readonly id: string
  /** Missing only in a value that never was a text. `nodeText` always finds a name. */
  readonly label?: string
  readonly type?: unknown
  /** Chooses the look, as `decision` or `storage` do. */
  readonly nodeType: string
  readonly description?: unknown
  readonly details?: unknown
  /** Counted from the corner of the group it lies in. */
  readonly position: DiagramPoint
  readonly isGroup?: boolean
  /** The group it lies in. */
  readonly parentId?: string
  readonly width?: number
  readonly height?: number
  readonly groupStyle?: LineStyle
  readonly color: string
  /** An icon's name in the icon set; `none` for no icon. */
  readonly icon: string
  readonly shape: NodeShape
  readonly borderStyle: LineStyle
  readonly textAlign: TextAlign
  readonly metadata?: unknown
  /** The following are told of people in family trees. */
  readonly gender?: unknown
  readonly affected?: unknown
  readonly deceased?: unknown
  readonly proband?: unknown
  readonly birthYear?: unknown
  readonly deathYear?: unknown
  readonly generation?: unknown
}

export interface DiagramEdge {
  readonly id: string
  readonly source: string
  readonly target: string
  readonly label?: unknown
  /** The line's shape: `bezier`, `straight`, `step` or `smoothstep`. */
  readonly type: string
  readonly color: string
  readonly lineStyle: LineStyle
  readonly dashed: boolean
  readonly strokeWidth: number
  /** In family trees `marriage`, `divorced` or `consanguineous`. */
  readonly relationship?: unknown
  readonly marker: EdgeMarker
  readonly arrow: boolean
  readonly animated: boolean
}

/** How the diagram asks to be arranged. */
export interface DiagramLayout {
  /** Usually one of `TB`, `LR`, `BT` and `RL`. */
  readonly direction: string
  readonly spacing: unknown
  readonly algorithm: LayoutAlgorithm
  /** An arrangement of the canvas, which then counts alone. */
  readonly core?: string
  /** The boxes that should stand in one straight line. */
  readonly mainPath?: readonly string[]
}

export const DEFAULT_RENDER_HINTS = {
  showLegend: true,
  showEdgeLabels: true,
  compactNodes: false,
  hideArrows: false,
  background: 'dots' as CanvasBackground,
  showMiniMap: false,
  snapToGrid: false,
  showControls: true,
}

export type RenderHints = Readonly<typeof DEFAULT_RENDER_HINTS>

/** A diagram with nothing left open, as all drawings take it, whatever its source looked like. */
export interface DiagramSpec {
  readonly title?: string
  readonly description?: unknown
  /** `flowchart`, `process`, `orgchart`, `pedigree`, `mindmap`, `network`, `system`, `timeline`, or any other word. */
  readonly type: string
  /** How many boxes and lines could not be read. Missing when there were none. */
  readonly skipped?: { readonly nodes: number; readonly edges: number }
  readonly nodes: readonly DiagramNode[]
  readonly edges: readonly DiagramEdge[]
  readonly layout: DiagramLayout
  readonly renderHints: RenderHints
}
