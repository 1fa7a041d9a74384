/*
 * Works out from a stored field what sort of column it is, at two levels of detail. The stored
 * type is settled first, then format, config, unit and relation target narrow it to a kind, which
 * is one of a closed set of words. The finer catalogue entry is tried from the most particular
 * sign to the least and falls back to that kind. Labels come from the entry, so a change in the
 * order of the checks also changes what people read.
 */
import { filledOr, numberOr, oneOf, recordOf, textOr } from '@quendal/data/stored-values'
import { KERNEL_TABLE_IDS, storedFieldTypeOf, type TableField } from '@quendal/data/types'
import { textOf } from '@quendal/kit/unknown-value'
import { fieldTypeEntry } from './field-types'
import { type FieldKind, type FieldTypeId, RANGE_LOOKS, type SpecialFormat, SYSTEM_VALUES, TEXT_LOOKS } from './kinds'

/** What decides a field's kind. Some callers have no whole field. */
export type KindField = Partial<
  Pick<TableField, 'type' | 'format' | 'config' | 'unit' | 'multi' | 'rules' | 'relation_target' | 'display_format'>
>

/** The tables that keep files and people, where they are known. */
export interface KernelTables {
  readonly file?: string
  readonly person?: string
}

const DAY_KINDS = ['date', 'datetime']
const TEXT_KINDS = ['email', 'phone', 'url'] as const
const PEOPLE_AND_FILES = ['attachment', 'member'] as const

/**
 * An empty list counts as no list, so a relation with allowed_types [] remains a plain relation.
 */
export const hasAllowedTypes = (config: unknown): boolean => {
  const { allowed_types: types } = recordOf(config)
  return Array.isArray(types) && types.length > 0
}

/** The record types that a link to a platform item may name. */
export function allowedTypesOf({ config }: KindField): string[] {
  // Anything but an array gives an empty list. Entries are trimmed and lowercased and blanks
  // dropped: [' Task ', '', 5] becomes ['task', '5'].
  const { allowed_types: types } = recordOf(config)
  return (Array.isArray(types) ? types : []).map((type) => textOf(type).trim().toLowerCase()).filter(Boolean)
}

/**
 * The first match wins: allowed types, then the parity word in the config, then the target table.
 * Each kernel id is tested for being set before it is compared, since otherwise a missing id would
 * equal a missing target.
 */
function relationKind({ config, relation_target }: KindField, { file, person }: KernelTables): FieldKind {
  if (hasAllowedTypes(config)) return 'entity_reference'
  const named = oneOf(PEOPLE_AND_FILES, recordOf(config).parity)
  if (named) return named
  if (file && relation_target === file) return 'attachment'
  return person && relation_target === person ? 'member' : 'relation'
}

/** The one word from which pages decide how a field is typed in, shown, filtered and labelled. */
export function fieldKindFor(field: KindField, kernel: KernelTables = {}): FieldKind {
  const config = recordOf(field.config)
  const format = textOr(field.format, '').toLowerCase()
  switch (storedFieldTypeOf(field)) {
    case 'boolean':
      return 'checkbox'
    case 'range':
      // Asked before the format, so a range with format "currency" and config kind "datetime" is a
      // datetime. Both day kinds end in the one kind "datetime".
      if (DAY_KINDS.includes(textOr(config.kind, ''))) return 'datetime'
      if (format === 'currency') return 'currency'
      return format === 'percent' || field.unit === '%' ? 'percent' : 'number'
    case 'list':
      return field.multi ? 'multi_select' : 'select'
    case 'relation':
      return relationKind(field, kernel)
    case 'formula':
      // Without via it is a formula, even if agg is set; with via, agg separates a rollup from a
      // lookup.
      return config.via ? (config.agg ? 'rollup' : 'lookup') : 'formula'
    case 'text': {
      const named = oneOf(TEXT_KINDS, format)
      if (named) return named
      if (format === 'json' || config.json === true) return 'json'
      return format === 'long' || config.multiline === true ? 'long_text' : 'text'
    }
    // The format is not looked at here: an unknown type with format "email" is still text.
    case 'unknown':
      return 'text'
  }
}

/**
 * Supplies the ids of the File and Person tables, so a relation that targets one of them becomes
 * an attachment or a member. A bare fieldKindFor call can't tell that from the target and says
 * "relation".
 */
export const fieldKind = (field: KindField): FieldKind =>
  fieldKindFor(field, { file: KERNEL_TABLE_IDS.File, person: KERNEL_TABLE_IDS.Person })

export function specialFormatOf({ type, format, config }: KindField): SpecialFormat | undefined {
  const { agg, system } = recordOf(config)
  // Only the type is handed over, and the format is compared as stored, not lowercased as in
  // fieldKindFor: "Rating" gives no special format.
  switch (storedFieldTypeOf({ type })) {
    case 'range':
      return oneOf(['rating', 'duration'] as const, format)
    case 'text':
      return oneOf(['address', 'barcode', 'rich_text'] as const, format)
    case 'list':
      return format === 'status' ? 'status' : undefined
    case 'formula':
      // Both the format and agg must say "count"; a rollup with agg "count" alone stays a rollup.
      return format === 'count' && agg === 'count' ? 'count' : oneOf(['created_by', 'modified_by'] as const, system)
    default:
      return undefined
  }
}

/** The entry of the catalogue that a person would have chosen for the field. */
export function fieldTypeOf(field: KindField): FieldTypeId {
  // Signature and button are asked first because they have no kind of their own and would
  // otherwise end as text. Special formats come before display looks, so a range with format
  // "duration" and look "measure" is a duration.
  const { type, format, config } = field
  if (type === 'text' && textOr(format, '').toLowerCase() === 'signature') return 'signature'
  if (type === 'text' && format === 'button') return 'button'
  const special = specialFormatOf(field)
  if (special) return special
  const { id: look } = recordOf(field.display_format)
  const lookType = type === 'text' ? oneOf(TEXT_LOOKS, look) : type === 'range' ? oneOf(RANGE_LOOKS, look) : undefined
  if (lookType) return lookType
  return (type === 'formula' && oneOf(SYSTEM_VALUES, recordOf(config).system)) || fieldKind(field)
}

export function fieldTypeLabel(field: KindField): string {
  const label = fieldTypeEntry(fieldTypeOf(field))?.label ?? ''
  // The label of multi_select already speaks of several choices, so only other fields with multi
  // get the suffix, as in "Text (many)".
  return field.multi && fieldKind(field) !== 'multi_select' ? `${label} (many)` : label
}

const USUAL_STARS = 5
const MOST_STARS = 10

export function ratingMaxOf({ rules }: KindField): number {
  // The first "max" rule counts. A stored '7' gives 7, while 0, 11, 2.5 and 'ten' all fall back to
  // 5.
  const top = numberOr(rules?.find(({ kind }) => kind === 'max')?.value, USUAL_STARS)
  return Number.isInteger(top) && top >= 1 && top <= MOST_STARS ? top : USUAL_STARS
}

export const isButtonField = (field: KindField): boolean => fieldTypeOf(field) === 'button'
export const isSignatureField = (field: KindField): boolean => fieldTypeOf(field) === 'signature'

/** The time zone in which the organization's days begin, where the field names one. */
export function businessZoneOf({ display_format }: KindField): string | undefined {
  // The zone is read only under the "datetime" display format; under another id the same option is
  // ignored.
  const { id, options } = recordOf(display_format)
  return id === 'datetime' ? filledOr(recordOf(options).businessZone, undefined) : undefined
}
