import { sharedContext } from '@quendal/kit/shared-context'
import type { ReactNode } from 'react'

interface DeckTextRenderer {
  /** Loads what drawing needs. Asked when a deck opens. */
  prepare?(): unknown
  /** Nothing leaves the text to the deck. */
  render(text: string, options: { itemId: string; side: 'front' | 'back' | undefined }): ReactNode
}

/** A host that provides it draws the texts of all cards. */
export const DeckTextContext = sharedContext<DeckTextRenderer | null>('@quendal/design-system/deck-text-slot', null)
