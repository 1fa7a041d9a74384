import {
  ChevronDownGlyph,
  ChevronUpGlyph,
  MapGlyph,
  PencilGlyph,
  RotateCcwGlyph,
  WrapTextGlyph,
} from '@quendal/icons/glyphs'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import type { BlockView } from './use-block-view'

const tintWhen = (on: boolean) => (on ? 'text-primary' : undefined)

/** The rows of a block's menu that change how it shows its text. */
export function viewRowsOf(view: BlockView, isPhone: boolean, reset: () => void): MenuItem[] {
  const { canFold, isFolded, isEditing, wraps, hasMinimap } = view
  const rows: MenuItem[] = [
    {
      key: 'collapse',
      label: isFolded ? 'Expand code' : 'Collapse code',
      category: 'View',
      icon: isFolded ? ChevronDownGlyph : ChevronUpGlyph,
      // Elsewhere the header has a button for it.
      hidden: !isPhone || !canFold,
      action: view.toggleFold,
    },
    {
      key: 'wrap',
      label: wraps ? 'Disable word wrap' : 'Enable word wrap',
      category: 'View',
      icon: WrapTextGlyph,
      iconColor: tintWhen(wraps),
      action: view.toggleWrap,
    },
    {
      key: 'minimap',
      label: hasMinimap ? 'Hide minimap' : 'Show minimap',
      category: 'View',
      icon: MapGlyph,
      iconColor: tintWhen(isEditing && hasMinimap),
      hidden: !isEditing,
      action: view.toggleMinimap,
    },
    {
      key: 'format',
      label: 'Format code',
      category: 'Edit',
      description: 'Shift+Alt+F',
      icon: PencilGlyph,
      hidden: !isEditing,
      action: view.requestFormat,
    },
    {
      key: 'reset',
      label: 'Reset to original',
      category: 'Edit',
      icon: RotateCcwGlyph,
      hidden: !isEditing,
      action: reset,
    },
  ]
  return rows.map((row) => ({ showToast: false, ...row }))
}
