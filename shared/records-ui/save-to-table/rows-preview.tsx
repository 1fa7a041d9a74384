import { Table, TableBody, TableCell, TableHead, TableHeader, TableRow } from '@quendal/design-system/table'
import { formatCount } from '@quendal/kit/format'
import { withNumbersInOrder } from '@quendal/kit/written-number/whole-numbers'
import type { ColumnSetup, SavedRows } from './column-setup'

const PREVIEWED = 8

/** The first rows, with the columns that are kept. */
export function RowsPreview({ saved, columns }: { saved: SavedRows; columns: readonly ColumnSetup[] }) {
  const kept = columns.filter(({ use }) => use)
  const more = saved.rows.length - PREVIEWED
  return (
    <div data-save-to-table-preview="" className="flex min-w-0 flex-col gap-1">
      <Table size="sm" text="small" wrapperClassName="rounded-lg border">
        <TableHeader>
          <TableRow>
            {kept.map(({ header, label }) => (
              <TableHead key={header}>{label || header}</TableHead>
            ))}
          </TableRow>
        </TableHeader>
        <TableBody>
          {saved.rows.slice(0, PREVIEWED).map((row, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: rows have no other name, and never change their places.
            <TableRow key={index}>
              {kept.map(({ header }) => (
                <TableCell key={header} className="min-w-24">
                  <span dir="auto" className="wrap-break-word line-clamp-2 max-w-60">
                    {withNumbersInOrder(row[header] ?? '')}
                  </span>
                </TableCell>
              ))}
            </TableRow>
          ))}
        </TableBody>
      </Table>
      {more > 0 && <p className="text-footnote text-muted-foreground">and {formatCount(more)} more</p>}
    </div>
  )
}
