import { DIGIT_ZEROS } from './digit-zeros.generated'

const FULL_WIDTH_FORMS = { first: 0xff01, last: 0xff5e, offset: 0xfee0 }
const INVISIBLE = [0xad, 0x200b, 0x200c, 0x200d, 0x2060, 0xfeff]

/** Digits of all scripts as ASCII digits, full-width signs as plain ones, and nothing for what can't be seen. */
const DIGIT_FOLDS: ReadonlyMap<number, string> = (() => {
  const folds = new Map<number, string>()
  for (const zero of DIGIT_ZEROS) for (let digit = 0; digit < 10; digit++) folds.set(zero + digit, String(digit))
  for (let code = FULL_WIDTH_FORMS.first; code <= FULL_WIDTH_FORMS.last; code++) {
    if (!folds.has(code)) folds.set(code, String.fromCodePoint(code - FULL_WIDTH_FORMS.offset))
  }
  for (const code of INVISIBLE) folds.set(code, '')
  return folds
})()

/** What Japanese keyboards write for the signs in "12,500.5", "2027/1/15" and "054-123-4567". */
const SIGNS_OF_WORDS: Readonly<Record<string, string>> = { '、': ',', '。': '.', '・': '/', ー: '-' }

/** The text as an ASCII keyboard would have it. */
export function foldDigits(text: string): string {
  // Most cells of a long column are so, and a look at them takes much less than replacing nothing.
  if (/^[\x20-\x7e]*$/.test(text)) return text
  return text
    .replaceAll(/[^\x20-\x7e]/gu, (character) => DIGIT_FOLDS.get(character.codePointAt(0) ?? 0) ?? character)
    .replaceAll(/^ー|(?<=\d)[、。・ー]/g, (sign) => SIGNS_OF_WORDS[sign] ?? sign)
}
