import { EllipsisGlyph } from '@quendal/icons/glyphs'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { AdvancedMenu } from '@quendal/rich-content/blocks/app-bindings/menus'
import { useBlockMenuOverflowRows } from '@quendal/rich-content/blocks/menu/overflow-rows'
import { useMenuPress } from '@quendal/rich-content/blocks/menu/use-menu-press'
import { HeaderIconButton } from './header-icon-button'
import { OwnPresses } from './own-presses'

/** The button that opens the actions of a piece of code, with those of the blocks around it. */
export function CodeMenu({ label, items }: { label: string; items: readonly MenuItem[] }) {
  const { rows, collect } = useBlockMenuOverflowRows()
  const { isOpen, anchorElement, menuProps, notePointerDown, press } = useMenuPress((button) => {
    collect(button, items)
    return true
  })
  return (
    <OwnPresses onPointerDownCapture={notePointerDown}>
      <HeaderIconButton label={label} icon={<EllipsisGlyph />} menuOpen={isOpen} onClick={press} />
      {isOpen && (
        <AdvancedMenu
          {...menuProps}
          anchorElement={anchorElement}
          items={[...items, ...rows]}
          title="Code actions"
          position="bottom-right"
          width="260px"
          maxWidth="300px"
        />
      )}
    </OwnPresses>
  )
}
