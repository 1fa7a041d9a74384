import type { ViewStore } from '@quendal/data-table/model/views/use-view-list'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import type { TableCopySpec } from '@quendal/data-table/rules/copy/copy-spec'
import type { TableDrillConfig } from '@quendal/data-table/rules/drill/drill-config'
import type { DrillState } from '@quendal/data-table/rules/drill/drill-state'
import type { ArchiveFilterValue } from '@quendal/design-system/archive-filter'
import type { RecordControls, RowAction } from '@quendal/design-system/table-contexts'
import type { AddressSettings } from './address-settings'
import type { EditedTableSettings } from './editing-settings'
import type { GroupingSettings } from './grouping-settings'
import type { LookSettings } from './look-settings'
import type { MenuSettings } from './menu-settings'
import type { OpeningSettings } from './opening-settings'
import type { QuerySettings } from './query-settings'
import type { SelectionSettings } from './selection-settings'
import type { SummarySettings } from './summary-settings'
import type { ToolbarSettings } from './toolbar-settings'

interface ArchivedSettings<Row> {
  readonly value?: ArchiveFilterValue
  onValueChange?(value: ArchiveFilterValue): void
  /** "local" when absent: the table itself leaves rows out. */
  readonly source?: 'local' | 'source'
  isArchived?(row: Row): boolean
  readonly counts?: Readonly<Partial<Record<ArchiveFilterValue, number>>>
  onRestore?(row: Row): unknown
  readonly labels?: Readonly<Partial<Record<ArchiveFilterValue, string>>>
  /** What is offered, in this order. All three when absent. */
  readonly options?: readonly ArchiveFilterValue[]
}

/** How rows read where they are copied, exported or handed to assistants. */
type CopyDescriptor<Row> = Partial<TableCopySpec<Row>>

export interface ActionsLayout {
  /** "none" leaves the column of actions out. */
  readonly placement?: 'column' | 'none'
  /** How many icons stay beside the menu. */
  readonly inline?: number
  /** Keys of actions whose places every row keeps. */
  readonly slots?: readonly string[]
  /** The column of custom actions that takes them in. */
  readonly hostColumnId?: string
  readonly copyColumnId?: string
}

export interface OrvekDataTableProps<Row>
  extends QuerySettings<Row>,
    OpeningSettings<Row>,
    EditedTableSettings<Row>,
    LookSettings<Row> {
  /** Absent or null: the rows are not there yet. */
  readonly data?: readonly Row[] | null
  getRowId(row: Row): string
  readonly columns: readonly TableColumn<Row>[]
  /** The table's lasting name. Its selection, its address and its views go by it. */
  readonly tableId?: string
  readonly columnState?: { readonly hidden?: readonly string[] }
  /** The rows are records of that kind: a column at the end shows their ids, and leads to them. */
  readonly rowToken?: { readonly token: string; readonly label?: string } | null

  /** False: no rows can be ticked. */
  readonly selection?: false | SelectionSettings<Row>
  readonly copy?: false | CopyDescriptor<Row>
  rowActions?(row: Row, controls: RecordControls): readonly RowAction[]
  readonly rowCopyPlacement?: 'menu' | 'inline'
  readonly actionsLayout?: ActionsLayout
  readonly grouping?: GroupingSettings<Row>
  readonly contextMenu?: MenuSettings<Row>

  readonly toolbar?: ToolbarSettings
  /** True when absent. */
  readonly showToolbar?: boolean
  readonly viewFilters?: {
    readonly value?: Readonly<Record<string, unknown>>
    readonly defaultValue?: Readonly<Record<string, unknown>>
    apply(value: Readonly<Record<string, unknown>>): void
    beforeApply?(): void
  }
  readonly viewTabsStore?: ViewStore
  /**
   * Where the view lives in the address while the table keeps nothing else there. `holdsQuery` is false where the host
   * itself keeps there what was asked.
   */
  readonly viewUrlState?: { readonly id: string; readonly holdsQuery?: boolean }
  readonly preset?: string
  readonly archived?: ArchivedSettings<Row>
  readonly summary?: SummarySettings<Row>
  /** Lets people ask for groups of the rows. A host with answers of its own hands in the whole state. */
  readonly drill?: TableDrillConfig | DrillState<Row>
  /** Filled in by the drill, where it leaves out columns that say the same of all rows. Saved views hold them too. */
  readonly undrilledColumns?: readonly TableColumn<Row>[]

  /** False keeps the table out of the address. */
  readonly urlState?: false | AddressSettings
}
