import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import type { ReactNode } from 'react'

export interface CodeBlockProps {
  code: string
  /** As the fence names it. */
  language?: string
  /** What the fence's first line says after the language. */
  meta?: string
  /** In pixels. */
  fontSize?: number
  showLineNumbers?: boolean
  wrapLines?: boolean
  allowEdit?: boolean
  /** Told every edited text. */
  onCodeChange?(code: string): void
  /** The mandates of further agents that may edit the code. */
  customBuiltinKeys?: readonly string[]
  /** A card keeps its distance from what is around it. */
  framing?: 'card' | 'none'
  headerLeftSlot?: ReactNode
  extraMenuItems?: readonly MenuItem[]
  className?: string
  /** Stands inside running text, where no kind is drawn. */
  inline?: boolean
  /** The source is wanted, not a view of its kind. */
  showSource?: boolean
  isStreamActive?: boolean
  conversationId?: string
  messageId?: string
  existingArtifactId?: string
}
