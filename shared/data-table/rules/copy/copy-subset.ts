/*
 * Builds the copy choice that gives an assistant the rows as plain JSON along with a description
 * of their columns. The caller's `read` runs only inside `prepare`, so rows, columns and labels
 * are those of that moment. The columns are first turned into fields, and both the records and the
 * column list come from those same fields, which keeps record keys and column paths in step.
 */
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { cellValue, columnId } from '@quendal/data-table/rules/columns/read-column'
import type { CopyChoice } from '@quendal/design-system/copy-buttons'
import { pointerStep } from '@quendal/print/export/json-pointer'
import { type TransferJson, toTransferJson } from '@quendal/print/export/transfer-json'
import { copiedValue } from './copied-values'

interface SubsetData<Row> {
  readonly columns: readonly TableColumn<Row>[]
  /** Ids of the columns that nobody sees. */
  readonly hidden?: ReadonlySet<string>
  readonly rows: readonly Row[]
  readonly label: string
  readonly kind?: string
  readonly location?: string
}

interface SubsetField<Row> {
  readonly id: string
  readonly label: string
  readonly visible: boolean
  read(row: Row): unknown
}

/** The columns as they are shown, and the stored value of those that copy it too. */
function fieldsOf<Row>({ columns, hidden }: SubsetData<Row>): readonly SubsetField<Row>[] {
  return columns.flatMap((column): SubsetField<Row>[] => {
    const id = columnId(column)
    const label = typeof column.header === 'string' ? column.header : (column.label ?? id)
    const shown = { id, label, visible: !hidden?.has(id), read: (row: Row) => copiedValue(row, column) }
    // A column with `copyValue` yields two fields. For the id `stage` they are `stage`, which
    // reads Won, and `stage__id`, which reads the stored won and is marked as not visible.
    if (!column.copyValue) return [shown]
    const stored = { id: `${id}__id`, label: `${label} id`, visible: false, read: (row: Row) => cellValue(row, column) }
    return [shown, stored]
  })
}

/**
 * An undefined value becomes null, so its key stays in the record. The path, such as
 * /rows/0/since, goes along so that a value with no JSON form is refused by its place.
 */
const recordOf = <Row>(row: Row, fields: readonly SubsetField<Row>[], at: string): TransferJson =>
  Object.fromEntries(fields.map(({ id, read }) => [id, toTransferJson(read(row) ?? null, {}, at + pointerStep(id))]))

/** Hands the shown rows to an assistant, which filters and sorts them before they are copied. */
export function copySubsetVariant<Row>(read: () => SubsetData<Row>, hint?: string): CopyChoice {
  return {
    id: 'copy-subset',
    label: 'Filter & sort before copying',
    section: 'ai',
    ...(hint && { hint }),
    prepare() {
      const data = read()
      const { rows, label, kind = 'table_rows', location = label } = data
      const fields = fieldsOf(data)
      return {
        payload: {
          kind: 'rows',
          rows: rows.map((row, index) => recordOf(row, fields, `/rows${pointerStep(index)}`)),
          columns: fields.map((field) => ({
            id: field.id,
            label: field.label,
            path: pointerStep(field.id),
            visible: field.visible,
          })),
        },
        label,
        envelope: { kind, location, description: label },
      }
    },
  }
}
