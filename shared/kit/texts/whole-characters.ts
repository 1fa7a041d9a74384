// An emoji is two units of a text, and no cut may fall between them.

export const isHighSurrogate = (unit: number): boolean => unit >= 0xd800 && unit <= 0xdbff
export const isLowSurrogate = (unit: number): boolean => unit >= 0xdc00 && unit <= 0xdfff

/** Whether the offset lies between the two halves of one character. */
export const splitsPair = (text: string, offset: number): boolean =>
  isLowSurrogate(text.charCodeAt(offset)) && isHighSurrogate(text.charCodeAt(offset - 1))

/** Accents, and the vowels and tones that stand above and below letters of Thai, Hindi and Arabic. */
const MARK = /^\p{M}/u

/** The text's beginning, at most so long, without half a character or a letter without its marks at its end. */
export function wholeStart(text: string, longest: number): string {
  let end = Math.min(longest, text.length)
  while (end > 0 && (isHighSurrogate(text.charCodeAt(end - 1)) || MARK.test(text.slice(end, end + 2)))) end--
  return text.slice(0, end)
}

/** The text, or as much of its beginning as has room before "…". */
export const shortened = (text: string, longest: number): string =>
  text.length > longest ? `${wholeStart(text, longest - 1)}…` : text
