import type { ColumnFilterKind } from '@quendal/data-table/rules/filters/column-filter'
import type { RecordControls } from '@quendal/design-system/table-contexts'
import type { FieldFormat } from '@quendal/design-system/value-formats'
import type { ComponentType, ReactNode } from 'react'

export type SortDirection = 'asc' | 'desc'
export type ColumnAlign = 'left' | 'center' | 'right'

export interface ColumnChoice {
  readonly value: string
  readonly label: string
}

/** A row of the host's in a header's menu. */
export interface HeaderMenuItem {
  readonly id: string
  readonly label: string
  /** Drawn by the table host's `MenuIcon`. */
  readonly icon?: string
  /** Only shown. */
  readonly shortcut?: string
  /** Disables the item, and says why. */
  readonly disabledReason?: string
  readonly destructive?: boolean
  readonly separatorBefore?: boolean
  readonly submenu?: readonly HeaderMenuItem[]
  onSelect?(): unknown
}

/** The fields that steer only the header, sorting and filtering. */
interface ColumnQuery<Row> {
  /** What sorting compares in place of the cell's value. */
  sortValue?(row: Row): unknown
  /** What filters and the search read in place of the cell's value. */
  filterValue?(row: Row): unknown
  readonly sortable?: boolean
  /** Says why the column can't be sorted. */
  readonly sortRefusal?: string
  /** Of the first press on the header. "asc" when absent. */
  readonly defaultSortDirection?: SortDirection
  /** False offers no filter. "auto" is the same as none: the format and the values decide. */
  readonly filter?: false | 'auto' | ColumnFilterKind
  readonly filterOptions?: readonly ColumnChoice[]
  /** One choice at a time. */
  readonly filterSingle?: boolean
  readonly filterAllowCustom?: boolean
  readonly headerMenu?: readonly HeaderMenuItem[]
  readonly headerClassName?: string
}

type OfCell<Value, Row> = Value | ((value: unknown, row: Row) => Value)

/** How a cell that holds another record's id shows and opens it. */
export interface ColumnReference<Row> {
  readonly label?: string
  readonly forbidden?: OfCell<boolean, Row>
  /** The kind of record. "auto" reads it from the column's name. */
  readonly token?: string | ((row: Row) => string | undefined)
  href?(value: unknown, row: Row): string | null | undefined
  onOpen?(value: unknown, row: Row): unknown
}

/** Makes each cell an on/off switch that saves itself. */
export interface ColumnSwitch<Row> {
  checked(row: Row): boolean
  /** A promise keeps the new value on show until it settles. */
  onChange?(row: Row, checked: boolean): unknown
  loading?(row: Row): boolean
  /** A text says why. */
  disabled?(row: Row): boolean | string | undefined
  /** Drawn in place of the switch. */
  readonly mark?: { readonly icon: ComponentType<{ className?: string }> }
  /** "On" and "Off" when absent. */
  readonly onWords?: string
  readonly offWords?: string
  /** False: rows whose switch is off look like all others. */
  readonly mutesOffRows?: boolean
}

export type CellEditType = 'string' | 'number' | 'boolean' | 'select' | 'tags' | 'date'

/** What the table's summary says of the column. */
export interface ColumnMetric<Row> {
  readonly op: 'count' | 'sum' | 'avg' | 'max'
  where?(row: Row): boolean
  /** For "count", where `where` is absent. */
  countWhere?(row: Row): boolean
  tone?(value: number | null): string | undefined
}

export interface TableColumn<Row> extends ColumnQuery<Row> {
  /** The key of the column in orders, widths, filters, sorts and addresses. The `accessorKey` when absent. */
  readonly id?: string
  /** The member of a row that holds the value. Edits are stored under it too. */
  readonly accessorKey?: string
  accessorFn?(row: Row): unknown
  readonly header?: ReactNode
  /** The column's name in words. The header when absent and that is a text, else the id. */
  readonly label?: string
  readonly helpText?: string

  /** Draws the cell in place of the formatted value. */
  cell?(row: Row, index: number): ReactNode
  /** The value is still coming. */
  loading?(row: Row): boolean
  /** How a text is drawn. "auto" when absent. */
  readonly cellKind?: 'auto' | 'uuid' | 'fk' | (string & {})
  readonly fk?: ColumnReference<Row>
  readonly format?: FieldFormat
  href?(row: Row): string | null | undefined
  tone?(row: Row): string | undefined
  readonly align?: ColumnAlign
  readonly className?: string
  /** False: a press on its cells doesn't open the row. */
  readonly opensRow?: boolean
  readonly switch?: ColumnSwitch<Row>
  /** Draws the row's own buttons. Such a column has no value. */
  customActions?(row: Row, controls: RecordControls): ReactNode
  /** Keeps the place of the actions while rows load. */
  readonly customActionsGhostRow?: boolean
  /** On the card of a row, the cell stands among the actions. */
  readonly cardAction?: boolean
  /** Copies of a row also hold the stored value, beside the shown one. */
  readonly copyValue?: boolean

  /** In pixels, like the limits of resizing. */
  readonly width?: number
  readonly minWidth?: number
  readonly maxWidth?: number
  readonly resizable?: boolean
  readonly reorderable?: boolean
  readonly hideable?: boolean
  /** The column starts hidden. */
  readonly hidden?: boolean
  readonly mobileHidden?: boolean
  readonly compact?: boolean
  /** Never folds away where the table is too wide. */
  readonly frozen?: boolean
  /** Folds away after all others. */
  readonly keepInFit?: boolean

  /** The class of a value's chip in the filter. */
  filterValueClass?(value: string, label: string): string | undefined

  readonly editable?: CellEditType | ((row: Row) => CellEditType | undefined)
  readonly editOptions?: readonly ColumnChoice[]
  /** Wins over `editOptions`. */
  editOptionsFor?(row: Row): readonly ColumnChoice[] | undefined
  /** "click" when absent. */
  readonly editTrigger?: 'click' | 'pencil'
  readonly kpi?: ColumnMetric<Row>
}
