import type { CellRect } from '@quendal/data-table/rules/cells/cell-patch'
import { type CellPlace, type CellPlaces, cellPlaces, holdsCell } from './cell-places'

/** What the rows show of the selection. */
export interface GridMarks {
  readonly places: CellPlaces
  readonly bounds?: CellRect
  /** The cell in which an edit would start. */
  readonly anchor?: CellPlace
  readonly preview?: CellRect
  /** The selection can be drawn out by its corner. */
  readonly hasHandle?: boolean
}

export const NO_MARKS: GridMarks = { places: cellPlaces([], []) }

/** What a cell shows: whether it is selected, active, about to be filled, and the one with the handle. */
export interface CellMark {
  readonly isSelected: boolean
  readonly isActive: boolean
  readonly isPreview: boolean
  readonly hasHandle: boolean
}

const LETTERS_PER_CELL = 4

/** Four letters for each column; the empty text for a row without any mark. Rows that read the same aren't drawn anew. */
export function rowMarks({ places, bounds, anchor, preview, hasHandle }: GridMarks, rowId: string): string {
  if (!bounds && !preview) return ''
  const [first = ''] = places.columnIds
  const row = places.placeOf({ rowId, fieldName: first })?.row
  const isIn = (rect: CellRect | undefined) =>
    rect !== undefined && row !== undefined && row >= rect.top && row <= rect.bottom
  if (row === undefined || !(isIn(bounds) || isIn(preview))) return ''
  return places.columnIds
    .map((_, column) => {
      const place = { row, column }
      const isSelected = bounds !== undefined && holdsCell(bounds, place)
      return [
        isSelected ? 's' : '-',
        anchor?.row === row && anchor.column === column ? 'a' : '-',
        !isSelected && preview && holdsCell(preview, place) ? 'f' : '-',
        hasHandle && bounds?.bottom === row && bounds.right === column ? 'h' : '-',
      ].join('')
    })
    .join('')
}

export function markAt(marks: string, column: number | undefined): CellMark | undefined {
  if (!marks || column === undefined) return undefined
  const [selected, active, preview, handle] = marks.slice(column * LETTERS_PER_CELL, (column + 1) * LETTERS_PER_CELL)
  return {
    isSelected: selected === 's',
    isActive: active === 'a',
    isPreview: preview === 'f',
    hasHandle: handle === 'h',
  }
}
