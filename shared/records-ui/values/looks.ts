// Which display look a field's column gets, and how a date in it chooses between a day and a moment.
import { recordOf, textOr } from '@quendal/data/stored-values'
import { type FieldFormat, formatFieldValue, valueFormatById } from '@quendal/design-system/value-formats'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import {
  businessZoneOf,
  type FieldKind,
  fieldKind,
  type KindField,
  ratingMaxOf,
  specialFormatOf,
} from '@quendal/records/field-kinds'
import { currencyCodeFor } from '@quendal/records/fields/display-format'

export type ShownField = KindField & { readonly label?: string | null; readonly key?: string }

/** Whether people can choose a look for fields of the kind. */
const TAKES_LOOK: Readonly<Record<FieldKind, boolean>> = {
  text: true,
  long_text: true,
  number: true,
  currency: true,
  percent: true,
  datetime: true,
  email: true,
  url: true,
  phone: true,
  lookup: true,
  rollup: true,
  formula: true,
  checkbox: false,
  select: false,
  multi_select: false,
  relation: false,
  member: false,
  attachment: false,
  entity_reference: false,
  json: false,
}

const YEAR_WORDS = /(?:^|[\s_-])(?:year|founded|established|incorporated|vintage)(?:$|[\s_-])/i

export const isYearColumn = ({ label, key }: ShownField): boolean =>
  [label, key].some((name) => YEAR_WORDS.test(name ?? ''))

export const isYearLikeNumber = (value: unknown): boolean =>
  isFiniteNumber(value) && Number.isInteger(value) && value >= 1000 && value <= 2999

/** The look that somebody has chosen for the field, when it is one that can be honoured. */
export function declaredFormatOf(field: ShownField): FieldFormat | undefined {
  if (!TAKES_LOOK[fieldKind(field)]) return undefined
  const declared = recordOf(field.display_format)
  const id = textOr(declared.id, '')
  if (id === 'formula' || !valueFormatById(id)) return undefined
  const options = recordOf(declared.options)
  return Object.keys(options).length > 0 ? { id, options } : { id }
}

const SYSTEM_TIMES = ['created_time', 'modified_time']

/** Which value of the store's own a formula field shows. */
export function systemTimeKind({ type, config }: ShownField): string | undefined {
  const system = textOr(recordOf(config).system, '')
  return type === 'formula' && [...SYSTEM_TIMES, 'autonumber'].includes(system) ? system : undefined
}

const isSystemTime = (field: ShownField) => SYSTEM_TIMES.includes(systemTimeKind(field) ?? '')

export const isDatedField = (field: ShownField): boolean =>
  isSystemTime(field) || (field.type === 'range' && fieldKind(field) === 'datetime')

const ISO_DAY = /^\d{4}-\d{2}-\d{2}/
const WITH_TIME = /^\d{4}-\d{2}-\d{2}[T ]\d/
const AT_MIDNIGHT = /^\d{4}-\d{2}-\d{2}[T ]00:00(?::00)?(?:\.0+)?$/

export function valueHasTime(value: unknown): boolean {
  if (typeof value === 'string') return WITH_TIME.test(value) && !AT_MIDNIGHT.test(value)
  return value instanceof Date || typeof value === 'number'
}

export function fieldCarriesTime(field: ShownField, value?: unknown): boolean {
  if (value != null && value !== '') return valueHasTime(value)
  if (isSystemTime(field)) return true
  return recordOf(field.config).kind !== 'date' && textOr(field.format, '').toLowerCase() === 'datetime'
}

/** A moment is shown in the time zone in which the organization's days begin. */
export function withBusinessZone(field: ShownField, look: FieldFormat): FieldFormat {
  const businessZone = businessZoneOf(field)
  if (look.id !== 'datetime' || !businessZone || look.options?.businessZone) return look
  return { ...look, options: { ...look.options, businessZone } }
}

export function dateLookFor(field: ShownField, value?: unknown): FieldFormat | undefined {
  if (!isDatedField(field)) return undefined
  return fieldCarriesTime(field, value) ? withBusinessZone(field, { id: 'datetime' }) : { id: 'date' }
}

/** The text of a date, also in a field of another kind; nothing for what is none. */
export function dateTextFor(field: ShownField, value: unknown, firstDrawn = false): string | undefined {
  const isDay = typeof value === 'string' && ISO_DAY.test(value)
  const look = dateLookFor(field, value) ?? (isDay ? { id: valueHasTime(value) ? 'datetime' : 'date' } : undefined)
  if (!look) return undefined
  const { ok, empty, text, hydrationText } = formatFieldValue(value, look)
  return ok && !empty ? (firstDrawn && hydrationText) || text : undefined
}

const ungroupedYears = (field: ShownField, look: FieldFormat): FieldFormat =>
  look.id === 'number' && isYearColumn(field) && look.options?.useGrouping === undefined
    ? { ...look, options: { ...look.options, useGrouping: false } }
    : look

/** The look of the field's column; nothing where values show as plain text. */
export function formatForField(field: ShownField): FieldFormat | undefined {
  const declared = declaredFormatOf(field)
  if (specialFormatOf(field) === 'rating' && (!declared || declared.id === 'rating')) {
    return { id: 'rating', options: { ...declared?.options, ratingMax: ratingMaxOf(field) } }
  }
  if (declared) return ungroupedYears(field, declared)
  const kind = fieldKind(field)
  if (kind !== 'datetime' && isDatedField(field)) return dateLookFor(field)
  switch (kind) {
    case 'currency':
      return { id: kind, options: { currency: currencyCodeFor(field.unit) } }
    case 'datetime':
      return { id: recordOf(field.config).kind === 'date' ? 'date' : 'datetime' }
    case 'number':
      // No look writes a length of time. Without one it can still be read: "1:30" instead of 5,400 seconds.
      return specialFormatOf(field) === 'duration' ? undefined : ungroupedYears(field, { id: kind })
    case 'percent':
    case 'email':
    case 'url':
    case 'phone':
      return { id: kind }
    default:
      return undefined
  }
}

export const formatForFieldWith = (field: ShownField, look?: FieldFormat | null): FieldFormat | undefined =>
  look ? withBusinessZone(field, look) : formatForField(field)
