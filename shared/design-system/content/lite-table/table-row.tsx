/*
 * Draws one row of the table form: a cell for the checkbox where rows can be checked, one for each
 * drawn column, and an end cell for actions or copy. Whether the first and last exist depends on
 * `parts` and not on the row, so the cells of all rows line up.
 */
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { valueIn } from '@quendal/design-system/rows/column-value'
import { TABLE_PART_ATTRS } from '@quendal/design-system/table'
import { hasLongUnbrokenRun } from '@quendal/kit/format'
import { memo } from 'react'
import { CellContent } from './cell-content'
import { liteCellText } from './cell-text'
import { hasEndCell, type LiteRowProps } from './parts'
import { RowCheckbox, RowEnd, rowProps } from './row-parts'

/**
 * Passed to `hasLongUnbrokenRun`; where that says yes, the cell may break inside a word and keeps
 * a minimum width.
 */
const LONGEST_WORD = 24

function TableRow<Row>(own: LiteRowProps<Row>) {
  const { row, index, href, parts } = own
  return (
    <tr
      data-slot={TABLE_PART_ATTRS.bodyRow}
      data-stripe={flag(own.isStriped)}
      aria-selected={own.isSelected}
      {...rowProps(own)}
    >
      {parts.toggle && (
        <td data-lite-cell-no-open="">
          <RowCheckbox {...own} />
        </td>
      )}
      {parts.drawn.map(({ id, column }, place) => {
        // The column's value as text, even where the caller's `cell` draws something else. It
        // serves the tooltip and the test for long words.
        const text = liteCellText(valueIn(column, row))
        return (
          <td
            key={id}
            data-align={column.align}
            data-mac-numeric={flag(column.align === 'right')}
            data-lite-cell-no-open={flag(column.opensRow === false)}
            title={(parts.cells === 'truncate' && text) || undefined}
            className={cn(
              column.mobileHidden && 'max-md:hidden',
              // Elsewhere it would squeeze short words for the sake of wide columns.
              hasLongUnbrokenRun(text, LONGEST_WORD) && 'wrap-anywhere min-w-40',
              column.className,
            )}
          >
            <CellContent column={column} row={row} index={index} rowHref={place === 0 ? href : undefined} />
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

/**
 * `memo` loses the type parameter, so the cast brings `Row` back.
 */
export const LiteTableRow = memo(TableRow) as typeof TableRow
