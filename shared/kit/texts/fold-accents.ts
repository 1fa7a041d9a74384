import { foldDigits } from './fold-digits'
import { withPlainQuotes } from './quotes'

/** Most texts have nothing to fold, and tables search a great many. */
const PLAIN = /^[\0-~]*$/

/** Letters that are no other letter with a mark on it, as people write them who lack their keys. */
const OWN_LETTERS: Readonly<Record<string, string>> = {
  ...{ ł: 'l', ø: 'o', đ: 'd', ß: 'ss', æ: 'ae', œ: 'oe', ı: 'i' },
  // Capitals become the letter for the ends of words wherever the typing stops: "ΠΑΡΑΔΟΣ" is "παραδος".
  ς: 'σ',
  // Arabs often write the first letters for the others at the ends of words. The last ones are Persian.
  ...{ ة: 'ه', ى: 'ي', ٱ: 'ا', ی: 'ي', ک: 'ك' },
  // It only makes words longer: "محـــمد".
  ـ: '',
  ...{ '٫': '.', '٬': ',' },
}
/** With the digits of all scripts but the Latin one, and marks that can't be seen. */
const OWN_LETTER = new RegExp(String.raw`[${Object.keys(OWN_LETTERS).join('')}\p{Cf}]|[^\P{Nd}\d]`, 'gu')

/**
 * Marks, but not those that make other words: of Japanese letters, where "かぎ" is a key and "かき" a persimmon, and the vowels
 * of Thailand and India, where "หมู" is pork and "หมี่" noodles. Only Arabic and Hebrew vowels may be left out.
 */
const ACCENTS = /(?![\u3099\u309a])(?=\p{M})[\P{Alpha}\p{sc=Zinh}\p{sc=Arab}\p{sc=Hebr}]/gu
const MARKED_KANA = /.[\u3099\u309a]/gu

const withoutAccents = (text: string) =>
  text
    .normalize('NFKD')
    .replace(ACCENTS, '')
    .replace(MARKED_KANA, (letter) => letter.normalize('NFC'))

const foldedLetter = (letter: string) => OWN_LETTERS[letter] ?? foldDigits(letter).replace(/\p{Cf}/u, '')

/** The text as a search compares it: "sao" finds "São Paulo", "١٢" finds "12", and "м'ята" finds "м’ята". */
export function foldAccents(text: string): string {
  const folded = (PLAIN.test(text) ? text : withPlainQuotes(withoutAccents(text))).toLowerCase()
  return PLAIN.test(folded) ? folded : folded.replace(OWN_LETTER, foldedLetter)
}
