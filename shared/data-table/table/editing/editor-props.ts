import type { EndDirection } from '@quendal/data-table/model/grid/grid-controller'
import type { CellEditType, ColumnChoice, TableColumn } from '@quendal/data-table/rules/columns/column'
import type { TypedCell } from '@quendal/data-table/rules/paste/typed-cell'
import type { ReactNode, RefObject } from 'react'

export interface CellEditorProps<Row> {
  row: Row
  rowId: string
  column: TableColumn<Row>
  type: CellEditType
  value: unknown
  display: ReactNode
  href: string | undefined
  /** It holds a change that isn't saved. */
  isDirty: boolean
}

export type EndedBy = 'keyboard' | 'pointer'

export interface EditorProps {
  value: unknown
  /** What was typed on the cell to open it. */
  seed: string | null
  label: string
  /** In a spreadsheet, Tab goes on to the next cell. */
  takesTab: boolean
  /** What a text stores in the cell. */
  read(text: string): TypedCell
  /** A sentence refuses the value. */
  onCommit(value: unknown): string | undefined
  onClose(direction?: EndDirection, by?: EndedBy): void
  /**
   * The editor keeps a function here that ends the edit with what stands in it. A press outside, Tab and leaving the page
   * call it.
   */
  finishRef: RefObject<((direction: EndDirection, by?: EndedBy) => void) | undefined>
}

/** What the editor of a value that is no plain text is given, in its panel. */
export interface ValueEditorProps extends EditorProps {
  options: readonly ColumnChoice[]
  /** The value has a time of day. */
  isDateTime: boolean
}
