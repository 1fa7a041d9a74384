import { plainDate } from '@quendal/design-system/typed-dates'
import { type DateOrder, dateOrderOf, typingLocale } from '@quendal/kit/format-time'
import { readTypedDate, type TypedDateOptions } from './typed-date'

/** Whether it is the name of a month or a weekday, the reader of dates knows. */
const NAME = String.raw`\p{L}[\p{L}\p{M}]+(?:-\p{L}+)*`
const DATE = new RegExp(
  // The first word may be a weekday, as may the last one.
  String.raw`^(?:${NAME}\.?,? )?(?:den )?(?:${[
    String.raw`\d{4}-\d{2}-\d{2}(?:[T ]\d{1,2}:\d{2}(?::\d{2}(?:\.\d+)?)?(?:Z|[+-]\d{2}:?\d{2})?)?`,
    String.raw`\d{1,2}/\d{1,2}/\d{2,4}`,
    // They have as many digits as phone numbers.
    String.raw`\d{1,2}([.-]) ?\d{1,2}\1 ?\d{4}\.?`,
    String.raw`\d{2}\.\d{2}\.\d{2}`,
    String.raw`\d{4}[./] ?\d{1,2}[./] ?\d{1,2}\.?`,
    String.raw`${NAME}\.? \d{1,2}(?:st|nd|rd|th)?,? \d{4}`,
    String.raw`\d{1,2}(?:st|nd|rd|th|er|\.)? (?:de )?${NAME}\.?,? (?:del? )?(?:\d{2}){1,2}\.?`,
    String.raw`\d{4} \d{1,2}[月월] \d{1,2}(?: ${NAME})?`,
    String.raw`\d{4}\. ${NAME}\.? \d{1,2}\.`,
    String.raw`\d{1,2}-${NAME}-(?:\d{2}){1,2}`,
  ].join('|')})(?: ?\(\p{L}+\)|,? \p{L}[\p{L}\p{M}]{3,})?(?:,? (?:at )?\d{1,2}:\d{2}(?::\d{2})?(?: ?[ap]m)?)?$`,
  'iu',
)

/** Whether a text is written as a date with its year, in whatever country. There may be no such day. */
export const looksLikeDate = (text: string): boolean => DATE.test(plainDate(text))

export interface DateColumn {
  /** What to store, by the text as it was given. */
  readonly readings: ReadonlyMap<string, string>
  /** The texts that are no dates. */
  readonly unread: readonly string[]
  /** Reads the column's texts in their order of day and month. */
  readonly locale: string
}

function readAll(texts: ReadonlySet<string>, options: TypedDateOptions & { locale: string }): DateColumn {
  const readings = new Map<string, string>()
  const unread: string[] = []
  for (const text of texts) {
    const date = readTypedDate(text.trim(), options)
    const value = date.ok && (options.withTime ? date.instant : date.day)
    if (value) readings.set(text, value)
    else unread.push(text)
  }
  return { readings, unread, locale: options.locale }
}

/** Answers name months in the language of their question, which may be neither that of the page nor the computer's. */
const LANGUAGES = 'ar cs da de el es fi fr he hr hu id it nb nl pl pt ro ru sv th tr uk'.split(' ')

/** With its whole year: "3 set 12" is an exercise to most, and a day in September to Italians. */
const WORDED = /(?:\p{L}{3}|\p{Script=Thai}).*\p{Nd}{4}/u

/** The column with the dates whose months another language names. "Listopad" is another month in Polish than in Croatian. */
function withOtherLanguages(column: DateColumn, options: TypedDateOptions): DateColumn {
  const worded = new Set(column.unread.filter((text) => WORDED.test(text) && looksLikeDate(text.trim())))
  const [first] = worded
  if (first === undefined) return column
  const [found, ...others] = LANGUAGES.filter((locale) => readTypedDate(first.trim(), { locale }).ok)
    .map((locale) => readAll(worded, { ...options, locale }))
    .filter(({ unread }) => unread.length === 0)
  const isClear = others.every(({ readings }) =>
    [...readings].every(([text, day]) => found?.readings.get(text) === day),
  )
  if (!found || !isClear) return column
  return {
    ...column,
    readings: new Map([...column.readings, ...found.readings]),
    unread: column.unread.filter((text) => !worded.has(text)),
  }
}

/** Countries that write days otherwise. */
const OTHER_ORDERS: Readonly<Record<DateOrder, readonly string[]>> = {
  dmy: ['en-US'],
  mdy: ['en-GB'],
  ymd: ['en-GB', 'en-US'],
}

interface DateColumnOptions extends TypedDateOptions {
  /** In whose order days are read that could be meant in several. By default, in that of `locale`. */
  readonly inDoubt?: string | undefined
}

/**
 * A column is written in one order of day and month: that of the reader's country, unless only another one makes dates
 * of all its values. Words such as "soon" are no dates in either order, and say nothing about it.
 */
export function readDateColumn(values: Iterable<string>, given: DateColumnOptions = {}): DateColumn {
  const texts = new Set([...values].filter((value) => value.trim() !== ''))
  const { inDoubt, ...options } = given
  const { locale = typingLocale('days') } = options
  const usual = readAll(texts, { ...options, locale })
  const beside = inDoubt === undefined ? usual : readAll(texts, { ...options, locale: inDoubt })
  if (usual.unread.length === 0) return beside.unread.length === 0 ? beside : usual
  const other = OTHER_ORDERS[dateOrderOf(locale)]
    .map((country) => readAll(texts, { ...options, locale: country }))
    .find(({ unread }) => unread.length < usual.unread.length && unread.every((text) => !usual.readings.has(text)))
  return withOtherLanguages(other ?? (beside.unread.length > usual.unread.length ? usual : beside), options)
}

/** As many of the first texts of a column tell. */
const TEXTS_ASKED = 200

/**
 * The locale in whose order the days of a table are written, where that isn't the person's and one of its columns tells: whoever
 * leaves on "15/01/2027" has not arrived on the first of April by "04/01/2027".
 */
export function dayLocaleAmong(columns: readonly (readonly string[])[]): string | undefined {
  const dates = columns.map((texts) => texts.slice(0, TEXTS_ASKED).filter((text) => looksLikeDate(text.trim())))
  const usual = typingLocale('days')
  const other = dates.map((texts) => readDateColumn(texts).locale).find((locale) => locale !== usual)
  const isOfAll = dates.every((texts) => readDateColumn(texts, { locale: other ?? usual }).locale === other)
  return isOfAll ? other : undefined
}

/**
 * The moments in a column of dates, by which it can be sorted; nothing for a column of anything else. Words such as "soon" may
 * stand among the dates.
 */
export function momentsInColumn(values: readonly string[]): readonly (number | null)[] | undefined {
  const written = values.filter((value) => /\p{Nd}/u.test(value))
  if (written.length === 0 || !written.every((value) => looksLikeDate(value.trim()))) return undefined
  const { readings } = readDateColumn(written, { withTime: true })
  return values.map((value) => {
    const moment = readings.get(value)
    return moment === undefined ? null : Date.parse(moment)
  })
}
