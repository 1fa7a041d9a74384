/*
 * Holds the contexts that link a card with what surrounds it and with its own parts. A window or a
 * sheet is announced from outside; PeekCard reads both, folds them into one PeekState and provides
 * that to its parts, which take their spacing from it through densitySpacing.
 */
import { sharedContext } from '@quendal/kit/shared-context'
import { type PointerEventHandler, use } from 'react'
import type { PeekOrientation, PeekSize } from './sizes'

export type PeekDensity = 'compact' | 'comfortable'
export type PeekSheetFooter = 'pinned' | 'inline'

export interface PeekWindowState {
  onClose(): void
  /** What the window is labelled by. */
  readonly titleId: string
  readonly dragHandle: { readonly onPointerDown: PointerEventHandler; readonly 'data-draggable': '' }
}

interface PeekSheetState {
  readonly footer: PeekSheetFooter
}

/** What a card tells the parts inside it. */
export interface PeekState {
  readonly size: PeekSize
  readonly orientation: PeekOrientation
  readonly density: PeekDensity
  /**
   * Null when the card stands in no window; the header then has no drag handle and no title id to
   * apply.
   */
  readonly window: PeekWindowState | null
  readonly loading: boolean
  readonly sheet: PeekSheetState | null
  readonly inline: boolean
  readonly heading: 'card' | 'page'
}

export const PeekWindowContext = sharedContext<PeekWindowState | null>('@quendal/design-system/peek-window', null)
export const PeekSheetContext = sharedContext<PeekSheetState | null>('@quendal/design-system/peek-sheet', null)
/**
 * With these defaults a part can also be drawn outside a card, as if in a medium portrait one.
 */
export const PeekContext = sharedContext<PeekState>('@quendal/design-system/peek', {
  size: 'md',
  orientation: 'portrait',
  density: 'comfortable',
  window: null,
  loading: false,
  sheet: null,
  inline: false,
  heading: 'card',
})

export const usePeekContext = (): PeekState => use(PeekContext)

/**
 * The inline entry replaces both densities and has no side padding, so the parts line up with the
 * page around them.
 */
const SPACING = {
  compact: { side: 'px-3', header: 'pt-3 pb-2', body: 'gap-2 py-2', rule: 'mx-2' },
  comfortable: { side: 'px-4', header: 'pt-4 pb-3', body: 'gap-3 py-3', rule: 'mx-3' },
  inline: { side: '', header: 'pb-2', body: 'gap-2 py-2', rule: '' },
}

/** The classes that space a card's parts. */
export const densitySpacing = ({ density, inline }: Pick<PeekState, 'density' | 'inline'>) =>
  SPACING[inline ? 'inline' : density]
