import { isRecord } from '@quendal/kit/unknown-value'
import { type ControlModel, type ControlRow, rowsAt } from './definition'

/** The row with the place it came from, by which its text is found. The first such place counts: the text lies there. */
const stamped = (row: ControlRow, from: object): ControlRow =>
  row.source === undefined || row.from !== undefined ? row : { ...row, from }

/** Moves a row from one parent's list to the end of another's. */
export function moveRowToParent(
  rows: readonly ControlRow[],
  childKey: string,
  origin: number,
  index: number,
  target: number,
): ControlRow[] {
  const parent = rows[origin]
  const child = parent && rowsAt(parent, childKey)[index]
  if (!child || !rows[target] || origin === target) return [...rows]
  return rows.map((row, place) => {
    if (place === origin) return { ...row, [childKey]: rowsAt(row, childKey).toSpliced(index, 1) }
    if (place !== target) return row
    return { ...row, [childKey]: [...rowsAt(row, childKey), stamped(child, { parent: parent.source })] }
  })
}

/** Moves a row from one list of the model to the end of another. */
export function moveRowToList(model: ControlModel, origin: string, index: number, target: string): ControlModel {
  const rows = rowsAt(model, origin)
  const row = rows[index]
  if (!row || origin === target) return model
  return {
    ...model,
    [origin]: rows.toSpliced(index, 1),
    [target]: [...rowsAt(model, target), stamped(row, { list: origin })],
  }
}

/** The place of the parent that the row was moved out of; nothing for one that stands where it was read. */
export const formerParentOf = ({ from }: ControlRow): unknown => (isRecord(from) ? from.parent : undefined)

export function cameFromOtherParent(row: ControlRow, parent: ControlRow): boolean {
  const former = formerParentOf(row)
  return former !== undefined && former !== parent.source
}
