/*
 * Draws the rows of a summary table, or placeholders in the same columns while it loads. The
 * header cells set the widths, because the table has a fixed layout, and long texts are cut
 * instead of widening a column. A row with an address is one link to a keyboard or a screen
 * reader, but can be pressed in any of its cells.
 */
import { cn } from '@quendal/design-system/cn'
import { drawable } from '@quendal/design-system/configuration/value-summary'
import { HostLink } from '@quendal/design-system/links'
import { Skeleton } from '@quendal/design-system/loaders/skeleton'
import { Table, TableBody, TableCell, TableHead, TableHeader, TableRow } from '@quendal/design-system/table'
import { ownValue } from '@quendal/kit/own-value'
import type { SummaryTable } from './body'
import { Mark } from './mark'

type Column = SummaryTable['columns'][number]

const alignClass = ({ align }: Column) => align === 'end' && 'text-end'

export function SummaryTableBody({
  body,
  limit,
  loadingRows,
}: {
  body: SummaryTable
  limit: number
  /**
   * When given, even as 0, it replaces the rows by that many placeholders, and both rows and limit
   * are ignored.
   */
  loadingRows?: number
}) {
  // The heights h-7 and h-9 set below, 28 and 36 pixels, are also what the estimated card height
  // counts with: three rows make 28 + 3 * 36 = 136. Change them together.
  const { columns, rows } = body
  return (
    <Table size="sm" wrap={false} data-summary-card-table="" className="table-fixed">
      <TableHeader>
        <TableRow flat>
          {columns.map((column, index) => (
            <TableHead
              key={column.key}
              scope="col"
              width={column.width}
              className={cn('h-7 truncate px-0 text-footnote', index > 0 && 'ps-3', alignClass(column))}
            >
              {column.label}
            </TableHead>
          ))}
        </TableRow>
      </TableHeader>
      <TableBody>
        {loadingRows === undefined
          ? rows.slice(0, limit).map((row) => <Row key={row.key} row={row} columns={columns} />)
          : Array.from({ length: loadingRows }, (_, row) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: placeholders are all alike.
              <TableRow key={row} flat data-summary-card-row="" data-summary-card-row-loading="">
                {columns.map((column, index) => (
                  <TableCell key={column.key} className={cn('h-9 px-0 py-0', index > 0 && 'ps-3')}>
                    <Skeleton shape="caption" width="3/4" />
                  </TableCell>
                ))}
              </TableRow>
            ))}
      </TableBody>
    </Table>
  )
}

/**
 * The first cell carries the mark and the real link, named by label if there is one and otherwise
 * by its content. The further links are hidden and out of the tab order, so that a row isn't
 * announced or focused once for each column.
 */
function Row({ row, columns }: { row: SummaryTable['rows'][number]; columns: readonly Column[] }) {
  const { href, label, mark, cells } = row
  return (
    <TableRow flat={!href} data-summary-card-row="">
      {columns.map((column, index) => {
        // Only the row's own members count. A plain cells[column.key] would find the inherited
        // function for a column named "constructor".
        const content = drawable(ownValue(cells, column.key))
        const isFirst = index === 0
        // The cell must be relative, since the link that fills it is placed by inset-0 and would
        // otherwise spread over some outer element.
        return (
          <TableCell key={column.key} className={cn('relative h-9 px-0 py-0', !isFirst && 'ps-3', alignClass(column))}>
            <div data-summary-card-cut="" className="orvek-summary-line">
              {isFirst && <Mark mark={mark} />}
              {isFirst && href ? (
                <HostLink href={href} aria-label={label} title={label} className="orvek-summary-row-link">
                  {content}
                </HostLink>
              ) : (
                content
              )}
            </div>
            {/* This engine stretches no link over a row, only over a cell. So each cell has one, for the pointer alone. */}
            {!isFirst && href && <HostLink href={href} aria-hidden tabIndex={-1} className="absolute inset-0" />}
          </TableCell>
        )
      })}
    </TableRow>
  )
}
