import { type ControlModel, type ControlRow, type ControlRowsField, rowsAt, sourceOf, textAt } from './definition'

/** The entry of a row that holds its cell in this column. */
export const columnKey = (column: ControlRow, position: number): string => `c${sourceOf(column) ?? position}`

export const columnLabel = (column: ControlRow, position: number): string =>
  textAt(column, 'header') || `Column ${position + 1}`

/** The rows of a grid as its fields show them. A grid has many rows, so the names of their entries are made only once. */
export function gridRows(rows: readonly (readonly string[])[], width: number): ControlRow[] {
  const keys = Array.from({ length: width }, (_, column) => columnKey({}, column))
  return rows.map((cells, source) => {
    const row: Record<string, unknown> = { source }
    for (const [column, key] of keys.entries()) row[key] = cells[column] ?? ''
    return row
  })
}

/** Reads the cells of such rows for these columns, of which new ones have none yet. */
export function gridCells(columns: readonly ControlRow[]): (row: ControlRow) => string[] {
  const keys = columns.map((column) => (sourceOf(column) === undefined ? undefined : columnKey(column, 0)))
  return (row) => keys.map((key) => (key === undefined ? '' : textAt(row, key)))
}

/** The fields of a grid: its columns by their headers, and its rows. */
export const gridFields = (
  model: ControlModel,
  newRow: (rows: readonly ControlRow[]) => ControlRow,
): ControlRowsField[] => [
  {
    kind: 'rows',
    key: 'columns',
    label: 'Columns',
    addLabel: 'Add column',
    minRows: 1,
    columns: [{ kind: 'text', key: 'header', label: 'Header' }],
    newRow: ({ length }) => ({ header: `Column ${length + 1}` }),
  },
  {
    kind: 'rows',
    key: 'rows',
    label: 'Rows',
    columns: rowsAt(model, 'columns').map((column, position) => ({
      kind: 'text',
      key: columnKey(column, position),
      label: columnLabel(column, position),
    })),
    newRow,
  },
]
