import type { Node } from '@xyflow/react'
import type { ComponentType } from 'react'
import type { EdgeFace } from '../edit-marks/with-edge-edit-mark'
import type { NodeFace } from '../edit-marks/with-edit-marks'

/** What a box's name is read from. */
export type NamedNode = Pick<Node, 'id' | 'type' | 'data'>

/** How boxes of one type are drawn. */
export interface NodeKind {
  /** The canvas's type; for `info.…` the kind is the face of those information boxes. */
  readonly type: string
  readonly Card: NodeFace
  /** Shown in place of the card while the canvas shows map faces. */
  readonly MapFace?: NodeFace
  /** A hook. With it, boxes can be shown by their names alone. */
  readonly useName?: (node: NamedNode) => string | undefined
  /** The card itself shows that a box links to itself. */
  readonly rowSelfLinks?: boolean
}

/** How lines of one type are drawn. */
export interface EdgeKind {
  readonly type: string
  readonly Edge: EdgeFace
  /** Defines the arrowheads of these lines, once in each canvas. */
  readonly marker?: ComponentType
}
