/*
 * Derives the kind of a field's values from its stored definition. A kind carried beside the
 * definition is tried first, then the stored type picks a branch, and within it the format hints
 * narrow the result. Hints that match nothing lead to a general kind, not to an error.
 */
import { oneOf } from '@quendal/data/stored-values'
import { KERNEL_TABLE_IDS, storedFieldTypeOf } from '@quendal/data/types'
import { fieldOf } from '@quendal/kit/unknown-value'
import type { StoredRow } from './scope'

const TEXT_KINDS = ['time', 'email', 'url', 'phone', 'color', 'markdown'] as const
const DATE_KINDS = ['date', 'datetime'] as const
const AMOUNT_KINDS = ['percent', 'currency'] as const

export const VALUE_KINDS = [
  'string',
  'number',
  'boolean',
  'array',
  'object',
  'reference',
  'document',
  ...TEXT_KINDS,
  ...DATE_KINDS,
  ...AMOUNT_KINDS,
] as const

export type ValueKind = (typeof VALUE_KINDS)[number]

export const pointsAtFiles = (field: StoredRow) => field.relation_target === KERNEL_TABLE_IDS.File

/** The kind of value that a field has. Where the store keeps the values as text, `carried` names their real kind. */
export function valueKindOf(field: StoredRow, carried?: StoredRow | null): ValueKind {
  // A carried name outside `VALUE_KINDS` is ignored, so the field's own definition decides.
  const carriedKind = carried?.as_text ? oneOf(VALUE_KINDS, carried.value_type) : undefined
  if (carriedKind) return carriedKind
  switch (storedFieldTypeOf({ type: field.type ?? 'text' })) {
    case 'boolean':
      return 'boolean'
    case 'relation':
      return !field.multi && pointsAtFiles(field) ? 'document' : 'reference'
    case 'range':
      // `config.kind` is asked before `format`: a range with both "date" and "percent" holds a
      // date.
      return oneOf(DATE_KINDS, fieldOf(field.config, 'kind')) ?? oneOf(AMOUNT_KINDS, field.format) ?? 'number'
    case 'text':
      // Comes before the json check, so a field with many json values is an array, not an object.
      if (field.multi) return 'array'
      if (field.format === 'json') return 'object'
      return oneOf(TEXT_KINDS, field.format) ?? oneOf(TEXT_KINDS, fieldOf(field.display_format, 'id')) ?? 'string'
    case 'list':
    case 'formula':
    case 'unknown':
      return 'string'
  }
}
