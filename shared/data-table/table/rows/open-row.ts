import type { TableBase } from '@quendal/data-table/table/core/table-model'
import { isRowPress } from '@quendal/design-system/rows/row-opening'
import type { MouseEvent } from 'react'

type Press = MouseEvent<HTMLElement>

export function openRow<Row>({ settings, rows, open }: TableBase<Row>, row: Row): void {
  if (settings.rowClick === 'none') return
  if (settings.onRowOpen) settings.onRowOpen(row)
  else open.setActiveId(rows.idOf(row))
}

export function pressRow<Row>(table: TableBase<Row>, row: Row, event: Press): void {
  if (isRowPress(event)) openRow(table, row)
}

export function doublePressRow<Row>(_table: TableBase<Row>, _row: Row, _event: Press): void {}

export function auxPressRow<Row>(_table: TableBase<Row>, _row: Row, _event: Press): void {}
