import { formatMoney } from '@quendal/kit/format'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { numberText, precisionOf, readAmount, readNumber, withAffixes } from './readers'
import { type FieldFormat, type FormatOptions, readingFormat, type ValueFormat } from './value-format'

const DEFAULT_CURRENCY = 'USD'
const DEFAULT_RATING_MAX = 5

export const numberFormat = readingFormat('Number', readNumber, (number, options) =>
  withAffixes(numberText(number, options), options),
)

export const integerFormat = readingFormat('Whole number', readNumber, (number, options) =>
  withAffixes(numberText(number, { ...options, precision: precisionOf(options) ?? 0 }), options),
)

const currencyOf = ({ currency }: FormatOptions) => stringOrEmpty(currency).trim() || DEFAULT_CURRENCY

export const currencyFormat: ValueFormat = {
  label: 'Amount',
  format(value, options) {
    const currency = currencyOf(options)
    const amount = readAmount(value, currency)
    return amount === null ? null : formatMoney(amount, { currency, digits: precisionOf(options) })
  },
}

/** A stored 45 is 45%, whereas `formatPercent` takes fractions. */
export const percentFormat = readingFormat(
  'Percent',
  readNumber,
  (percent, options) => `${numberText(percent, options)}%`,
)

export const ratingFormat = readingFormat(
  'Rating',
  readNumber,
  (stars, { ratingMax }) => `${numberText(stars)} / ${numberText(readNumber(ratingMax) ?? DEFAULT_RATING_MAX)}`,
)

export const measureFormat = readingFormat('Size', readNumber, (size, options) =>
  `${numberText(size, options)} ${stringOrEmpty(options.unit).trim()}`.trimEnd(),
)

/** Writes the numbers of a field where there is little room, as on an axis. Nothing for looks without a sign of their own. */
export function shortNumberFormatOf({ id, options = {} }: FieldFormat): ((value: number) => string) | undefined {
  if (id === 'currency') return (amount) => formatMoney(amount, { currency: currencyOf(options), notation: 'compact' })
  return id === 'percent' ? (percent) => `${Math.round(percent * 10) / 10}%` : undefined
}
