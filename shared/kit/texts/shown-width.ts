/** They take the place of two letters. */
const WIDE_LETTER = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/gu

/** As many Latin letters as are about as wide as the line. */
export const shownWidth = (line: string): number => line.replace(WIDE_LETTER, '$&$&').length
