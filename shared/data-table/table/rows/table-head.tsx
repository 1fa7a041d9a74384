/*
 * Draws the one row of column heads, with the box for the whole page before them and the actions
 * column after them where the table has these. The order of its cells has to match that of the
 * body and the `colgroup`.
 */
import { useTable } from '@quendal/data-table/model/table-model'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId } from '@quendal/data-table/rules/columns/read-column'
import { keepOneTabStop } from '@quendal/design-system/rows/row-stops'
import { Fragment, type RefObject } from 'react'
import { HeaderCell } from './header-cell'
import { useRowBasis } from './row-basis'
import { SelectPageBox } from './select-page-box'
import { useColumnValues } from './use-column-values'
import { walkHeads } from './walk-heads'

/**
 * `columns` must be the same list that the row basis holds, since `frozenCount` and the spacers
 * from there are applied to places in it.
 */
interface TableHeadProps {
  tableRef: RefObject<HTMLTableElement | null>
  columns: readonly TableColumn<unknown>[]
}

export function TableHead({ tableRef, columns }: TableHeadProps) {
  const { selection } = useTable()
  const { spacers, frozenCount, hasActions } = useRowBasis()
  // Held once for the whole row, so all heads share one store of counted values.
  const values = useColumnValues()
  // A side without left-out columns has width 0 and gets no cell, just as it gets no `col`.
  const spacer = (side: 'start' | 'end') =>
    spacers[side] > 0 && <th aria-hidden data-orvek-table-column-spacer={side} />
  return (
    <thead>
      <tr ref={keepOneTabStop} onKeyDown={walkHeads}>
        {selection.settings && (
          <th scope="col" data-orvek-table-selection-column="" data-orvek-frozen={frozenCount > 0 ? '' : undefined}>
            <SelectPageBox />
          </th>
        )}
        {columns.map((column, place) => (
          <Fragment key={columnId(column)}>
            {place === frozenCount && spacer('start')}
            <HeaderCell column={column} place={place} tableRef={tableRef} values={values} />
          </Fragment>
        ))}
        {spacer('end')}
        {hasActions && (
          <th scope="col" data-orvek-table-actions-column="">
            <span className="sr-only">Row actions</span>
          </th>
        )}
      </tr>
    </thead>
  )
}
