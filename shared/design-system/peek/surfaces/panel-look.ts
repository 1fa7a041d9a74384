import type { AnchoredPanelProps } from '@quendal/design-system/hover-card/anchored-panel'
import type { CSSProperties } from 'react'
import { PEEK_ROOM_VAR } from '../card/sizes'

export type PeekPlacement = Pick<AnchoredPanelProps, 'side' | 'align' | 'container'>

/** What the panels of the hover card peek and the popover peek have alike. */
export const PEEK_PANEL = {
  'data-orvek-peek-host': '',
  role: 'dialog',
  sideOffset: 8,
  collisionPadding: 8,
  style: { [PEEK_ROOM_VAR]: 'var(--radix-popper-available-height)' } as CSSProperties,
}
