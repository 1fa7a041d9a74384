/*
 * Draws settings either as a table with one column for each or as a plain list of labels and
 * values. The table draws the headings and takes its rows as children; a row gets the columns
 * again, looks up its cells by their keys and repeats each label inside the cell for the narrow
 * layout. Values pass through `drawable`, which leaves what React can draw as it is and turns
 * other data into a short summary.
 */
import { Table, TableBody, TableCell, TableHead, TableHeader, TableRow } from '@quendal/design-system/table'
import { ownValue } from '@quendal/kit/own-value'
import type { ReactNode } from 'react'
import { FieldHelp } from './field-help'
import { drawable } from './value-summary'

export interface ConfigurationColumn {
  /**
   * Serves as the React key and as the name a row's cell is found by, so it must be unique among
   * the columns.
   */
  readonly key: string
  readonly label: ReactNode
  readonly help?: ReactNode
}

/**
 * Only null and undefined mean that there is no help.
 */
const Help = ({ column: { label, help } }: { column: ConfigurationColumn }) =>
  help == null ? null : <FieldHelp label={label}>{help}</FieldHelp>

interface ConfigurationTableProps {
  /** The table's name for screen readers. */
  label: string
  columns: readonly ConfigurationColumn[]
  children?: ReactNode
}

/** One column for each setting. In little room each value stands under its label. */
export function ConfigurationTable({ label, columns, children }: ConfigurationTableProps) {
  return (
    <div className="orvek-config-card">
      <Table size="sm" wrap={false} aria-label={label} className="orvek-config-table">
        <TableHeader className="orvek-config-head">
          <TableRow flat>
            {columns.map((column) => (
              <TableHead key={column.key} scope="col" className="whitespace-normal font-semibold">
                <span className="orvek-config-heading">
                  {column.label}
                  <Help column={column} />
                </span>
              </TableHead>
            ))}
          </TableRow>
        </TableHeader>
        <TableBody className="orvek-config-body">{children}</TableBody>
      </Table>
    </div>
  )
}

interface ConfigurationTableRowProps {
  /**
   * Must be the columns of the table around it, in the same order, or values end up under the
   * wrong headings.
   */
  columns: readonly ConfigurationColumn[]
  /** By the columns' keys. */
  cells: Readonly<Record<string, ReactNode>>
}

/**
 * A cell that is absent, null or undefined reads "Not specified", while 0 and false go on to
 * `drawable`.
 */
export function ConfigurationTableRow({ columns, cells }: ConfigurationTableRowProps) {
  return (
    <TableRow flat className="orvek-config-row">
      {columns.map((column) => (
        <TableCell key={column.key} className="orvek-config-cell">
          <span className="orvek-config-mobile-label">
            {column.label}:
            <Help column={column} />
          </span>
          <div className="orvek-config-cell-content">{drawable(ownValue(cells, column.key) ?? 'Not specified')}</div>
        </TableCell>
      ))}
    </TableRow>
  )
}

interface ConfigurationValueListProps {
  label: string
  entries: readonly { readonly key: string; readonly label: ReactNode; readonly value: ReactNode }[]
}

/**
 * Puts no words in place of a missing value, unlike a table row.
 */
export function ConfigurationValueList({ label, entries }: ConfigurationValueListProps) {
  return (
    <dl aria-label={label} className="divide-y rounded-xl border">
      {entries.map((entry) => (
        <div key={entry.key} className="p-3 text-sm">
          <dt className="mb-2 font-semibold">{entry.label}</dt>
          <dd className="wrap-anywhere">{drawable(entry.value)}</dd>
        </div>
      ))}
    </dl>
  )
}
