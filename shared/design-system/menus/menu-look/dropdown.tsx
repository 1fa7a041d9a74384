/*
 * Puts the menu look on dropdown menus. Rows come from the shared factory, and panels wrap the
 * design system's dropdown content with a solid surface and the look's marks. A panel given a
 * label for further rows also wraps its children in a scrolling viewport with a button.
 */
import type { Word } from '@quendal/design-system/attributes'
import {
  DropdownMenuContent,
  type DropdownMenuContentProps,
  DropdownMenuSub,
  DropdownMenuSubContent,
} from '@quendal/design-system/dropdown-menu'
import { Menu } from 'radix-ui/internal'
import type { ComponentProps } from 'react'
import { type PanelLook, panelMarks } from './classes'
import { makeMenuLookParts } from './make-parts'
import { MenuLookMoreBelow } from './more-below'

/**
 * These rows are made from Radix's base Menu, on which its DropdownMenu is built, so they need a
 * Menu root above them.
 */
export const {
  Item: MenuLookDropdownItem,
  SubTrigger: MenuLookDropdownSubTrigger,
  CheckboxItem: MenuLookDropdownCheckboxItem,
  Label: MenuLookDropdownLabel,
  Separator: MenuLookDropdownSeparator,
} = makeMenuLookParts(Menu, 'dropdown-menu')

export const MenuLookDropdownSub = DropdownMenuSub

interface ContentProps extends DropdownMenuContentProps, PanelLook {
  /** Gives the panel a button that says when more rows lie below. */
  moreBelowLabel?: string
  /**
   * Has an effect only together with moreBelowLabel, which is what brings the button.
   */
  moreBelowGlyphOnly?: boolean
}

export function MenuLookDropdownContent({
  size,
  density,
  moreBelowLabel,
  moreBelowGlyphOnly,
  children,
  ...props
}: ContentProps) {
  // An empty label counts as none: the children are then drawn directly and data-overflow is not
  // set. The look's marks are spread last, so they win over the caller's props.
  return (
    <DropdownMenuContent
      width="content"
      surface="solid"
      data-overflow={moreBelowLabel ? 'declared' : undefined}
      {...props}
      {...panelMarks('dropdown', { size, density })}
    >
      {moreBelowLabel ? (
        <MenuLookMoreBelow label={moreBelowLabel} glyphOnly={moreBelowGlyphOnly}>
          {children}
        </MenuLookMoreBelow>
      ) : (
        children
      )}
    </DropdownMenuContent>
  )
}

/**
 * The context menu's sub panels share this type, and both default fit to "menu".
 */
export interface SubPanelLook extends PanelLook {
  fit?: Word<'menu' | 'content'>
}

export function MenuLookDropdownSubContent({
  size,
  density,
  fit = 'menu',
  ...props
}: ComponentProps<typeof DropdownMenuSubContent> & SubPanelLook) {
  return (
    <DropdownMenuSubContent
      width="content"
      surface="solid"
      data-fit={fit}
      {...props}
      {...panelMarks('dropdown', { size, density })}
    />
  )
}
