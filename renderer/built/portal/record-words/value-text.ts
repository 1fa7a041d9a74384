import { type FieldFormat, formatFieldValue } from '@quendal/design-system/value-formats'
import { isUuid } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import type { ShownField } from './shown-field'

type DateKind = 'date' | 'datetime'

const DATE_TYPES: Readonly<Record<string, DateKind>> = {
  date: 'date',
  datetime: 'datetime',
  timestamp: 'datetime',
  timestamptz: 'datetime',
}

const DATE_TEXT = /^\d{4}-\d{2}-\d{2}$/
const DATE_TIME_TEXT = /^\d{4}-\d{2}-\d{2}[T ]\d{2}:\d{2}/

export const dateKindOf = ({ type }: ShownField): DateKind | undefined => ownValue(DATE_TYPES, type.toLowerCase())

export const isDateText = (value: unknown): value is string => typeof value === 'string' && DATE_TEXT.test(value)

const isDateTimeText = (value: unknown) => typeof value === 'string' && DATE_TIME_TEXT.test(value)

/** Nobody can read an id, so none is ever shown. */
const isOnlyIds = (value: unknown) =>
  Array.isArray(value) ? value.length > 0 && value.every((entry) => isUuid(entry)) : isUuid(value)

/** A plain day has no time to show. */
const formatFor = (value: unknown, format: FieldFormat): FieldFormat =>
  format.id === 'datetime' && isDateText(value) ? { ...format, id: 'date' } : format

/** Empty when the format refuses the value: what it would show instead may hold ids. */
function formatted(value: unknown, format: FieldFormat | null): string {
  if (!format) return ''
  const { ok, text } = formatFieldValue(value, formatFor(value, format))
  return ok ? text : ''
}

/** A moment as the organization's clocks show it, whatever the zone of whoever reads it. */
function zonedDateTimeText(value: unknown, field: ShownField): string {
  const { format, zone } = field
  const isMoment = isDateTimeText(value) && dateKindOf(field) !== 'date' && (format?.id ?? 'datetime') === 'datetime'
  return isMoment && zone
    ? formatted(value, { id: 'datetime', options: { ...format?.options, businessZone: zone } })
    : ''
}

function plainText(value: unknown): string {
  if (Array.isArray(value)) return value.map(plainText).filter(Boolean).join(', ')
  return ['string', 'number', 'boolean'].includes(typeof value) ? String(value) : ''
}

/** A value in words; empty when there is nothing to read in it. */
export function valueText(value: unknown, field: ShownField): string {
  const special = field.textOf?.(value)
  if (special !== undefined) return special
  if (isOnlyIds(value)) return ''
  const text = zonedDateTimeText(value, field) || formatted(value, field.format)
  if (text) return text
  if (typeof value === 'number') return formatted(value, { id: 'number' })
  if (typeof value !== 'string') return plainText(value)
  const kind = dateKindOf(field) ?? (isDateTimeText(value) ? 'datetime' : isDateText(value) ? 'date' : undefined)
  return (kind && formatted(value, { id: kind })) || value
}
