/*
 * Draws a dropdown menu from a tree of plain item objects, hung on an element the caller already
 * has in the page. The caller owns the open state: a request to close goes out through `onClose`,
 * and the menu is gone once `isOpen` turns false. At each level the items pass through `shown`,
 * then `Entry` draws either a plain item or a submenu of further entries.
 */
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuLabel,
  DropdownMenuSub,
  DropdownMenuSubContent,
  DropdownMenuSubTrigger,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { runReported } from '@quendal/design-system/press/run-reported'
import { clsx } from 'clsx'
import type { ComponentType, ReactNode } from 'react'
import { createPortal } from 'react-dom'

export interface AdvancedMenuItem {
  /**
   * Serves as the React key, so it must differ among siblings.
   */
  readonly key: string
  readonly label: string
  readonly icon?: ComponentType<{ className?: string }>
  /** A class that gives the icon its colour. */
  readonly iconColor?: string
  /**
   * The tooltip of a plain item, drawn as text as well when the item is disabled. A submenu's
   * trigger does not show it.
   */
  readonly description?: string
  readonly disabled?: boolean
  readonly hidden?: boolean
  /** The items of a submenu. */
  readonly children?: readonly AdvancedMenuItem[]
  /**
   * Not called for an item with a visible child, which opens its submenu instead.
   */
  action?(): unknown
}

interface PackageAdvancedMenuProps {
  isOpen: boolean
  onClose(): void
  items?: readonly AdvancedMenuItem[]
  title?: string
  anchorElement?: HTMLElement | null
}

/**
 * Missing children count as an empty list, so `Entry` can go by the length alone.
 */
const shown = (items: readonly AdvancedMenuItem[] = []) => items.filter(({ hidden }) => !hidden)

function iconOf({ icon: Icon, iconColor = 'text-muted-foreground' }: AdvancedMenuItem): ReactNode {
  return Icon && <Icon className={clsx('size-4 shrink-0', iconColor)} />
}

function Entry({ item }: { item: AdvancedMenuItem }) {
  const { key, label, description, disabled, action } = item
  // Only visible children make a submenu: one hidden child gives length 0, and the item stays a
  // plain one that runs its action.
  const inside = shown(item.children)
  if (inside.length > 0) {
    return (
      <DropdownMenuSub>
        <DropdownMenuSubTrigger disabled={disabled}>
          {iconOf(item)}
          {label}
        </DropdownMenuSubTrigger>
        <DropdownMenuSubContent>
          {inside.map((entry) => (
            <Entry key={entry.key} item={entry} />
          ))}
        </DropdownMenuSubContent>
      </DropdownMenuSub>
    )
  }
  return (
    <DropdownMenuItem
      disabled={disabled}
      title={description}
      data-menu-key={key}
      // Once the menu has closed: what the action opens would else lose the keyboard to it.
      onSelect={() => void setTimeout(() => runReported(() => action?.()))}
    >
      {iconOf(item)}
      <span className="flex min-w-0 flex-col">
        {label}
        {disabled && description && <span className="text-footnote text-muted-foreground">{description}</span>}
      </span>
    </DropdownMenuItem>
  )
}

/** A menu of any depth under an element that is already in the page. */
export function PackageAdvancedMenuImpl({ isOpen, onClose, items, title, anchorElement }: PackageAdvancedMenuProps) {
  if (!isOpen) return null
  // Read at each render while open, in viewport coordinates to suit the `fixed` span below.
  // Without an anchor all four values are 0, an empty box in the top left corner.
  const { left = 0, top = 0, width = 0, height = 0 } = anchorElement?.getBoundingClientRect() ?? {}
  // The span sits in `document.body` because a transformed ancestor would shift a fixed element.
  // `onOpenChange` passes on only a change to closed.
  return (
    <DropdownMenu open onOpenChange={(open) => open || onClose()} modal={false}>
      {createPortal(
        <DropdownMenuTrigger asChild>
          <span
            aria-hidden="true"
            data-package-advanced-menu-anchor=""
            className="pointer-events-none fixed"
            style={{ left, top, width, height }}
          />
        </DropdownMenuTrigger>,
        document.body,
      )}
      <DropdownMenuContent
        side="bottom"
        align="start"
        aria-label={title ?? 'Menu'}
        data-package-advanced-menu=""
        onCloseAutoFocus={(event) => {
          // The menu's trigger is the hidden span, so the default return of focus is stopped and
          // the anchor gets it instead.
          event.preventDefault()
          focusInPlace(anchorElement)
        }}
      >
        {title && <DropdownMenuLabel>{title}</DropdownMenuLabel>}
        {shown(items).map((item) => (
          <Entry key={item.key} item={item} />
        ))}
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
