import { typingLocale } from '@quendal/kit/format-time/display-settings'
import { gregorianFormat, usedLocale } from './locale'
import { withLetterForApostrophe } from './plain-date'

/** The forms of each month or weekday, from 0 on. */
type Words = readonly (readonly string[])[]

const MOST_KEPT = 64
const kept = new Map<string, readonly Words[]>()

/** Marks of the writing direction and joiners, which some locales put into their dates and names. */
const INVISIBLE = /\p{Cf}/gu

/** The form in which typed texts and the locales' words are compared. */
export const plainText = (text: string): string =>
  withLetterForApostrophe(text.toLowerCase().replace(INVISIBLE, '').normalize('NFC'))

const ACCENTS = /[\u0300-\u036f]/g
const withoutAccents = (text: string): string => text.normalize('NFD').replace(ACCENTS, '').replaceAll('ı', 'i')

const DAY_OF_MONTH = { day: 'numeric', month: 'long' } as const

function partOf(format: Intl.DateTimeFormat, date: Date, type: Intl.DateTimeFormatPartTypes): string {
  const parts = format.formatToParts(date)
  const place = parts.findIndex((part) => part.type === type)
  // Hebrew writes "in January" as one word.
  const [prefix = ''] = /\p{L}+$/u.exec(parts[place - 1]?.value ?? '') ?? []
  return plainText(prefix + (parts[place]?.value ?? ''))
    .replaceAll('.', '')
    .trim()
}

/** "5. januara" and "5. septembra" are what people write there. Their locales don't say so. */
const DECLINED = /^(?:sr|bs)\b/
const declined = (month: string): string =>
  /[а-я]/.test(month) ? `${month.replace(/бар$/, 'бр')}а` : `${month.replace(/bar$/, 'br')}a`

function formsOf(locale: string, kind: 'month' | 'weekday', dates: readonly Date[]): Words {
  // Many languages decline a month that has a day beside it.
  const formats = (['long', 'short'] as const).flatMap((length) => [
    gregorianFormat(locale, { [kind]: length }),
    ...(kind === 'month' ? [gregorianFormat(locale, { ...DAY_OF_MONTH, month: length })] : []),
  ])
  // Vietnamese counts its months: "tháng 12" is December, and by itself "tháng" is none.
  const isName = (form: string) => form !== '' && !/\d/.test(form)
  return dates.map((date) => {
    const [full = '', ...others] = formats.map((format) => partOf(format, date, kind))
    const more = kind === 'month' && DECLINED.test(locale) ? [declined(full)] : []
    return [...new Set([full, ...others, ...more])].filter(isName)
  })
}

/** The words of the locale, by default the page's, then those of the person's formats and language, then the English ones. */
function wordsOf(locale: string | undefined, kind: 'month' | 'weekday', dates: readonly Date[]): readonly Words[] {
  const own = [typingLocale('days'), globalThis.navigator?.language]
  const locales = [...new Set([locale, ...own, 'en-US'].map(usedLocale))]
  const key = `${kind} ${locales}`
  const known = kept.get(key)
  if (known) return known
  if (kept.size >= MOST_KEPT) kept.clear()
  const made = locales.map((one) => formsOf(one, kind, dates))
  kept.set(key, made)
  return made
}

const MONTHS = Array.from({ length: 12 }, (_, month) => new Date(Date.UTC(2024, month, 1)))
/** From a Sunday on. */
const WEEKDAYS = Array.from({ length: 7 }, (_, day) => new Date(Date.UTC(2024, 2, 3 + day)))

const monthWords = (locale: string | undefined) => wordsOf(locale, 'month', MONTHS)
const weekdayWords = (locale: string | undefined) => wordsOf(locale, 'weekday', WEEKDAYS)

function placeOf(languages: readonly Words[], word: string, spell: (form: string) => string): number | undefined {
  for (const words of languages) {
    const exact = words.findIndex((forms) => forms.some((form) => spell(form) === word))
    if (exact >= 0) return exact
    const begun = words.findIndex((forms) => word.length >= 3 && forms.some((form) => spell(form).startsWith(word)))
    if (begun >= 0) return begun
  }
  return undefined
}

/**
 * Which month or weekday the word is, else the first that it begins. Only then may accents be missing, as they often
 * are in capitals: in Slovak they alone tell "st" (Wednesday) from "št".
 */
const wordIndex = (languages: readonly Words[], word: string): number | undefined =>
  placeOf(languages, word, (form) => form) ?? placeOf(languages, withoutAccents(word), withoutAccents)

/** As German spreadsheets write it. No locale says so. */
const MARCH = 'mrz'

/** As Chinese, Japanese and Korean count their months: "3月". */
const COUNTED_MONTH = /^(1[0-2]|0?[1-9])[月월]$/

/** The month that the word names, from 0 on. */
export function monthNamed(word: string, locale?: string): number | undefined {
  const plain = plainText(word)
  const [, count] = COUNTED_MONTH.exec(plain) ?? []
  if (count) return Number(count) - 1
  return plain === MARCH ? 2 : wordIndex(monthWords(locale), plain)
}

/** The weekday that the word names, from Sunday on. */
export const weekdayNamed = (word: string, locale?: string) => wordIndex(weekdayWords(locale), plainText(word))
