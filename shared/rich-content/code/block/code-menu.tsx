import { EllipsisGlyph } from '@quendal/icons/glyphs'
import type { MenuItem } from '../../app-bindings/app-record'
import { AdvancedMenu, useAdvancedMenu } from '../../app-bindings/menus'
import { useBlockMenuOverflowRows } from '../../block-menu/overflow-rows'
import { HeaderIconButton } from './header-icon-button'
import { OwnPresses } from './own-presses'

/** The button that opens the actions of a piece of code, with those of the blocks around it. */
export function CodeMenu({ label, items }: { label: string; items: readonly MenuItem[] }) {
  const { isOpen, open, anchorElement, menuProps } = useAdvancedMenu()
  const { rows, collect } = useBlockMenuOverflowRows()
  return (
    <OwnPresses>
      <HeaderIconButton
        label={label}
        icon={<EllipsisGlyph />}
        onClick={({ currentTarget }) => {
          collect(currentTarget, items)
          open(currentTarget)
        }}
      />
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
