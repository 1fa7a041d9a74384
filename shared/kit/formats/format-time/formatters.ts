// Making a locale-aware formatter costs far more than using one, so each is made once and kept.
import { globalSlot } from '../../values/global-slot'
import { nullIfThrown } from '../../values/null-if-thrown'

export const DEFAULT_LOCALE = 'en-US'

/**
 * The limit holds for each map by itself.
 */
const MOST_CACHED = 64

/** The cache of the value formats. */
export interface IntlCache {
  readonly numberFormats: Map<string, Intl.NumberFormat>
  readonly dateFormats: Map<string, Intl.DateTimeFormat>
  /** How many formatters were made into the two maps since the page loaded. */
  built: number
}

/** What the cache holds under the key, made on a miss. A full cache is emptied: pages use few sets of options. */
export function cachedIntl<Formatter>(cache: Map<string, Formatter>, key: string, make: () => Formatter): Formatter {
  // Undefined marks a miss, so `make` must not return it. False is a kept value, which lets
  // `isValidLocale` remember refused names too.
  const kept = cache.get(key)
  if (kept !== undefined) return kept
  // Made before the cache is emptied or written: when `make` throws, the kept entries stay and
  // nothing is stored under the key.
  const made = make()
  if (cache.size >= MOST_CACHED) cache.clear()
  cache.set(key, made)
  return made
}

/**
 * The options count in the order they are written: `{ month, day }` and `{ day, month }` get two
 * keys and two formatters.
 */
export function intlCacheKey(locale: string, options?: object): string {
  return options ? `${locale}\0${JSON.stringify(options)}` : locale
}

export function cachedNumberFormat(locale: string, options?: Intl.NumberFormatOptions): Intl.NumberFormat {
  const cache = globalSlot('quendal.kit.number-formats', () => new Map<string, Intl.NumberFormat>())
  return cachedIntl(cache, intlCacheKey(locale, options), () => new Intl.NumberFormat(usableLocale(locale), options))
}

export function formatNumber(value: number, locale: string, options?: Intl.NumberFormatOptions): string {
  return cachedNumberFormat(locale, options).format(value)
}

/**
 * An unusable locale is replaced, but a time zone the platform refuses makes this throw.
 * `isValidTimeZone` relies on that.
 */
export function cachedDateFormat(locale: string, options: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  const cache = globalSlot('quendal.kit.date-formats', () => new Map<string, Intl.DateTimeFormat>())
  return cachedIntl(cache, intlCacheKey(locale, options), () => new Intl.DateTimeFormat(usableLocale(locale), options))
}

/**
 * These maps are separate from those of `cachedNumberFormat` and `cachedDateFormat`, whose
 * formatters are not counted in `built`.
 */
export function intlCache(): IntlCache {
  return globalSlot<IntlCache>('quendal.design-system.intl-cache', () => ({
    numberFormats: new Map(),
    dateFormats: new Map(),
    built: 0,
  }))
}

export function valueNumberFormat(locale: string, options?: Intl.NumberFormatOptions): Intl.NumberFormat {
  // Runs on a miss alone, so `built` grows with the formatters made and not with the requests.
  const make = () => counted(new Intl.NumberFormat(usableLocale(locale), options))
  return cachedIntl(intlCache().numberFormats, intlCacheKey(locale, options), make)
}

export function valueDateFormat(locale: string, options: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  const make = () => counted(new Intl.DateTimeFormat(usableLocale(locale), options))
  return cachedIntl(intlCache().dateFormats, intlCacheKey(locale, options), make)
}

function counted<Formatter>(made: Formatter): Formatter {
  intlCache().built++
  return made
}

export function isValidTimeZone(zone: unknown): boolean {
  if (typeof zone !== 'string' || !zone.trim()) return false
  // The formatter made for the check is kept, so asking again for a good zone is cheap. A refused
  // zone stores nothing and is tried anew each time.
  return nullIfThrown(() => cachedDateFormat(DEFAULT_LOCALE, { timeZone: zone })) !== null
}

export function isValidLocale(locale: unknown): locale is string {
  if (typeof locale !== 'string') return false
  const cache = globalSlot('quendal.kit.valid-locales', () => new Map<string, boolean>())
  // This checks the form of the tag: a well-formed one passes even if the platform has no data for
  // that language.
  return cachedIntl(cache, locale, () => nullIfThrown(() => Intl.getCanonicalLocales(locale)) !== null)
}

function usableLocale(locale: string): string {
  return isValidLocale(locale) ? locale : DEFAULT_LOCALE
}
