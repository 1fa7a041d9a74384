import type { CellAddress, CellRect } from '@quendal/data-table/rules/cells/cell-patch'
import type { CellPlace, CellPlaces } from './cell-places'

export interface PastedCell extends CellAddress {
  readonly text: string
}

/** Where each cell of a clip lands. */
export interface PasteLayout {
  readonly cells: readonly PastedCell[]
  /** The cells that the clip covers, as far as they exist. */
  readonly area: CellRect
  /** One for each row that fell below the last one, by the ids of its columns. */
  readonly overflow: readonly Readonly<Record<string, string>>[]
  /** Cells that fell beside the last column. */
  readonly pastRightEdge: number
}

/** The clip, repeated so often that it fills the selection, where that comes out even. */
function tiled(clip: readonly (readonly string[])[], selection: CellRect | undefined) {
  const width = clip.reduce((widest, row) => Math.max(widest, row.length), 0)
  if (!selection || clip.length === 0 || width === 0) return clip
  const rows = selection.bottom - selection.top + 1
  const columns = selection.right - selection.left + 1
  const isLarger = rows > clip.length || columns > width
  if (!isLarger || rows % clip.length !== 0 || columns % width !== 0) return clip
  return Array.from({ length: rows }, (_, row) =>
    Array.from({ length: columns }, (_, column) => clip[row % clip.length]?.[column % width] ?? ''),
  )
}

export function layOutPaste(
  clip: readonly (readonly string[])[],
  places: CellPlaces,
  selection: CellRect | undefined,
  start: CellPlace,
): PasteLayout {
  const rows = tiled(clip, selection)
  const [lastRow, lastColumn] = [places.rowIds.length - 1, places.columnIds.length - 1]
  const cells: PastedCell[] = []
  const overflow: Record<string, string>[] = []
  let [pastRightEdge, width] = [0, 1]
  for (const [down, texts] of rows.entries()) {
    width = Math.max(width, texts.length)
    const row = start.row + down
    const below: [string, string][] = []
    for (const [across, text] of texts.entries()) {
      const column = start.column + across
      const fieldName = places.columnIds[column]
      const address = places.addressAt(row, column)
      if (fieldName === undefined) pastRightEdge++
      else if (address) cells.push({ ...address, text })
      else below.push([fieldName, text])
    }
    if (row > lastRow) overflow.push(Object.fromEntries(below))
  }
  const area = {
    top: start.row,
    left: start.column,
    bottom: Math.min(lastRow, start.row + Math.max(1, rows.length) - 1),
    right: Math.min(lastColumn, start.column + width - 1),
  }
  return { cells, area, overflow, pastRightEdge }
}

/** How many cells found no place. */
export const lostCells = ({ overflow, pastRightEdge }: PasteLayout): number =>
  overflow.reduce((sum, row) => sum + Object.keys(row).length, pastRightEdge)
