import type { ComputerFormats } from './display-settings'
import { isValidLocale } from './formatters'

const DAYS_FIELD = 'day-formats'
const NUMBERS_FIELD = 'number-formats'
export const FORMAT_FIELDS: readonly string[] = [DAYS_FIELD, NUMBERS_FIELD]

/** "de-CH" for "de_CH.UTF-8"; nothing for "C", which is nobody's. */
function localeOf(name: string | undefined): string | undefined {
  const [, language, country] = /^([a-z]{2,3})_([A-Z]{2})\b/.exec(name ?? '') ?? []
  return language && `${language}-${country}`
}

/**
 * For the query of a page's address, by which formats the system writes days and numbers. People choose them beside the
 * language, and the engine tells pages the language alone.
 */
export function formatFields(env: Readonly<Record<string, string | undefined>>): Record<string, string> {
  const formatsOf = (name: string) => localeOf(env.LC_ALL || env[name] || env.LANG)
  const [days, numbers] = [formatsOf('LC_TIME'), formatsOf('LC_NUMERIC')]
  return { ...(days && { [DAYS_FIELD]: days }), ...(numbers && { [NUMBERS_FIELD]: numbers }) }
}

export function formatsInAddress(search: string): ComputerFormats {
  const query = new URLSearchParams(search)
  const [days, numbers] = FORMAT_FIELDS.map((field) => query.get(field))
  return { ...(isValidLocale(days) && { days }), ...(isValidLocale(numbers) && { numbers }) }
}
