import type { Node } from '@xyflow/react'
import type { NodeKind } from '../kinds/kinds'

export interface NameFaceOverlayProps {
  readonly node: Pick<Node, 'id' | 'type' | 'data' | 'width' | 'height'>
  readonly useName: NonNullable<NodeKind['useName']>
}

/** The box's name over its card, while the canvas shows map faces. */
export function NameFaceOverlay(_props: NameFaceOverlayProps) {
  return null
}
