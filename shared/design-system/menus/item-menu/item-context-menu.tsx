import { ContextMenu, ContextMenuTrigger } from '@quendal/design-system/context-menu'
import {
  MenuLookContextCheckboxItem,
  MenuLookContextContent,
  MenuLookContextItem,
  MenuLookContextLabel,
  MenuLookContextSeparator,
  MenuLookContextSub,
  MenuLookContextSubContent,
  MenuLookContextSubTrigger,
} from '@quendal/design-system/menu-look/context'
import { type SyntheticEvent, use, useRef, useState } from 'react'
import { type ItemContextMenuProps, ItemMenuHostContext } from './host'
import { type DrawnMenu, type LookFamily, MenuHeader, MenuSections } from './menu-sections'
import { OpenMenu, tellMenuFailure } from './open-menu'
import { runMenuCommand } from './run-entries'

const parts: LookFamily = {
  Item: MenuLookContextItem,
  CheckboxItem: MenuLookContextCheckboxItem,
  Label: MenuLookContextLabel,
  Separator: MenuLookContextSeparator,
  Sub: MenuLookContextSub,
  SubTrigger: MenuLookContextSubTrigger,
  SubContent: MenuLookContextSubContent,
}

/** The item menu on a secondary press, or a long one. */
export function ItemContextMenu(props: ItemContextMenuProps) {
  const host = use(ItemMenuHostContext)
  if (props.enabled === false) return props.children
  return host?.ContextMenu && host.handles?.(props) !== false ? (
    <host.ContextMenu {...props} />
  ) : (
    <BuiltInForm {...props} />
  )
}

/** Read by the code that runs stored pages. */
ItemContextMenu.lazyDataProps = ['config']

function BuiltInForm({ config, children, resolveItemOnOpen, onOpenChange, onCloseAutoFocus }: ItemContextMenuProps) {
  const toastPromise = use(ItemMenuHostContext)?.toastPromise
  const [opening, setOpening] = useState<{ config?: ItemContextMenuProps['config'] }>()
  const pressed = useRef<Element>(null)
  // At pointer-down too: a finger's long press opens the menu without a context-menu event.
  const rememberPressed = ({ target }: SyntheticEvent) => (pressed.current = target as Element)

  // Once a finger has opened the menu by resting, and is lifted, the engine sends a secondary press. It would move the focus to
  // what lies there, and so close the menu. Every other press has closed it before it comes here.
  const keepFocusInMenu = (event: SyntheticEvent) => opening && event.preventDefault()

  function setOpen(open: boolean) {
    try {
      setOpening(open ? { config: resolveItemOnOpen?.(pressed.current)?.config } : undefined)
    } catch (error) {
      return tellMenuFailure(error)
    }
    onOpenChange?.(open)
  }

  const menu: DrawnMenu = {
    parts,
    close: () => setOpen(false),
    reportChoice() {},
    runCommand: (entry) => runMenuCommand(entry, toastPromise),
  }
  return (
    <ContextMenu modal={false} open={opening !== undefined} onOpenChange={setOpen}>
      <ContextMenuTrigger
        asChild
        onPointerDownCapture={rememberPressed}
        onContextMenuCapture={rememberPressed}
        onMouseDownCapture={keepFocusInMenu}
      >
        {children}
      </ContextMenuTrigger>
      {opening && (
        <OpenMenu config={opening.config ?? config} close={menu.close}>
          {({ header, sections, labels }) => (
            <MenuLookContextContent
              data-labels={labels}
              collisionPadding={8}
              onCloseAutoFocus={onCloseAutoFocus}
              onClick={(event) => event.stopPropagation()}
            >
              <MenuHeader header={header} menu={menu} />
              <MenuSections sections={sections} menu={menu} besideFields={false} />
            </MenuLookContextContent>
          )}
        </OpenMenu>
      )}
    </ContextMenu>
  )
}
