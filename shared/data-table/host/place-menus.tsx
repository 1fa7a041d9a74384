import { askForMenu, TABLE_MENU_EVENT, type TableMenuRequest } from '@quendal/data-table/table/grid/table-menu-event'
import type { TableContextMenuBoundaryProps } from '@quendal/design-system/table-contexts'
import { isEditableElement } from '@quendal/kit/editable'
import { clientLazy } from '@quendal/kit/lazy'
import { useEffect, useState } from 'react'
import type { MenuRequest } from './menu-at-point'
import { isMenu } from './place-menu'

const MenuAtPoint = clientLazy(async () => (await import('./menu-at-point')).MenuAtPoint)

/** Links, fields and selected text have menus of the system, with what only it can do. */
function isForSystem(pressed: EventTarget | null): boolean {
  if (!(pressed instanceof Element)) return true
  const selection = document.getSelection()
  return (
    pressed.closest('a[href]') !== null ||
    isEditableElement(pressed) ||
    (selection?.isCollapsed === false && selection.containsNode(pressed, true))
  )
}

/** Shows the menus that tables of the page ask for. */
export function PlaceMenus() {
  const [request, setRequest] = useState<MenuRequest>()
  useEffect(() => {
    function show(event: Event) {
      if (event.defaultPrevented || isForSystem(event.target)) return
      const { context, point } = (event as CustomEvent<TableMenuRequest>).detail
      if (!isMenu(context)) return
      event.preventDefault()
      setRequest({ menu: context, clientX: point.clientX, clientY: point.clientY })
    }
    // Tables also lie in dialogs, which are drawn elsewhere in the page.
    document.addEventListener(TABLE_MENU_EVENT, show)
    return () => document.removeEventListener(TABLE_MENU_EVENT, show)
  }, [])
  return request && <MenuAtPoint request={request} />
}

/** Around the groups of an answer, which are no rows of a table. */
export function GroupMenus({ sections, children }: TableContextMenuBoundaryProps) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it hears the requests for menus of the groups inside.
    <div
      className="contents"
      onContextMenu={(event) => {
        const pressed = event.target as HTMLElement
        const rowId = pressed.closest<HTMLElement>('[data-orvek-drill-node]')?.dataset.orvekDrillNode
        const tableId = pressed.closest<HTMLElement>('[data-orvek-drill-table-id]')?.dataset.orvekDrillTableId
        if (event.defaultPrevented || rowId === undefined || tableId === undefined) return
        const offered = sections({ tableId, rowId })
        const context = { sections: offered.map(({ title, ...section }) => ({ label: title, ...section })) }
        if (offered.length > 0 && askForMenu(pressed, { context, point: event })) event.preventDefault()
      }}
    >
      {children}
    </div>
  )
}
