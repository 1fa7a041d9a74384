import type { RowChanges, SaveProgress } from '@quendal/data-table/model/settings/editing-settings'

export interface EditedTable<Row> {
  readonly rows: readonly Row[]
  idOf(row: Row): string
  rowOf(rowId: string): Row | undefined
  /** What the row holds, without any edit. */
  storedValue(row: Row, fieldKey: string): unknown
  readonly autoSave: boolean
  onSave?(changes: RowChanges, rows: readonly Row[], progress: SaveProgress): unknown
  validate?(edit: {
    readonly row: Row
    readonly rowId: string
    readonly columnId: string
    readonly value: unknown
  }): string | null | undefined
  tellSaved(count: number): void
  tellFailure(failure: unknown): void
}
