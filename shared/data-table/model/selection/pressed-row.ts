/** A row of the page, in the order in which the rows are shown. */
interface TickableRow {
  /** Of the row, not of its place: rows move. */
  readonly rowId: string
  readonly selectionId: string
  readonly isSelectable: boolean
}

interface RowPress {
  readonly page: readonly TickableRow[]
  readonly selected: ReadonlySet<string>
  readonly rowId: string
  /** The row that was pressed before, for a range. */
  readonly anchorId?: string
}

/**
 * What is selected after a press on the row. All rows of a range get the state of the one that was pressed. A range whose
 * first row is gone begins nowhere, and so is that one row.
 */
export function selectionAfterPress({ page, selected, rowId, anchorId }: RowPress): readonly string[] {
  const at = page.findIndex((row) => row.rowId === rowId)
  const pressed = page[at]
  if (!pressed?.isSelectable) return [...selected]
  const anchorAt = anchorId === undefined ? -1 : page.findIndex((row) => row.rowId === anchorId)
  const from = anchorAt === -1 ? at : Math.min(at, anchorAt)
  const to = anchorAt === -1 ? at : Math.max(at, anchorAt)
  const next = new Set(selected)
  for (const row of page.slice(from, to + 1)) {
    if (!row.isSelectable) continue
    if (selected.has(pressed.selectionId)) next.delete(row.selectionId)
    else next.add(row.selectionId)
  }
  return [...next]
}
