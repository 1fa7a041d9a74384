import { filledOr, textOr } from '@quendal/data/stored-values'
import type { RecordValues, TableField } from '@quendal/data/types'
import { ownValue } from '@quendal/kit/own-value'

/** What the store tells of a table for showing its records as kinds. */
export interface KindFacts {
  readonly id: string
  readonly name?: string | null
  readonly title_field?: string | null
  readonly fields: readonly TableField[]
  /** The kind that its rows are, where the table records one. */
  readonly row_kind?: unknown
  readonly kind_binding?: unknown
}

/** A value that rich content draws by its `__kind`. */
export type KindValue = Readonly<Record<string, unknown>>

/** The kind that a table's facts, or its own document, record for its rows. */
export const tableOwnKind = ({ row_kind }: { readonly row_kind?: unknown }) => textOr(row_kind, '').trim() || undefined

/** Whether a member of a record belongs to its kind value. `__kind` and the store's own members do not. */
export const takesPart = (key: string) => !key.startsWith('_')

/** A field's setting, which may stand on the field or in its `config`. */
export const settingOf = (field: TableField, name: string) => ownValue(field, name) ?? field.config?.[name]

/** Of a field that holds contained records: the kind that they are. */
export const childKindOf = (field: TableField) => filledOr(settingOf(field, 'child_kind'), undefined)

export const columnLabelOf = ({ label, name, key }: TableField) => filledOr(label, filledOr(name, key))

export interface RowFacts {
  readonly stored: RecordValues
  readonly tableName: string | null
  readonly titleField: string | null
  readonly columns: readonly { readonly key: string; readonly label: string; readonly type: string | null }[]
}

/** A record laid out by its table, for showing it as a plain row. */
export const rowFacts = (facts: KindFacts, stored: RecordValues): RowFacts => ({
  stored,
  tableName: facts.name ?? null,
  titleField: facts.title_field ?? null,
  columns: facts.fields
    .filter(({ key }) => key)
    .map((field) => ({ key: field.key, label: columnLabelOf(field), type: textOr(field.type, null) })),
})
