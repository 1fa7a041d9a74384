/*
 * Puts the menu look on context menus: the rows come from the shared factory over Radix's
 * ContextMenu, and the panels wrap the design system's own content parts.
 */
import {
  ContextMenuContent,
  type ContextMenuContentProps,
  ContextMenuSub,
  ContextMenuSubContent,
} from '@quendal/design-system/context-menu'
import { ContextMenu as Primitive } from 'radix-ui'
import type { ComponentProps } from 'react'
import { type PanelLook, panelMarks } from './classes'
import type { SubPanelLook } from './dropdown'
import { makeMenuLookParts } from './make-parts'

export const {
  Item: MenuLookContextItem,
  SubTrigger: MenuLookContextSubTrigger,
  CheckboxItem: MenuLookContextCheckboxItem,
  Label: MenuLookContextLabel,
  Separator: MenuLookContextSeparator,
} = makeMenuLookParts(Primitive, 'context-menu')

export const MenuLookContextSub = ContextMenuSub

/**
 * The order of the spreads matters. A caller may override the width, but the look's marks come
 * last and can't be replaced.
 */
export function MenuLookContextContent({ size, density, ...props }: ContextMenuContentProps & PanelLook) {
  return <ContextMenuContent width="content" {...props} {...panelMarks('context', { size, density })} />
}

export function MenuLookContextSubContent({
  size,
  density,
  fit = 'menu',
  ...props
}: ComponentProps<typeof ContextMenuSubContent> & SubPanelLook) {
  // The fit stands before the caller's props, so a data-fit passed directly wins over it.
  return (
    <ContextMenuSubContent width="content" data-fit={fit} {...props} {...panelMarks('context', { size, density })} />
  )
}
