import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { useRef, useState } from 'react'
import { useHeaderShowsBlockMenu } from './header-button'
import { MenuButton } from './menu-button'
import { menuItemOf } from './menu-items'
import { collectBlockMenuRows } from './rows'

/** Asks the page as a press with the other mouse button would. Whoever shows a menu of its own takes the press over. */
function isMenuTakenOver(button: HTMLElement): boolean {
  const { left, bottom } = button.getBoundingClientRect()
  const press = { bubbles: true, cancelable: true, composed: true, button: 2, clientX: left, clientY: bottom }
  return !button.dispatchEvent(new MouseEvent('contextmenu', press))
}

export function BlockMenuButton() {
  const [items, setItems] = useState<readonly MenuItem[]>([])
  return (
    <MenuButton
      label="This block"
      title="This block"
      items={items}
      markers={{ 'data-block-menu-button': '' }}
      onPress={(button) => {
        if (isMenuTakenOver(button)) return false
        const rows = collectBlockMenuRows(button)
        setItems(rows.map(menuItemOf))
        return rows.length > 0
      }}
    />
  )
}

function HeaderSlot() {
  const header = useRef<Element>(null)
  const shows = useHeaderShowsBlockMenu(header)
  return (
    <span
      ref={(element) => {
        header.current = element?.closest('[data-block-header]') ?? null
      }}
      data-block-menu-slot=""
      className="contents"
    >
      {shows && <BlockMenuButton />}
    </span>
  )
}

/** For a view with a header of its own: the place of the menu's button in it. */
export const BlockMenuSlot = () => (useUnifiedBlocks() ? <HeaderSlot /> : null)
