/*
 * Draws prepared texts as a table, pairing each row's cells with the columns by their place. The
 * caller must therefore give both in the same order. It works out no values itself, and the link
 * component comes from the caller, so the same table can serve hosts with different links.
 */
import { Table, TableBody, TableCell, TableHead, TableHeader, TableRow } from '@quendal/design-system/table'
import { NO_VALUE } from '@quendal/kit/no-value'
import { BlockBox } from './block-frame'
import type { ItemTableProps } from './parts'

/** Rows as a table that scrolls sideways. The first cell leads to the row's record. */
export function ItemTable({ label, columns, rows, link: Link }: ItemTableProps) {
  return (
    <BlockBox>
      <Table aria-label={label}>
        <TableHeader>
          <TableRow>
            {columns.map((column) => (
              <TableHead key={column.key} scope="col">
                {column.label}
              </TableHead>
            ))}
          </TableRow>
        </TableHeader>
        <TableBody>
          {rows.map(({ id, href, cells }) => (
            <TableRow key={id}>
              {columns.map(({ key }, place) => {
                // An empty text counts as missing just like an absent cell, so the link in the
                // first column has something to show even when the row has no value there.
                const text = cells[place] || NO_VALUE
                return (
                  <TableCell key={key} className="wrap-anywhere min-w-32 max-w-80">
                    {place === 0 ? (
                      <Link href={href} className="focus-ring rounded-sm text-primary-ink hover:underline">
                        {text}
                      </Link>
                    ) : (
                      text
                    )}
                  </TableCell>
                )
              })}
            </TableRow>
          ))}
        </TableBody>
      </Table>
    </BlockBox>
  )
}
