import { type ControlModel, type ControlRow, type ControlRowsField, rowsAt, sourceOf, textAt } from './definition'

/** The entry of a row that holds its cell in this column. */
export const columnKey = (column: ControlRow, position: number): string => `c${sourceOf(column) ?? position}`

export const columnLabel = (column: ControlRow, position: number): string =>
  textAt(column, 'header') || `Column ${position + 1}`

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
