/*
 * Builds the rows of the dropdown on Radix's bare menu. `makePlainRows` makes the set once for the
 * module; the item alone is wrapped, to turn its extra props into attributes and classes, while
 * the other rows and the grouping parts are passed on unchanged.
 */
import { cn } from '@quendal/design-system/cn'
import { makePlainRows } from '@quendal/design-system/menu-parts/plain-rows'
import { Menu } from 'radix-ui/internal'
import type { ComponentProps } from 'react'

const rows = makePlainRows(Menu, 'dropdown-menu', 'font-medium text-foreground')

export interface DropdownMenuItemProps extends ComponentProps<typeof rows.Item> {
  tone?: string
  size?: string
  /** The row is the present choice. */
  current?: boolean
  mono?: boolean
  muted?: boolean
}

/**
 * A false `current` becomes undefined, which leaves `aria-current` out instead of writing "false".
 */
export function DropdownMenuItem({ tone, size, current, mono, muted, className, ...props }: DropdownMenuItemProps) {
  return (
    <rows.Item
      data-tone={tone}
      data-size={size}
      aria-current={current || undefined}
      className={cn(mono && 'font-mono', muted && 'not-data-disabled:text-muted-foreground', className)}
      {...props}
    />
  )
}

export const {
  CheckboxItem: DropdownMenuCheckboxItem,
  RadioItem: DropdownMenuRadioItem,
  SubTrigger: DropdownMenuSubTrigger,
  Label: DropdownMenuLabel,
  Separator: DropdownMenuSeparator,
  Shortcut: DropdownMenuShortcut,
} = rows

export const DropdownMenuGroup = Menu.Group
export const DropdownMenuPortal = Menu.Portal
export const DropdownMenuRadioGroup = Menu.RadioGroup
