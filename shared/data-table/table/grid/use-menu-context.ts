import { useTable } from '@quendal/data-table/table/core/table-model'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import type { MouseEvent } from 'react'
import { contextPayload, type PressedPlace, resolveMenuContext } from './menu-context'

/**
 * Sent from the pressed element before the browser opens its menu. Its detail has the `context` of the place and the
 * `payload` that it was made from. Whoever shows a menu of its own cancels it.
 */
export const TABLE_MENU_EVENT = 'orvek-table-menu'

function placeOf(target: Element, hasSelection: boolean): PressedPlace {
  const head = target.closest<HTMLElement>('th[data-orvek-table-column-id]')
  if (head) return { level: 'column', columnId: head.dataset.orvekTableColumnId }
  const rowId = target.closest<HTMLElement>('tr[data-row-id]')?.dataset.rowId
  const cell = target.closest<HTMLElement>('td[data-orvek-table-column-id]')
  if (cell?.hasAttribute('data-orvek-cell-selected') && hasSelection) return { level: 'selection' }
  if (rowId === undefined) return { level: 'table' }
  const columnId = cell?.dataset.orvekCellCol
  return columnId === undefined ? { level: 'row', rowId } : { level: 'cell', rowId, columnId }
}

/** Tells the page what lies beneath a press that asks for a menu. */
export function useMenuContext() {
  const table = useTable<unknown>()
  const { createDefaultMenuContext } = useOrvekDataTableHost()
  return (event: MouseEvent<HTMLElement>) => {
    const { target } = event
    if (!(target instanceof Element) || !event.currentTarget.contains(target)) return
    const payload = contextPayload(table, placeOf(target, table.grid.controller.range !== undefined))
    const context = payload && resolveMenuContext(payload, table.settings.contextMenu, createDefaultMenuContext)
    if (!context) return
    const told = new CustomEvent(TABLE_MENU_EVENT, { bubbles: true, cancelable: true, detail: { context, payload } })
    if (!target.dispatchEvent(told)) event.preventDefault()
  }
}
