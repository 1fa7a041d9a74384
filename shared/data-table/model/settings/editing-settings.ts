import type { EditSessions } from '@quendal/data-table/model/editing/edit-sessions'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'

/** By row id, then by the key of the field. */
export type RowChanges = Readonly<Record<string, Readonly<Record<string, unknown>>>>

/** For a host that saves row by row. A row counts as saved when it ends, also when another is refused later. */
export interface SaveProgress {
  /**
   * Asked before each row is sent: what of its changes is still wanted. Nothing where all of them were undone or changed
   * again meanwhile.
   */
  begin(rowId: string): Readonly<Record<string, unknown>> | undefined
  /** The row is saved, and can be saved again. */
  end(rowId: string): void
}

export interface EditingSettings<Row> {
  readonly enabled?: boolean
  /** Saves each change at once. */
  readonly autoSave?: boolean
  /**
   * Gets the edited rows as they stood when the oldest of their changes began, so that the host sees what others did. It
   * throws what was refused, an `AggregateError` for several rows. The table waits for as long as it takes: only the host
   * knows when a save got no answer.
   */
  onSave?(changes: RowChanges, rows: readonly Row[], progress: SaveProgress): unknown
  /** Where changes lie until they are saved. Without it they go with the table. */
  readonly sessions?: EditSessions
  /** A sentence refuses the value. `columnId` is the key of the field. */
  validate?(edit: {
    readonly row: Row
    readonly rowId: string
    readonly columnId: string
    readonly value: unknown
  }): string | null | undefined
}

/** Where a moved row lands. */
export interface HierarchyMove {
  /** Null is the top level. */
  readonly parentId: string | null
  /** Null is after all its new siblings. */
  readonly beforeId: string | null
  readonly position: 'before' | 'after' | 'inside' | 'root'
  readonly targetId: string | null
}

/** Rows that lie in one another. */
interface HierarchySettings<Row> {
  parentId(row: Row): string | null | undefined
  itemLabel?(row: Row): string | undefined
  canReparent?(row: Row): boolean
  canContain?(row: Row): boolean
  onMove?(rowId: string, move: HierarchyMove): unknown
}

export interface EditedTableSettings<Row> {
  readonly editing?: EditingSettings<Row>
  readonly hierarchy?: HierarchySettings<Row>
  /** Cells are selected, filled, pasted and undone as in a spreadsheet. */
  readonly spreadsheet?: boolean
  /** What the spreadsheet copies and fills in place of the cell's value. */
  readCell?(row: Row, column: TableColumn<Row>): unknown
}
