/*
 * Sets up the named parts of the context menu: roots that share their open state through a
 * context, Radix parts passed on as they are, and rows built by `makePlainRows`.
 */
import { createOverlayRoot, overlayRootContext } from '@quendal/design-system/layers/overlay-root'
import { makePlainRows } from '@quendal/design-system/menu-parts/plain-rows'
import { ContextMenu as Primitive } from 'radix-ui'

export const ContextMenuRootContext = overlayRootContext('context-menu')
/**
 * A submenu has a context apart from the main menu's, so that its panel, nested in the main one,
 * reads its own state and not its parent's.
 */
export const ContextMenuSubContext = overlayRootContext('context-submenu')

/** Modal unless told otherwise. Its scroll lock adds a style element, which a strict content policy refuses. */
export const ContextMenu = createOverlayRoot(ContextMenuRootContext, Primitive.Root)
export const ContextMenuSub = createOverlayRoot(ContextMenuSubContext, Primitive.Sub)
export const ContextMenuTrigger = Primitive.Trigger
export const ContextMenuGroup = Primitive.Group
export const ContextMenuPortal = Primitive.Portal
export const ContextMenuRadioGroup = Primitive.RadioGroup

export const {
  Item: ContextMenuItem,
  CheckboxItem: ContextMenuCheckboxItem,
  RadioItem: ContextMenuRadioItem,
  SubTrigger: ContextMenuSubTrigger,
  Label: ContextMenuLabel,
  Separator: ContextMenuSeparator,
  Shortcut: ContextMenuShortcut,
} = makePlainRows(Primitive, 'context-menu', 'text-muted-foreground')
