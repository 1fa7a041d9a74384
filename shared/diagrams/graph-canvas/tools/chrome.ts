import type { FitOptions } from '@quendal/diagrams/graph-canvas/fit/fit-options'
import type { MiniMapProps, Node } from '@xyflow/react'
import type { ReactNode } from 'react'
import type { ToolbarGroup } from './toolbar'

/** What floats over a canvas. */
export interface ChromeSettings {
  readonly toolbar?: { readonly groups: readonly ToolbarGroup[]; readonly 'aria-label'?: string }
  readonly minimap?: MinimapSettings
  readonly legend?: LegendSettings
  /** Zoom controls; there are some unless this is false. */
  readonly zoom?: boolean | ZoomSettings
}

interface ZoomSettings {
  readonly fitViewOptions?: FitOptions
  /** Fits the graph in its own way. */
  onFit?(): unknown
}

export interface MinimapSettings {
  /** Under this key the page keeps whether it is shown. */
  readonly storageKey?: string
  /** Whether it is shown, where the host decides. */
  readonly on?: boolean
  readonly defaultOn?: boolean
  onChange?(isOn: boolean): void
  nodeColor?(node: Node): string | undefined
  readonly props?: Partial<MiniMapProps>
}

interface LegendSettings {
  readonly title?: string
  readonly items: readonly LegendItem[]
  /** Whether it is open, where the host decides. */
  readonly open?: boolean
  readonly defaultOpen?: boolean
  onOpenChange?(open: boolean): void
}

export interface LegendItem {
  readonly id: string
  readonly label: string
  readonly description?: string
  readonly glyph?: ReactNode
  /** Nothing on the canvas looks like this at present. */
  readonly unused?: boolean
  /** An area, a dot, or else a line. */
  readonly swatch?: 'area' | 'dot' | 'line'
  readonly frameColor?: string
  readonly tone?: string
  readonly color?: string
  readonly pattern?: string
  readonly heavy?: boolean
  readonly directed?: boolean
  readonly twoWay?: boolean
}
