import { typingLocale } from '@quendal/kit/format-time'
import { currenciesOfSign } from '@quendal/kit/written-number'

/** The codes of the currencies that a word may name. Other units have none. */
type Units = ReadonlyMap<string, ReadonlySet<string>>

/** The signs of initials belong to them: "ج.م" and 'ש"ח' are one word each. */
export const wordsIn = (text: string): readonly string[] =>
  text.match(/\p{L}[\p{L}\p{M}]*(?:[."״]\p{L}[\p{L}\p{M}]*)*/gu) ?? []

const known = new Map<string, Units>()

/** Many languages have a word for one thing, one for two, and one for five: "złoty", "złote", "złotych". */
const COUNTS = [1, 2, 5]

/** How units and currencies are written in that language: "kg", "hours", "kr", "dollars". */
function unitsIn(locale: string): Units {
  const before = known.get(locale)
  if (before) return before
  const units = new Map<string, Set<string>>()
  const note = (options: Intl.NumberFormatOptions) => {
    const format = new Intl.NumberFormat(locale, { ...options, maximumFractionDigits: 0 })
    for (const count of COUNTS) {
      const written = format.formatToParts(count).find(({ type }) => type === 'unit' || type === 'currency')?.value
      const words = wordsIn(written?.toLowerCase() ?? '')
      // Of "US dollars" people write the second word, and of "złotych polskich" and "francs suisses" the first. Of "ج.م"
      // it is often the first letter.
      const first = locale === 'en' ? [] : words.slice(0, 1)
      for (const word of [...words.slice(-1), ...first, ...first.flatMap((one) => one.split('.'))]) {
        const codes = units.get(word) ?? new Set()
        if (options.currency) codes.add(options.currency)
        units.set(word, codes)
      }
    }
  }
  for (const unit of Intl.supportedValuesOf('unit')) {
    for (const unitDisplay of ['narrow', 'short', 'long'] as const) note({ style: 'unit', unit, unitDisplay })
  }
  for (const currency of Intl.supportedValuesOf('currency')) {
    units.set(currency.toLowerCase(), new Set([currency]))
    for (const currencyDisplay of ['narrowSymbol', 'name'] as const)
      note({ style: 'currency', currency, currencyDisplay })
  }
  known.set(locale, units)
  return units
}

/** In English, and as the person's computer has it. */
const unitsHere = (): readonly Units[] => ['en', typingLocale('numbers')].map(unitsIn)

/** The codes of all currencies that a word beside an amount may name: "zł", "kr", "dollars". */
export function currenciesNamed(word: string): readonly string[] {
  const named = unitsHere().flatMap((units) => [...(units.get(word.toLowerCase()) ?? [])])
  return [...new Set([...currenciesOfSign(word), ...named])]
}

/** Whether a word beside a number says of what it is so many. */
export const isKnownUnit = (word: string): boolean =>
  currenciesOfSign(word).length > 0 || unitsHere().some((units) => units.has(word.toLowerCase()))
