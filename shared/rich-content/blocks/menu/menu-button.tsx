import { Button } from '@quendal/design-system/control-button'
import { EllipsisGlyph } from '@quendal/icons/glyphs'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { AdvancedMenu } from '@quendal/rich-content/blocks/app-bindings/menus'
import { BLOCK_MENU_PLACE } from './menu-items'
import { useMenuPress } from './use-menu-press'

interface MenuButtonProps {
  label: string
  /** Of the menu. */
  title: string
  items: readonly MenuItem[]
  markers: Readonly<Record<`data-${string}`, string>>
  /** Says whether the menu opens. */
  onPress(button: HTMLElement): boolean
}

/** Opens a menu. Presses on it and on the menu are not meant for the block around. */
export function MenuButton({ label, title, items, markers, onPress }: MenuButtonProps) {
  const { isOpen, anchorElement, menuProps, notePointerDown, press } = useMenuPress(onPress)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: It offers nothing to press itself.
    // biome-ignore lint/a11y/useKeyWithClickEvents: The same.
    <span
      {...markers}
      className="inline-flex"
      onPointerDownCapture={notePointerDown}
      onClick={(event) => event.stopPropagation()}
    >
      <Button
        variant="quiet"
        icon={<EllipsisGlyph />}
        aria-label={label}
        title={label}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={press}
      />
      {isOpen && items.length > 0 && (
        <AdvancedMenu {...menuProps} {...BLOCK_MENU_PLACE} anchorElement={anchorElement} items={items} title={title} />
      )}
    </span>
  )
}
