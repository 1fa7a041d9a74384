/*
 * Turns a stored value into text by a chain of attempts, in which the first that has an answer
 * wins. Missing and archived values come first, then special formats, linked records, the look
 * chosen for the column, numbers and dates, and finally the plain shape of the value. A helper
 * answers undefined to pass the value on, and lists of links go through the same chain item by
 * item.
 */
import { type FieldFormat, formatFieldValue } from '@quendal/design-system/value-formats'
import { displayLocale, formatNumber } from '@quendal/kit/format-time'
import { NO_VALUE } from '@quendal/kit/no-value'
import { isFiniteNumber, isRecord, textFieldOf, textOf } from '@quendal/kit/unknown-value'
import { isRowId, sourceArchivedMarker } from '@quendal/records'
import { fieldKind } from '@quendal/records/field-kinds'
import { recordIdOfAddress } from '@quendal/records/record-address'
import { jsonValueOf } from './json-value'
import {
  dateTextFor,
  declaredFormatOf,
  formatForField,
  isYearColumn,
  isYearLikeNumber,
  type ShownField,
  systemTimeKind,
} from './looks'
import { personText, specialValueText } from './special-text'
import { valueSummary } from './value-summary'

/** The words for a record's id or a choice's key; nothing while they are unknown. */
export type RelationWords = (field: ShownField, id: string) => string | undefined

export interface ValueTextOptions {
  readonly words?: RelationWords
  /** Stands where a record's words are still being read. */
  readonly loading?: string
  /** Answers the text that the page showed when it was first drawn. */
  readonly hydrating?: boolean
}

const SOURCE_ARCHIVED = 'Archived'
const LINKED_TYPES = ['relation', 'list']
const LIKE_A_DATE = /^\d{4}-\d{2}-\d{2}/

function lookText(value: unknown, look: FieldFormat | undefined, hydrating: boolean): string | undefined {
  if (!look) return undefined
  // A value that the look can't format, or finds empty, gives undefined, so that fieldValueText
  // goes on to its next attempt.
  const { ok, empty, text, hydrationText } = formatFieldValue(value, look)
  return ok && !empty ? (hydrating && hydrationText) || text : undefined
}

function numberText(field: ShownField, value: number): string {
  // In a year column 1999 stays 1999 and gets no thousands separator.
  const isYear = isYearColumn(field) && isYearLikeNumber(value)
  const digits = isYear ? String(value) : formatNumber(value, displayLocale())
  const unit = field.unit?.trim()
  switch (fieldKind(field)) {
    case 'percent':
      // The number is not multiplied: 25 reads as 25%.
      return `${digits}%`
    case 'currency':
      return `${unit ?? ''}${digits}`
    default:
      return unit ? `${digits} ${unit}` : digits
  }
}

/** The value of any field as text. It always answers something that can be shown. */
export function fieldValueText(field: ShownField, value: unknown, options: ValueTextOptions = {}): string {
  const { words, loading = 'Loading…', hydrating = false } = options
  // Only null and undefined end here; 0, false and empty text go on.
  if (value == null) return NO_VALUE
  if (sourceArchivedMarker(value)) return SOURCE_ARCHIVED
  const special = specialValueText(field, value)
  if (special !== undefined) return special

  const isLinked = LINKED_TYPES.includes(field.type ?? '')
  if (isLinked && Array.isArray(value)) return value.map((item) => fieldValueText(field, item, options)).join(', ')
  if (isLinked && isRecord(value)) {
    const named = textFieldOf(value, 'label') || textFieldOf(value, 'title')
    const id = recordIdOfAddress(value) ?? textFieldOf(value, 'id')
    // personText is asked only when there is a name, because for an id alone it would answer that
    // the person is not in this organization, and the words for the id would never be looked up.
    if (named || id) return named || personText(value.name ? value : undefined) || (words?.(field, id) ?? loading)
  }
  if (isLinked && typeof value === 'string') {
    const known = words?.(field, value)
    // A row id without known words shows as loading. Other unknown texts go on and can be shown as
    // they are.
    if (known !== undefined || isRowId(value)) return known ?? loading
  }

  const declared = declaredFormatOf(field)
  const isYear = declared?.id === 'number' && isYearColumn(field) && isYearLikeNumber(value)
  // A number look chosen for a year column is taken from formatForField, which switches grouping
  // off unless the look sets it.
  const looked = lookText(value, isYear ? (formatForField(field) ?? declared) : declared, hydrating)
  if (looked !== undefined) return looked
  if (isFiniteNumber(value)) return numberText(field, value)

  const isDate =
    fieldKind(field) === 'datetime' ||
    ['created_time', 'modified_time'].includes(systemTimeKind(field) ?? '') ||
    (fieldKind(field) === 'lookup' && typeof value === 'string' && LIKE_A_DATE.test(value))
  const dated = isDate ? dateTextFor(field, value, hydrating) : undefined
  if (dated !== undefined) return dated

  if (typeof value === 'boolean') return value ? 'Yes' : 'No'
  if (Array.isArray(value)) return value.length > 0 ? valueSummary(value) : ''
  if (typeof value === 'object') return jsonValueOf(value) ? valueSummary(value) : '…'
  return textOf(value)
}
