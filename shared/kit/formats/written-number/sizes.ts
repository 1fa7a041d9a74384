// What people write behind a number for thousands, millions and more: "R$ 3 mi", "12.5 lakh", "1,25 mil. Kč".
import { typingLocale } from '../format-time/display-settings'

type Sizes = ReadonlyMap<string, number>

const known = new Map<string, Sizes>()

/** Many languages have several words: "milion", "1,5 milionu", "2 miliony", "5 milionů". */
const COUNTS = [1, 1.5, 2, 3, 5]

/** By the words in small letters, without a full stop at their end. */
function sizesIn(locale: string, compactDisplay: 'short' | 'long'): Sizes {
  const question = `${locale} ${compactDisplay}`
  const before = known.get(question)
  if (before) return before
  const sizes = new Map<string, number>()
  const options = { notation: 'compact', compactDisplay, maximumFractionDigits: 1 } as const
  const format = new Intl.NumberFormat(locale, { ...options, numberingSystem: 'latn' })
  for (let size = 1e3; size <= 1e12; size *= 10) {
    for (const count of COUNTS) {
      const parts = format.formatToParts(size * count)
      const textOf = (...types: string[]) =>
        parts.flatMap(({ type, value }) => (types.includes(type) ? value : [])).join('')
      const shown = Number(textOf('integer', 'fraction')) / 10 ** textOf('fraction').length
      const word = plainWord(textOf('compact'))
      if (word && shown > 0 && !sizes.has(word)) sizes.set(word, Math.round((size * count) / shown))
    }
  }
  known.set(question, sizes)
  return sizes
}

/** Not all engines know them. */
const INDIAN: Sizes = new Map([
  ['lakh', 1e5],
  ['crore', 1e7],
])

const plainWord = (word: string) => word.toLowerCase().replace(/\s+/g, ' ').replace(/\.$/, '')

/**
 * How much the number before the word is multiplied by; nothing for any other word. Minutes and tonnes are short, too, and so is
 * "Cr" for a credit: only beside money are "min" and "t" thousands, and "Cr" crores.
 */
export function sizeNamed(written: string, isMoney: boolean): number | undefined {
  const [word, locale] = [plainWord(written), typingLocale('numbers')]
  // English answers are read everywhere: their "billion" isn't the German one.
  const inWords = sizesIn('en', 'long').get(word) ?? INDIAN.get(word) ?? sizesIn(locale, 'long').get(word)
  if (inWords !== undefined) return inWords
  return isMoney ? sizesIn(locale, 'short').get(word) : undefined
}
