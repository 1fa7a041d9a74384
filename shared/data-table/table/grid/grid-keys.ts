import type { EndDirection, GridController } from '@quendal/data-table/model/grid/grid-controller'
import type { CellGrid } from '@quendal/data-table/model/grid/use-cell-grid'
import { rowScroller } from '@quendal/data-table/table/row-window/body-view'
import { focusedElement } from '@quendal/design-system/focus/focus-moves'
import { isImeKey, isTabKey } from '@quendal/kit/keys'
import type { KeyboardEvent } from 'react'
import { cellKeyAction } from './cell-key-action'
import { cellAround, isForControl, isForField } from './event-place'

/** Does what the key means in a grid of cells. */
export function pressGridKey(controller: GridController, event: KeyboardEvent<HTMLElement>): void {
  const { currentTarget, target } = event
  const action = cellKeyAction(event, getComputedStyle(currentTarget).direction === 'rtl')
  if (!action) return
  const from = cellAround(target)
  // A button in a cell keeps the keys that press it.
  if (isForControl(target) && action.kind !== 'move' && action.kind !== 'extend') return
  switch (action.kind) {
    case 'move':
      // Without a selection, Tab leads out of the grid.
      if (event.key === 'Tab' && !controller.range) return
      controller.move(action.move, from)
      break
    case 'extend':
      controller.extend(action.move, from)
      break
    case 'selectAll':
      controller.selectAll()
      break
    case 'selectRow':
      controller.selectRow()
      break
    case 'selectColumn':
      controller.selectColumn()
      break
    case 'clearCell':
      // Each time would be a step back of its own.
      if (!event.repeat) void controller.clear()
      break
    case 'fillDown':
      void controller.fillDown()
      break
    case 'edit':
      // A held key edits one cell, and doesn't run down the column.
      if (event.repeat || (event.key === ' ' ? controller.pressSpace() : controller.edit(null))) break
      return
    case 'editSeeded':
      if (controller.edit(action.seed)) break
      return
    case 'escape':
      if (!controller.range) return
      controller.drop()
      break
    default:
      // The page hears of these by itself, also from places without cells.
      return
  }
  event.preventDefault()
}

/** Takes back the last change, or makes it again, where the key asks for that. */
export function pressUndoKey(controller: GridController, event: KeyboardEvent | globalThis.KeyboardEvent): void {
  const kind = cellKeyAction(event)?.kind
  if ((kind !== 'undo' && kind !== 'redo') || isImeKey(event)) return
  event.preventDefault()
  void controller[kind]()
}

const PAGE_KEYS: Readonly<Record<string, number>> = { PageDown: 1, PageUp: -1 }

/** Scrolls the rows by what is shown of them. The selection stays where it is. */
export function scrollPage(box: HTMLElement | null, event: KeyboardEvent<HTMLElement>): void {
  const way = PAGE_KEYS[event.key]
  const scroller = way && box ? rowScroller(box) : null
  if (!way || !box || !scroller || event.ctrlKey || event.metaKey || event.altKey || event.shiftKey) return
  event.preventDefault()
  const head = box.querySelector('thead')?.getBoundingClientRect().height ?? 0
  scroller.scrollBy({ top: way * (scroller.clientHeight - head) })
}

const FIELD_ENDS: Readonly<Record<string, EndDirection>> = { Enter: 'down', Escape: 'stay' }

/** A field that a host draws into a cell may close by such a key, and then leaves the keyboard nowhere. */
export function leaveHostField(grid: CellGrid, event: KeyboardEvent<HTMLElement>) {
  const { target, currentTarget, shiftKey, altKey } = event
  const isTab = isTabKey(event)
  const direction = isTab ? (shiftKey ? 'left' : 'right') : FIELD_ENDS[event.key]
  const address = grid.controller.range?.focus
  // Keys also rise from the filters of columns, which lie elsewhere in the page.
  const isInCells = target instanceof Element && currentTarget.contains(target)
  const isHosts = isInCells && !target.closest('[data-orvek-cell-editor]')
  if (!direction || !address || !isHosts || isImeKey(event) || !isForField(target)) return
  if (event.key === 'Enter' && (shiftKey || altKey)) return
  setTimeout(() => {
    if (!focusedElement()) grid.endEdit(direction, address, 'keyboard')
  })
}
