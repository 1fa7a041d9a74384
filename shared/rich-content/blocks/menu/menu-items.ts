import { EllipsisGlyph } from '@quendal/icons/glyphs'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import type { BlockMenuRow } from './rows'

export const menuItemOf = ({ id, label, icon = EllipsisGlyph, disabled, reason, run }: BlockMenuRow): MenuItem => ({
  key: id,
  label,
  icon,
  action: run,
  ...(disabled && { disabled }),
  ...(reason && { description: reason }),
})

/** Of the menus that open from a block. */
export const BLOCK_MENU_PLACE = { position: 'bottom-right', width: '260px', maxWidth: '300px' } as const
