// Blocks are plain data: they say what a card shows, not how.

import type { Word } from '@quendal/design-system/attributes'
import type { ReactNode } from 'react'
import type { PeekCodeBlockProps } from '../pieces/code-block'
import type { PeekGlyph } from '../pieces/glyph'
import type { PeekRow } from '../pieces/rows'
import type { PeekTone } from '../pieces/tones'

export interface PeekEntityRef {
  /** The kind of thing. */
  readonly token: string
  readonly id: string
  readonly newTab?: boolean
  readonly showActions?: boolean
}

/** Something that the app draws itself. It may carry any further fields that the app's renderer reads. */
export interface PeekPartBlock {
  readonly part: Word<'access' | 'markdown' | 'media'>
  readonly token?: string
  readonly text?: string
  readonly clamp?: number
  readonly [field: string]: unknown
}

export interface PeekPropertyEdit {
  /** Any other kind is a one-line text. */
  readonly kind: Word<'choice' | 'text'>
  readonly options?: readonly string[]
  readonly placeholder?: string
  /** Null for a cleared text. A text that it answers, at once or later, is shown as the error. */
  onCommit(value: string | null): unknown
}

export interface PeekPropertyBlock {
  readonly property: string
  readonly value: string
  readonly href?: string
  readonly chips?: readonly string[]
  /** Shown while the value is empty. */
  readonly missing?: string
  readonly edit?: PeekPropertyEdit
}

export interface PeekSectionRow extends Omit<PeekRow, 'key' | 'title' | 'text' | 'detail'> {
  readonly text: string
  readonly detail?: string
  readonly entity?: PeekEntityRef
}

export interface PeekSectionBlock {
  readonly section: string
  readonly glyph?: PeekGlyph
  readonly tone?: PeekTone
  readonly source?: boolean
  readonly text?: string
  readonly markdown?: boolean
  readonly expandable?: boolean
  readonly clamp?: number
  readonly breaks?: boolean
  readonly tags?: readonly string[]
  readonly items?: readonly string[]
  /** How many items or rows are shown. */
  readonly limit?: number
  readonly rows?: readonly PeekSectionRow[]
  readonly numbered?: boolean
  readonly code?: PeekCodeBlockProps
  /** These three show an input as it would look; it cannot be used. */
  readonly choices?: { readonly options: readonly string[]; readonly picked?: readonly string[] }
  readonly field?: {
    readonly text?: string
    readonly placeholder?: string
    readonly glyph?: PeekGlyph
    readonly lines?: number
    readonly drop?: boolean
  }
  readonly toggle?: { readonly on: boolean; readonly label?: string }
  /** A text to copy. */
  readonly token?: string
  readonly visual?: ReactNode
  readonly links?: readonly { readonly text: string; readonly href: string }[]
}

export interface PeekFactBlock {
  readonly fact: string
  readonly meta?: string
  readonly href?: string
  readonly glyph?: PeekGlyph
  readonly entity?: PeekEntityRef
  readonly muted?: boolean
  readonly wrap?: boolean
}

export type PeekBlock = PeekPartBlock | PeekPropertyBlock | PeekSectionBlock | PeekFactBlock

// Asked in this order; a block with none of the keys is a fact.
export const isPartBlock = (block: PeekBlock): block is PeekPartBlock => Object.hasOwn(block, 'part')
export const isPropertyBlock = (block: PeekBlock): block is PeekPropertyBlock => Object.hasOwn(block, 'property')
export const isSectionBlock = (block: PeekBlock): block is PeekSectionBlock => Object.hasOwn(block, 'section')

export function peekBlockKey(block: PeekBlock, index: number): string {
  if (isPartBlock(block)) return `${index}:${block.part}`
  if (isPropertyBlock(block)) return `${index}:${block.property}`
  return `${index}:${isSectionBlock(block) ? block.section : block.fact}`
}
