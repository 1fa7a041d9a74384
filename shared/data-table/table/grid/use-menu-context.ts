import { useTable } from '@quendal/data-table/model/table-model'
import { useRowBasis } from '@quendal/data-table/table/rows/row-basis'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import type { MouseEvent } from 'react'
import { CATCHER } from './event-place'
import { contextPayload, type PressedPlace, resolveMenuContext } from './menu-context'
import { pressedRow } from './pressed-row'
import { askForMenu } from './table-menu-event'

function placeOf(target: Element, hasSelection: boolean): PressedPlace {
  const head = target.closest<HTMLElement>('th[data-orvek-table-column-id]')
  if (head) return { level: 'column', columnId: head.dataset.orvekTableColumnId }
  const rowId = target.closest<HTMLElement>('tr[data-row-id]')?.dataset.rowId
  const cell = target.closest<HTMLElement>('td[data-orvek-table-column-id]')
  if (cell?.hasAttribute('data-orvek-cell-selected') && hasSelection) return { level: 'selection' }
  if (rowId === undefined) return { level: 'table' }
  const columnId = cell?.dataset.orvekTableColumnId
  return columnId === undefined ? { level: 'row', rowId } : { level: 'cell', rowId, columnId }
}

/** While the keyboard is in a spreadsheet, a key asks for the menu of its active cell. */
function pressedElement({ target, currentTarget }: MouseEvent<HTMLElement>): Element | null {
  if (!(target instanceof Element) || !currentTarget.contains(target)) return null
  return target.matches(CATCHER) ? currentTarget.querySelector('[data-orvek-cell-active="true"]') : target
}

/** Tells the page what lies beneath a press that asks for a menu. */
export function useMenuContext() {
  const table = useTable<unknown>()
  const { offers } = useRowBasis<unknown>()
  const { createDefaultMenuContext } = useOrvekDataTableHost()
  return (event: MouseEvent<HTMLElement>) => {
    const pressed = pressedElement(event)
    // A table within a row of this one has its own menus.
    if (!pressed || event.defaultPrevented) return
    const payload = contextPayload(table, placeOf(pressed, table.grid.controller.range !== undefined))
    if (!payload) return
    const context = resolveMenuContext(payload, table.settings.contextMenu, (place) =>
      createDefaultMenuContext?.(place, pressedRow(table, offers.get(), place)),
    )
    if (!context) return
    const { left, bottom } = pressed.getBoundingClientRect()
    const point = pressed === event.target ? event : { clientX: left, clientY: bottom }
    if (askForMenu(pressed, { context, payload, point })) event.preventDefault()
  }
}
