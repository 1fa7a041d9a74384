/*
 * Turns a field's raw value into display text. A number is a time only if both its key and its
 * size say so, a string if its form does; whatever fails these tests keeps its plain text.
 */
import { momentOfNumber } from '@quendal/data-table/rules/columns/moments'
import { searchWords } from '@quendal/data-table/rules/filters/cell-texts'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { displayLocale, displayZoneOptions, isIsoDay, kitDateText, parseInstant } from '@quendal/kit/format-time'
import { isFiniteNumber } from '@quendal/kit/unknown-value'

const DATE_TIME = /^\d{4}-\d{2}-\d{2}[T ]\d{2}:\d{2}/
const TIME_WORDS = ['at', 'time', 'date', 'timestamp', 'created', 'updated', 'modified', 'due', 'expires']

/**
 * Splits "createdAt" into "created At" first, since a word must match whole.
 */
const namesTime = (key: string) =>
  searchWords(key.replace(/(\p{Ll})(\p{Lu})/gu, '$1 $2').replaceAll('_', ' ')).some((word) => TIME_WORDS.includes(word))

/** Since 1970, in seconds or in milliseconds. */
const isEpochTime = (size: number) => (size >= 1e9 && size < 1e11) || (size >= 1e12 && size < 1e14)

const momentText = (moment: Date | null, given: unknown) =>
  moment && kitDateText(moment, 'datetime', displayLocale(), displayZoneOptions(given))

/** The value of one field of a row, where its fields are shown one by one. */
export function rowFieldValueText(key: string, value: unknown): string {
  const text = cellText(value)
  if (isFiniteNumber(value) && namesTime(key) && isEpochTime(Math.abs(value))) {
    const moment = new Date(momentOfNumber(value))
    return momentText(moment, moment) ?? text
  }
  if (typeof value !== 'string') return text
  const trimmed = value.trim()
  // The day is parsed as midnight UTC and so must be shown in UTC: a zone west of it would give
  // the day before.
  if (isIsoDay(trimmed)) return kitDateText(new Date(trimmed), 'date', displayLocale(), { timeZone: 'UTC' })
  // Returns the text untrimmed, as it was stored.
  if (!DATE_TIME.test(trimmed)) return value
  return momentText(parseInstant(trimmed), trimmed) ?? value
}
