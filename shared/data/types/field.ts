import type { ValueFormatId } from '@quendal/kit/format'
import { oneOf } from '../stored-values'

/** The types of field that the store has. For a new one, the compiler names the switches that must handle it. */
export const STORED_FIELD_TYPES = ['text', 'boolean', 'range', 'list', 'relation', 'formula'] as const

export type StoredFieldType = (typeof STORED_FIELD_TYPES)[number]

export interface DisplayFormat {
  readonly id: ValueFormatId
  readonly options?: Readonly<Record<string, unknown>>
}

export interface FieldRule {
  readonly kind: string
  /** A bound, a pattern or another field's key, by the rule's kind. */
  readonly value?: unknown
  /** The least length, for a `length` rule. Its greatest is `value`. */
  readonly min?: unknown
  /** A text that a `pattern` rule allows, to show to people. */
  readonly example?: unknown
  /** The record types it is for. None means all. */
  readonly applies_to_types?: readonly string[] | null
}

/** A column of a table, as the store keeps it. The store may keep more members than are named here. */
export interface TableField {
  readonly id: string
  /** Its key in a record's document. */
  readonly key: string
  readonly organization_id?: string
  readonly label?: string | null
  readonly name?: string | null
  readonly sort?: number | null
  /** As it is stored. Compare it through `storedFieldTypeOf`. */
  readonly type?: string | null
  /** Refines the type: `email`, `currency`, `rich_text` and so on. */
  readonly format?: string | null
  /** The typed kind that the store knows it as, where it has one. */
  readonly parity_type?: string | null
  /** The type's settings. `kind` tells a range of numbers from one of `date` or `datetime`. */
  readonly config?: Readonly<Record<string, unknown>> | null
  readonly unit?: string | null
  /** It holds several values. */
  readonly multi?: boolean | null
  readonly required?: boolean | null
  readonly rules?: readonly FieldRule[] | null
  /** The id of the table that a relation points at. */
  readonly relation_target?: string | null
  readonly relation_max?: number | null
  /** When a formula is worked out. */
  readonly compute_on?: string | null
  /** As it is stored: its id may be one that this copy does not know. */
  readonly display_format?: { readonly id?: unknown; readonly options?: Readonly<Record<string, unknown>> } | null
  /** The record types it is for. None means all. */
  readonly applies_to_types?: readonly string[] | null
  readonly [member: string]: unknown
}

/** A field's type; "unknown" for one that the store has and this copy of the application has not heard of. */
export const storedFieldTypeOf = ({ type }: { readonly type?: unknown }): StoredFieldType | 'unknown' =>
  oneOf(STORED_FIELD_TYPES, type) ?? 'unknown'

export const isRelation = (field: { readonly type?: unknown }) => storedFieldTypeOf(field) === 'relation'

/** Whether the field holds parts or values of any shape, lists among them. The store keeps these under the type text. */
export const holdsAnyJson = ({ format }: Pick<TableField, 'format'>) => format === 'json' || format === 'address'

/** Whether a date field holds moments, with a time, and not whole days. */
export const holdsMoments = ({ config, format }: Pick<TableField, 'config' | 'format'>) =>
  (config?.kind ?? format) === 'datetime'
