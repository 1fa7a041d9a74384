import { nullIfThrown } from '../../values/null-if-thrown'
import { isFiniteNumber, stringOrEmpty } from '../../values/unknown-value'
import { displayLocale } from '../format-time/display-settings'
import { cachedNumberFormat, formatNumber } from '../format-time/formatters'
import { NO_VALUE } from '../no-value'
import { usableDecimals } from './magnitude'

export interface MoneyOptions {
  readonly currency: string
  /** The text for a value that is no finite number. */
  readonly unknown?: string
  readonly locale?: string
  /** "minor": the amount counts the currency's smallest unit, such as cents. */
  readonly unit?: 'major' | 'minor'
  readonly notation?: 'standard' | 'compact'
  /** How many decimals; "whole" leaves them off when they are all 0. By default the currency's own. */
  readonly digits?: 'whole' | number
}

const USUAL_DECIMALS = 2

const formatOf = (currency: string, locale: string) =>
  nullIfThrown(() => cachedNumberFormat(locale, { style: 'currency', currency }))

const minorPerMajorIn = (format: Intl.NumberFormat | null) =>
  10 ** (format?.resolvedOptions().maximumFractionDigits ?? USUAL_DECIMALS)

/** How many of its smallest units make one of the currency: 100 cents a dollar, but 1 yen a yen. */
export const minorPerMajor = (currency: string): number => minorPerMajorIn(formatOf(currency, displayLocale()))

/** An amount of money. With a malformed currency code it is a plain number with the code behind it. */
export function formatMoney(value: unknown, options: MoneyOptions): string {
  const { unknown = NO_VALUE, locale = displayLocale(), unit, notation, digits } = options
  if (!isFiniteNumber(value)) return unknown
  const currency = stringOrEmpty(options.currency).trim().toUpperCase()
  const style = { style: 'currency', currency } as const

  const format = formatOf(currency, locale)
  const unitsPerMajor = minorPerMajorIn(format)
  const amount = unit === 'minor' ? value / unitsPerMajor : value

  if (!format) return `${formatNumber(amount, locale, exactly(USUAL_DECIMALS))} ${currency}`.trimEnd()
  if (notation === 'compact') {
    const short = { ...style, notation, minimumFractionDigits: 0, maximumFractionDigits: 1 } as const
    // English has a capital K, but counts beside it are written "1.2k".
    return formatNumber(amount, locale, short).replace(/(?<=\d)K/, 'k')
  }
  const isWhole = digits === 'whole' && Math.round(Math.abs(amount) * unitsPerMajor) % unitsPerMajor === 0
  if (isWhole) return formatNumber(amount, locale, { ...style, ...exactly(0) })
  if (typeof digits === 'number') return formatNumber(amount, locale, { ...style, ...exactly(usableDecimals(digits)) })
  return format.format(amount)
}

function exactly(decimals: number): Intl.NumberFormatOptions {
  return { minimumFractionDigits: decimals, maximumFractionDigits: decimals }
}
