import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { TABLE_PART_ATTRS } from '@quendal/design-system/table'
import { hasLongUnbrokenRun } from '@quendal/kit/format'
import { memo } from 'react'
import { CellContent } from './cell-content'
import { liteCellText } from './cell-text'
import { valueIn } from './columns'
import { hasEndCell } from './parts'
import { type LiteRowProps, RowCheckbox, RowEnd, rowProps } from './row-parts'

const LONGEST_WORD = 24

function TableRow<Row>(own: LiteRowProps<Row>) {
  const { row, index, parts } = own
  const { getRowHref, selectedKey, selection, cells } = parts.props
  return (
    <tr
      data-slot={TABLE_PART_ATTRS.bodyRow}
      data-stripe={flag(index % 2 === 1)}
      aria-selected={selectedKey === undefined ? undefined : selectedKey === parts.props.getRowId(row)}
      {...rowProps(own)}
    >
      {selection && (
        <td data-lite-cell-no-open="">
          <RowCheckbox {...own} />
        </td>
      )}
      {parts.drawn.map(({ id, column }, place) => {
        const text = liteCellText(valueIn(column, row))
        return (
          <td
            key={id}
            data-align={column.align}
            data-mac-numeric={flag(column.align === 'right')}
            data-lite-cell-no-open={flag(column.opensRow === false)}
            title={(cells === 'truncate' && text) || undefined}
            className={cn(
              column.mobileHidden && 'max-md:hidden',
              // Elsewhere it would squeeze short words for the sake of wide columns.
              hasLongUnbrokenRun(text, LONGEST_WORD) && 'wrap-anywhere min-w-40',
              column.className,
            )}
          >
            <CellContent
              column={column}
              row={row}
              index={index}
              rowHref={place === 0 ? getRowHref?.(row) : undefined}
            />
          </td>
        )
      })}
      {hasEndCell(parts) && (
        <td data-lite-list-copy="">
          <RowEnd {...own} />
        </td>
      )}
    </tr>
  )
}

/** Drawn anew only with its table, and not when the keyboard moves to another row. */
export const LiteTableRow = memo(TableRow) as typeof TableRow
