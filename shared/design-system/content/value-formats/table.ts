/*
 * Maps each value format id to the object that labels and formats its values, and finds entries in
 * that map by id, by data type or from a field's description. Entries built here with
 * readingFormat run a reader first and refuse the value when it answers null, while the others
 * take the stored value directly. The lookup by id can answer null but the lookup by type falls
 * back to text, so a caller can try the field's named format first and its type second.
 */
import type { ValueFormatId } from '@quendal/kit/format'
import { displayZoneSlot, intlCache, timeOfDayFormat } from '@quendal/kit/format-time'
import { ownValue } from '@quendal/kit/own-value'
import { fieldOf, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { dateFormat, dateTimeFormat } from './date-formats'
import {
  currencyFormat,
  integerFormat,
  measureFormat,
  numberFormat,
  percentFormat,
  ratingFormat,
} from './number-formats'
import { jsonText, numberText, readList, scalarText } from './readers'
import { storedValueText } from './record-text'
import { colorTokenText, readColorToken } from './tokens/color'
import { fontTokenText, readFontToken } from './tokens/font'
import { motionTokenText, readMotionToken } from './tokens/motion'
import { readOpacity } from './tokens/opacity'
import { readShadowToken, shadowSummary } from './tokens/shadow'
import { type FieldFormat, readingFormat, type ValueFormat } from './value-format'

const VALUE_FORMATS: Readonly<Record<ValueFormatId, ValueFormat>> = {
  // It refuses nothing, since it also serves every field whose type is unknown.
  text: { label: 'Text', format: storedValueText },
  number: numberFormat,
  integer: integerFormat,
  boolean: readingFormat('Yes or no', readYesOrNo, (yes) => (yes ? 'Yes' : 'No')),
  date: dateFormat,
  datetime: dateTimeFormat,
  time: timeOfDayFormat,
  json: { label: 'JSON', format: jsonText },
  array: readingFormat('List', readList, (items) => items.map(storedValueText).join(', ')),
  currency: currencyFormat,
  percent: percentFormat,
  rating: ratingFormat,
  email: { label: 'Email address', format: scalarText },
  url: { label: 'Link', format: scalarText },
  phone: { label: 'Phone number', format: scalarText },
  color_pair: readingFormat('Color', readColorToken, colorTokenText),
  type_style: readingFormat('Type style', readFontToken, fontTokenText),
  shadow: readingFormat('Shadow', readShadowToken, ({ light }) => shadowSummary(light)),
  opacity: readingFormat('Opacity', readOpacity, (opacity) => `${numberText(opacity * 100)}%`),
  motion: readingFormat('Motion', readMotionToken, motionTokenText),
  measure: measureFormat,
}

/** The data types that have a format of their own name. */
const DATA_TYPES: readonly ValueFormatId[] = ['number', 'integer', 'boolean', 'date', 'datetime', 'json', 'array']

/**
 * Only the table's own keys count, so an id such as "toString" gives null and not a method
 * inherited from Object.prototype.
 */
export function valueFormatById(id: string | null | undefined): ValueFormat | null {
  return ownValue(VALUE_FORMATS, id ?? '') ?? null
}

/**
 * A type can have an entry in the table and still read as text here: "currency" is not in
 * DATA_TYPES, so it gets the text format.
 */
export function valueFormatOfType(dataType: string | null | undefined): ValueFormat {
  return VALUE_FORMATS[DATA_TYPES.find((id) => id === dataType) ?? 'text']
}

/** The format that a field's description names under `format`, when it is a known one. */
export function fieldFormatOf(field: unknown): FieldFormat | null {
  const format = fieldOf(field, 'format')
  const id = textFieldOf(format, 'id')
  // An id without an entry gives null, which leaves the choice to the data type. Options that are
  // not a record are dropped while the id stays.
  if (!valueFormatById(id)) return null
  const options = fieldOf(format, 'options')
  return isRecord(options) ? { id, options } : { id }
}

/** Makes the page-wide records that the formats read, ahead of the first value. The table itself loads with the module. */
export function initFieldFormats(): void {
  displayZoneSlot()
  intlCache()
}

/**
 * Compares the value's text, so true, "TRUE" and " yes " all read as yes. Other words give null,
 * not false, so that the format refuses them and does not show "No".
 */
function readYesOrNo(value: unknown): boolean | null {
  const word = scalarText(value)?.trim() ?? ''
  if (/^(?:true|yes|1)$/i.test(word)) return true
  return /^(?:false|no|0)$/i.test(word) ? false : null
}
