import type { Word } from '@quendal/design-system/attributes'
import type { ChipTone } from '@quendal/design-system/chip'
import type { ReactNode } from 'react'
import type { PeekBlock } from '../blocks/block'
import type { PeekDoor } from '../doors/vocabulary'
import type { PeekGlyph } from '../pieces/glyph'
import type { PeekMediaProps } from '../pieces/media'
import type { PeekTone } from '../pieces/tones'

export interface PeekFavorite {
  readonly on: boolean
  onToggle(): unknown
  /** A line under the title, while it is on. */
  readonly pinnedLabel?: string
}

export interface PeekStep {
  /** From 0. */
  readonly index: number
  readonly count: number
  onStep(by: -1 | 1): void
}

export interface PeekFailureFacts {
  /** What could not be loaded, as it reads in a sentence. */
  readonly what: string
  readonly error?: unknown
  readonly message?: string
  onRetry?(): unknown
}

export interface PeekRecordMedia extends Omit<PeekMediaProps, 'drawn'> {
  /** Without `src`, the app's part renderer is asked to draw this file. */
  readonly file?: { readonly id: string; readonly mimeType?: string }
}

export interface PeekRecordCallout {
  readonly title: string
  readonly text?: string
  readonly glyph?: PeekGlyph
  readonly lines?: readonly { readonly text: string; readonly hint?: string }[]
}

export interface PeekChoice {
  readonly id: string
  readonly label: string
  readonly hint?: string
  onSelect(): unknown
  readonly diagram?: { readonly layout?: Word<'under' | 'beside'>; readonly color?: string; readonly dashed?: boolean }
}

export interface PeekTab {
  readonly id: string
  readonly label: string
  readonly count?: number
  readonly blocks: readonly PeekBlock[]
}

/** What a thing is, what to say about it, and what can be done with it. */
export interface PeekRecord {
  readonly id: string
  readonly kind: string
  readonly title: ReactNode
  readonly titlePending?: boolean
  readonly subtitle?: ReactNode
  readonly subtitleTone?: PeekTone
  /** It takes the tones of a chip. */
  readonly badge?: { readonly text: string; readonly tone?: ChipTone; readonly glyph?: PeekGlyph }
  readonly avatar?: { readonly initials?: string; readonly src?: string }
  readonly glyph?: PeekGlyph
  readonly favorite?: PeekFavorite
  readonly stepper?: PeekStep
  readonly statusControl?: ReactNode
  readonly showId?: boolean
  readonly failure?: PeekFailureFacts
  readonly media?: PeekRecordMedia
  readonly callout?: PeekRecordCallout
  readonly choices?: readonly PeekChoice[]
  readonly body?: readonly PeekBlock[]
  readonly tabs?: readonly PeekTab[]
  /** Last in the body. */
  readonly live?: ReactNode
  readonly aside?: readonly PeekBlock[]
  readonly primary?: { readonly label: string; onSelect?(): unknown; readonly href?: string }
  onSettings?(): unknown
  readonly doors?: readonly PeekDoor[]
  readonly href?: string
  /** What the Copy door copies: a value, a function that makes it, or false for no door. By default the record's data. */
  readonly copyData?: unknown
  readonly actionsAt?: 'top' | 'bottom'
  onClose?(): void
}
