/** A cell by the row's id and the column's. */
export interface CellAddress {
  readonly rowId: string
  readonly fieldName: string
}

/** Places among the rows and columns that are shown, both ends included. */
export interface CellRect {
  readonly top: number
  readonly left: number
  readonly bottom: number
  readonly right: number
}

/** One write into a cell. Null empties it. */
export interface CellPatch {
  readonly rowId: string
  readonly columnId: string
  readonly value: unknown
}

/** A cell that was left alone. */
export interface CellRefusal {
  readonly rowId: string
  readonly columnId: string
  /** A sentence. */
  readonly reason: string
  /** The value that was refused. */
  readonly value?: unknown
}

/** "1 cell", "12 cells". */
export const countedCells = (count: number): string => `${count} ${count === 1 ? 'cell' : 'cells'}`
