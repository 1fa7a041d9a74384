import { useChosenAtOpening } from '@quendal/design-system/layers/use-chosen-at-opening'
import { useIsMobile } from '@quendal/kit/media-query'
import type { ReactNode } from 'react'
import type { PeekSheetFooter } from '../card/contexts'

export type PeekPresentation = 'auto' | 'float' | 'sheet'

export interface PeekSurfaceProps {
  presentation?: PeekPresentation
  /** The name of the phone sheet, and of a panel. */
  label?: string
  sheetFooter?: PeekSheetFooter
  /** The card. */
  children?: ReactNode
}

export const PEEK_LABEL = 'Details'

export function resolvePresentation(presentation: PeekPresentation | undefined, isPhone: boolean): 'float' | 'sheet' {
  if (presentation === 'float' || presentation === 'sheet') return presentation
  return isPhone ? 'sheet' : 'float'
}

/** The form chosen at the opening holds until the closing: the other one would lose what was typed. */
export function useShowsAsSheet(open: boolean, presentation: PeekPresentation | undefined): boolean {
  const now = resolvePresentation(presentation, useIsMobile())
  const chosen = useChosenAtOpening(open, now)
  return (open ? chosen : now) === 'sheet'
}
