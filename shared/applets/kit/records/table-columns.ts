import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { ownValue } from '@quendal/kit/own-key'
import type { ReactNode } from 'react'
import type { AppletColumn } from '../../contract'
import { comparedAs, isLinkColumn } from './column-types'
import { itemsOf, type RowValues, valueText } from './value-text'

export interface RowsColumn<Row = RowValues> {
  /** The key of the source's column. */
  readonly field: string
  readonly label?: string
  /** Draws the cell in place of the value's text. */
  cell?(row: Row): ReactNode
  readonly sortable?: boolean
  /** False offers none. */
  readonly filter?: false
}

/** How the data table shows, sorts and filters the columns that an applet asks for. */
export function tableColumnsFor<Row extends RowValues>(
  specs: readonly (string | RowsColumn<Row>)[],
  columns: readonly AppletColumn[],
  rows: readonly Row[],
): TableColumn<Row>[] {
  return specs.map((spec) => {
    const {
      field,
      label,
      cell,
      sortable = true,
      filter,
    }: RowsColumn<Row> = typeof spec === 'string' ? { field: spec } : spec
    const column = columns.find(({ key }) => key === field)
    const valueIn = (row: Row) => ownValue(row, field)
    const textIn = (row: Row) => valueText(valueIn(row), column)
    const isMany = (column && isLinkColumn(column)) || rows.some((row) => Array.isArray(valueIn(row)))
    const type = isMany || !column ? undefined : comparedAs(column)
    const isChosen = isMany || column?.choices !== undefined
    const title = label ?? column?.label ?? field
    return {
      id: field,
      header: title,
      label: title,
      accessorFn: type ? valueIn : textIn,
      cell: cell ?? textIn,
      sortable,
      // A row with several values is found by each of them.
      ...(isMany && { filterValue: (row: Row) => itemsOf(valueIn(row)).map((item) => valueText(item, column)) }),
      ...(type === 'number' && { align: 'right' as const }),
      filter: filter === false ? filter : isChosen ? 'select' : (type ?? 'text'),
      ...(column?.choices && {
        filterOptions: column.choices.map((choice) => ({ value: choice.label, label: choice.label })),
      }),
    }
  })
}
