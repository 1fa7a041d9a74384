import { numberOr, recordOf, textOr } from '@quendal/data/stored-values'
import { isRecord } from '@quendal/kit/unknown-value'
import { referencesOf, type ScopeReference } from './references'
import type { StoredRow } from './scope'
import { type ValueKind, valueKindOf } from './value-kind'

/** Describes a text that is too long for its cell: the cell has its beginning, and a file has the whole text. */
export interface WholeValue {
  /** The value is the whole text already. */
  readonly in_value?: boolean
  /** Absent until the file is saved. */
  readonly file_id?: string | null
  /** In code points. */
  readonly chars?: number | null
  /** In hexadecimal. */
  readonly sha256?: string | null
}

/** Says that the value is only the beginning of its text, and why the rest is missing. */
export interface IncompleteText {
  readonly head: string
  readonly chars: number | null
  readonly file_id: string | null
  readonly why: string
}

/** A scope's value of one field. `completeWholeTexts` changes `value` and `incomplete` in place. */
export interface ScopeValue {
  readonly scope_id: string
  readonly field_id: string
  readonly key: string
  readonly kind: ValueKind
  value: unknown
  readonly references: readonly ScopeReference[]
  readonly version: number
  readonly set_at: string | null
  readonly source_type: string | null
  readonly authored_by: string | null
  readonly whole_value: WholeValue | null
  incomplete: IncompleteText | null
}

/** The row carries its `field` as the store keeps one: with `data`, and perhaps `carried`. */
export function scopeValueOf(row: StoredRow): ScopeValue {
  const field = recordOf(row.field)
  const [data, carried] = [recordOf(field.data), recordOf(field.carried)]
  const kind = valueKindOf(data, carried)
  return {
    scope_id: textOr(row.scope_id, ''),
    field_id: textOr(row.context_item_id, ''),
    key: textOr(row.key, textOr(data.key, '')),
    kind,
    value: row.value ?? null,
    references: (kind === 'reference' || kind === 'document') && !carried.as_text ? referencesOf(row) : [],
    version: numberOr(row.version, 1),
    set_at: textOr(row.set_at, null),
    source_type: textOr(row.source_type, null),
    authored_by: textOr(row.authored_by, null),
    whole_value: isRecord(row.whole_value) ? row.whole_value : null,
    incomplete: null,
  }
}
