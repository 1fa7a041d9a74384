/*
 * Lets a host answer, for a pressed row, cell, column, selection or whole table, with a context
 * value of its own; each answer is `unknown`, so its reader must check the shape.
 */
import type { RecordControls } from '@quendal/design-system/table-contexts'

/** What a menu or an assistant is told of the place that was pressed. */
export interface MenuSettings<Row> {
  resolveRowContext?(row: Row, controls: RecordControls): unknown
  resolveCellContext?(cell: {
    readonly row: Row
    readonly rowId: string
    readonly columnId: string
    readonly columnLabel: string
    readonly value: unknown
    readonly text: string
    readonly controls: RecordControls
  }): unknown
  /**
   * Gets no `controls`, unlike rows and cells: no single record lies behind it.
   */
  resolveColumnContext?(column: {
    readonly columnId: string
    readonly columnLabel: string
    readonly values: readonly unknown[]
  }): unknown
  resolveSelectionContext?(selection: {
    readonly rowIds: readonly string[]
    readonly columnIds: readonly string[]
    readonly tsv: string
    readonly cellCount: number
  }): unknown
  resolveTableContext?(table: { readonly rowCount: number; readonly columnIds: readonly string[] }): unknown
}
