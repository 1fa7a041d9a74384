import type { PortsOf } from '@quendal/diagrams/layouts/arrange/top-level'
import type { Point, Size } from '@quendal/diagrams/layouts/graph'
import type { Edge, Node, OnNodesChange, Viewport } from '@xyflow/react'
import type { ReactElement } from 'react'
import type { FoldControls } from '../folds/fold-controls'
import type { NodeDensity } from '../names/density'
import type { ToolbarGroup } from '../tools/toolbar'
import type { MeasuredFrame } from '../view/frame'
import type { Opening } from '../view/opening-view'
import type { ArrangeExtras, OwnArrangement } from './arrange-group'
import type { ArrangementStore } from './record'
import type { ById, LayoutResult } from './run-layout'

interface LayoutFacts {
  readonly density: NodeDensity
  readonly frame: MeasuredFrame | undefined
  /** Only one box fits beside another at a readable size. */
  readonly oneColumn: boolean
  readonly box: Size
  readonly folded: readonly string[]
  /** Another number says that the layout answers something that the person did. */
  readonly layoutEvent: number
  /** Aborted as soon as nobody waits for the answer any more. */
  readonly signal: AbortSignal
}

export interface GraphArrangementOptions {
  readonly nodes: readonly Node[]
  readonly edges: readonly Edge[]
  /** The arrangement that the host makes itself: by default, boxes stand where they say. */
  readonly own: OwnArrangement
  readonly defaultArrangement?: string
  /** The arrangement in force, where the host decides. */
  readonly arrangement?: string
  /** Where all of it is kept. Without one it lasts as long as the canvas. */
  readonly store?: ArrangementStore
  /** Which graph the store holds. */
  readonly storeKey?: string
  /** Given, the view is framed, followed and kept. */
  readonly opening?: Opening
  readonly minZoom?: number
  /** Given, folds are kept too. */
  readonly folds?: { initial(): readonly string[] }
  /** The lines along which branches hang together, as in the canvas's property of this name. */
  foldsAlong?(edge: Edge): boolean
  /** The element whose size frames the graph. */
  frameOf?(): Element | null | undefined
  /** A short name. With it, boxes can be shown by their names alone. */
  nameOf?(node: Node): string | undefined
  sizeOf?(node: Node): Size | undefined
  /** All names in boxes of one size. */
  readonly uniformChips?: boolean
  readonly openDensity?: NodeDensity
  /** The density in force, where the host decides. */
  readonly density?: NodeDensity
  /** Whether `arrange` makes the own arrangement too. */
  readonly arrangeOwn?: boolean
  /** The host's layout, in place of the presets'. */
  arrange?(
    nodes: readonly Node[],
    edges: readonly Edge[],
    arrangement: string,
    facts: LayoutFacts,
  ): LayoutResult | ById<Point> | Promise<LayoutResult | ById<Point>>
  readonly ports?: PortsOf
  onError?(failure: unknown): void
  readonly onNodesChange?: OnNodesChange
  /** Asks before everything is reset; without it, only this arrangement is. */
  confirmReset?(): boolean | Promise<boolean>
}

/** How a graph is arranged, and how to change it. What the canvas takes has the names of its properties. */
export interface GraphArrangement {
  readonly arrangement: string
  /** The boxes in their places. */
  readonly nodes: readonly Node[]
  /** Whether the boxes stand as arranged; false while a layout runs. */
  readonly arranged: boolean
  readonly onNodesChange: OnNodesChange
  arrangeTo(id: string): void
  resetLayout(): void
  readonly minZoom: number
  readonly density: NodeDensity
  setDensity(density: NodeDensity): void
  /** Belongs within the canvas, as `slots.overlays`. */
  readonly fitLayer: ReactElement
  /** The toolbar's group "Arrange". */
  group(extras?: ArrangeExtras): ToolbarGroup
  fit(): void
  /** Keeps places that the host has given to boxes; else they stand where they stood before. */
  keepPlaces(places: Readonly<Record<string, Point>>): void
  readonly picture: unknown
  readonly frame: MeasuredFrame | undefined
  readonly box: Size
  readonly folded: readonly string[]
  onFoldedChange(folded: readonly string[], pressed?: string): void
  onFoldControls(controls: FoldControls): void
  onMoveStart(isPersons: boolean): void
  onMoveEnd(isPersons: boolean, viewport: Viewport): void
  /** To be called when the host moves the view. The new view is then kept like one that the person has chosen. */
  takeView(): void
}
