import type { CellAddress } from '@quendal/data-table/rules/cells/cell-patch'
import { isEditableElement } from '@quendal/kit/editable'

export const CATCHER = '[data-orvek-type-catcher]'

const CONTROLS = [
  'a, button, input, select, textarea, label, [contenteditable=true]',
  '[role=button], [role=checkbox], [role=switch], [role=combobox], [data-orvek-cell-control]',
].join()

/** The cell of the grid that the element lies in. */
export function cellAround(target: EventTarget | null): CellAddress | undefined {
  const cell = target instanceof Element ? target.closest<HTMLElement>('[data-orvek-cell-col]') : null
  const { orvekCellRow: rowId, orvekCellCol: fieldName } = cell?.dataset ?? {}
  return rowId === undefined || fieldName === undefined ? undefined : { rowId, fieldName }
}

/** The event is for something in the cell, and not for the cell. */
export function isForControl(target: EventTarget | null): boolean {
  return target instanceof Element && !target.matches(CATCHER) && target.closest(CONTROLS) !== null
}

/** The event is for a text that somebody writes, or for an open editor. */
export function isForField(target: EventTarget | null): boolean {
  if (!(target instanceof Element) || target.matches(CATCHER)) return false
  return (
    isEditableElement(target) ||
    target.closest('[data-orvek-cell-editor=open], [data-orvek-cell-editor=panel]') !== null
  )
}
