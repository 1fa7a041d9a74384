/*
 * Renders a list of menu rows, each either a plain action or a parent whose nested list unfolds in
 * place below it. Nested lists come from the component rendering itself with the same icon
 * renderer and the same `onDone`, so a choice at any depth closes the whole menu. Each list keeps
 * its own open row.
 */
import type { HeaderMenuItem } from '@quendal/data-table/rules/columns/column'
import { Button } from '@quendal/design-system/control-button'
import { Separator } from '@quendal/design-system/separator'
import type { TableMenuIcon } from '@quendal/design-system/table-contexts'
import { ChevronRightGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'

interface HeaderMenuItemsProps {
  items: readonly HeaderMenuItem[]
  MenuIcon?: TableMenuIcon
  /** An item was chosen, and the menu is to close. */
  onDone(): void
}

/** The host's own items in a header's menu. Of those that hold others, one is open at a time. */
export function HeaderMenuItems({ items, MenuIcon, onDone }: HeaderMenuItemsProps) {
  // Holds one id rather than a set, so opening a second parent folds the first.
  const [openId, setOpenId] = useState<string>()
  return (
    <ul className="flex flex-col">
      {items.map((item) => {
        const { id, label, icon, shortcut, disabledReason, submenu } = item
        // This is undefined for an item without a submenu, but an empty submenu still counts as
        // one and its row toggles.
        const isOpen = submenu && openId === id
        const choose = () => {
          if (submenu) {
            setOpenId(isOpen ? undefined : id)
            return
          }
          // The menu is told to close before the item's own action runs. A parent row returned
          // above, so it neither closes the menu nor calls `onSelect`.
          onDone()
          item.onSelect?.()
        }
        return (
          <li key={id} data-orvek-header-menu-row={id}>
            {item.separatorBefore && <Separator className="my-1" />}
            <Button
              variant="quiet"
              tone={item.destructive ? 'destructive' : undefined}
              placement="row"
              data-row-size="menu"
              data-row-inset="tight"
              data-orvek-header-menu-item={id}
              icon={icon && MenuIcon ? <MenuIcon name={icon} /> : undefined}
              iconEnd={submenu && <ChevronRightGlyph aria-hidden className={isOpen ? 'rotate-90' : 'rtl:rotate-180'} />}
              meta={shortcut}
              aria-expanded={submenu && Boolean(isOpen)}
              disabledReason={disabledReason}
              title={disabledReason}
              onClick={choose}
            >
              {label}
            </Button>
            {isOpen && (
              <div className="ps-4">
                <HeaderMenuItems items={submenu} MenuIcon={MenuIcon} onDone={onDone} />
              </div>
            )}
          </li>
        )
      })}
    </ul>
  )
}
