import { typingLocale } from '@quendal/kit/format-time'

const known = new Map<string, ReadonlySet<string>>()

/** What the Swiss write for francs. No locale says it. */
const FRANCS = ['fr', 'sfr']

/** How units and currencies are written in that language: "kg", "hours", "kr", "dollars". */
function unitsIn(locale: string): ReadonlySet<string> {
  const before = known.get(locale)
  if (before) return before
  const words = new Set(FRANCS)
  const note = (options: Intl.NumberFormatOptions) => {
    const format = new Intl.NumberFormat(locale, { ...options, maximumFractionDigits: 0 })
    for (const count of [1, 2]) {
      const written = format.formatToParts(count).find(({ type }) => type === 'unit' || type === 'currency')?.value
      // Of "US dollars" people write the second word.
      for (const word of written
        ?.toLowerCase()
        .match(/\p{L}+/gu)
        ?.slice(-1) ?? [])
        words.add(word)
    }
  }
  for (const unit of Intl.supportedValuesOf('unit')) {
    for (const unitDisplay of ['narrow', 'short', 'long'] as const) note({ style: 'unit', unit, unitDisplay })
  }
  for (const currency of Intl.supportedValuesOf('currency')) {
    words.add(currency.toLowerCase())
    for (const currencyDisplay of ['narrowSymbol', 'name'] as const)
      note({ style: 'currency', currency, currencyDisplay })
  }
  known.set(locale, words)
  return words
}

/** Whether a word beside a number says of what it is so many, in English or as the person's computer has it. */
export function isKnownUnit(word: string): boolean {
  const lower = word.toLowerCase()
  return unitsIn('en').has(lower) || unitsIn(typingLocale('numbers')).has(lower)
}
