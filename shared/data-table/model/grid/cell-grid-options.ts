import type { CellAddress, CellPatch, CellRefusal } from '@quendal/data-table/rules/cells/cell-patch'
import type { TypedCell } from '@quendal/data-table/rules/paste/typed-cell'
import type { CellPlaces } from './cell-places'

export type PatchSource = 'paste' | 'fill' | 'fill-down' | 'clear' | 'undo' | 'redo'

/** What a paste would do, for a host that wants to look at it first. */
interface PastePlan {
  readonly accepted: readonly CellPatch[]
  readonly refusals: readonly CellRefusal[]
  /** The rows that fell below the last one: texts by column id. */
  readonly overflow: readonly Readonly<Record<string, string>>[]
  /** Cells that fell beside the last column. */
  readonly pastRightEdge: number
  apply(): Promise<void>
}

export interface CellGridOptions {
  readonly places: CellPlaces
  /** Ids of all columns that nobody has hidden, in order, with those for which the window has no room. */
  readonly wantedColumnIds?: readonly string[]
  valueAt(rowId: string, columnId: string): unknown
  /** The cell as it is copied. */
  copiedAt(rowId: string, columnId: string): unknown
  labelOf(columnId: string): string
  /** What people would call the row. */
  titleOf(rowId: string): string
  isColumnWritable(columnId: string): boolean
  /** By its id, as "datetime" for moments with their time. */
  formatOf?(columnId: string): string | undefined
  /** Takes the place of all other reasons why the column's cells are left alone. */
  columnRefusal?(columnId: string): string | undefined
  /** What a text, or a value from another column, is in this cell. */
  fitValue(rowId: string, columnId: string, value: unknown): TypedCell
  /**
   * What the texts that a paste brings into cells of one column mean, as far as they only make sense together, or with those of
   * all columns.
   */
  pastedValues?(
    columnId: string,
    rowId: string,
    texts: readonly string[],
    columns: readonly (readonly string[])[],
  ): readonly unknown[]
  /** A sentence refuses the write. */
  validateCell?(patch: CellPatch): string | null | undefined
  onPatch?(patches: readonly CellPatch[], source: PatchSource): unknown
  /** What was done, and what was not. */
  notify?(message: string, details?: string): void
  readonly readOnly?: boolean
  readonly readOnlyReason?: string
  /** Opens the cell's editor, with the letter that was typed; false where the cell has none. */
  onEditRequest?(address: CellAddress, seed: string | null): boolean
  onOpenRow?(rowId: string): boolean
  /** A space means something to the cell's editor. */
  cellTakesSpace?(address: CellAddress): boolean
  /** Brings the cell into view. */
  reveal?(address: CellAddress): void
  /** Keeps the row in its place until the answered function is called. */
  hold?(rowId: string): () => void
  /** False leaves the handle out. */
  readonly fillHandle?: boolean
  /** Further rows follow, which aren't shown yet. */
  readonly hasMoreRows?: boolean
  /** False takes no paste. */
  readonly paste?: boolean
  onPastePlan?(plan: PastePlan): void
}
