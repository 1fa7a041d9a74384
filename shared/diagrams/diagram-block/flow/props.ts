import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import type { BackgroundVariant, Node, ReactFlowInstance, ReactFlowProps } from '@xyflow/react'
import type { ReactNode, RefObject } from 'react'
import type { GraphDetails, GraphMenu } from '../../graph-canvas/menus/menu'
import type { RunStatus } from '../faces/status-mark'

/** What is selected on the canvas; nothing where both are null. */
interface DiagramSelection {
  readonly kind: 'node' | 'edge' | null
  readonly id: string | null
}

export interface DiagramFlowProps {
  readonly diagram: DiagramSpec
  /** It has a tab of the canvas to itself. */
  readonly workspace: boolean
  /** It stands in a page, which goes on scrolling over it. */
  readonly inline: boolean
  readonly showMiniMap: boolean
  setShowMiniMap(isShown: boolean): void
  readonly backgroundVariant: BackgroundVariant
  setBackgroundVariant(variant: BackgroundVariant): void
  onExportImage(): unknown
  onPrint?(): unknown
  onExportJson?(): unknown
  readonly onNodeClick?: ReactFlowProps['onNodeClick']
  onSelectionChange?(selection: DiagramSelection): void
  onFlowReady?(flow: ReactFlowInstance): void
  readonly menu?: GraphMenu
  readonly details?: GraphDetails
  readonly runStatus?: RunStatus
  readonly toolbarEnd?: ReactNode
  readonly editing: boolean
  /** Boxes and lines can be added and removed with `full` alone. With any other word they can only be moved. */
  readonly authoring?: string
  onDiagramChange?(diagram: DiagramSpec): void
  /** The element around the canvas, which is also what is captured. */
  readonly frame: RefObject<HTMLDivElement | null>
  /** Holds the boxes as they stand, without those of folded branches, for whoever prints them. */
  readonly shownNodes: RefObject<readonly Node[]>
}
