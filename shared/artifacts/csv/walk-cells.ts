import { isImeKey } from '@quendal/kit/keys'
import type { KeyboardEvent } from 'react'

const STEPS: Readonly<Record<string, readonly [down: number, across: number]>> = {
  ArrowDown: [1, 0],
  ArrowUp: [-1, 0],
  ArrowRight: [0, 1],
  ArrowLeft: [0, -1],
}

/** The pencils of a grid are one stop of the Tab key; the arrows walk from one to the next. */
export function walkCells(event: KeyboardEvent<HTMLTableElement>): void {
  const step = STEPS[event.key]
  const pencil = event.target instanceof HTMLElement ? event.target.closest('[data-edit-cell]') : null
  const cell = pencil?.closest('td')
  const row = cell?.parentElement
  if (!step || !cell || !(row instanceof HTMLTableRowElement) || isImeKey(event)) return
  event.preventDefault()
  const isRtl = getComputedStyle(row).direction === 'rtl'
  const rows = event.currentTarget.rows
  const next = rows[row.rowIndex + step[0]]?.cells[cell.cellIndex + (isRtl ? -step[1] : step[1])]
  next?.querySelector<HTMLElement>('[data-edit-cell]')?.focus()
}
