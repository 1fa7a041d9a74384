import { RTL_SCRIPT } from '../../texts/text-direction'

/** A number whose thousands stand apart. Telephone numbers have other groups. */
const GROUPED = /(?<![+\p{Nd}]|\p{Nd} )\p{Nd}{1,3}(?: \p{Nd}{3})+(?! ?\p{Nd})/gu

/**
 * Among letters that run from right to left, a number is read as two where it has a blank, and "6 750" becomes "750 6".
 * At a blank where no line ends it stays one.
 */
export const withWholeNumbers = (text: string, isAmongRtl = RTL_SCRIPT.test(text)): string =>
  isAmongRtl ? text.replaceAll(GROUPED, (number) => number.replaceAll(' ', '\u00a0')) : text

/** Seven digits or more in groups, behind a plus or a zero. A range of years runs with the words around it. */
const TELEPHONE = /(?<![\p{L}\p{Nd}+./-]|\p{Nd} )(?=(?:[+ -]?\d){7})(?:\+|0)\d+(?:[ -]\d+)+/gu

/** Behind a word or a digit, the same sign is a hyphen. */
const MINUS = /(?<![^\s(])[-−](?=\p{Sc}?\p{Nd})/gu

/**
 * The same for telephone numbers and for what is less than nothing: "03-1234567" would be read as "1234567-03", and "-5" as
 * "5-". The mark before them has no look, but fonts of files lack it, so this is for the screen.
 */
export const withNumbersInOrder = (text: string, isAmongRtl = RTL_SCRIPT.test(text)): string =>
  isAmongRtl ? withWholeNumbers(text, true).replaceAll(TELEPHONE, '\u200e$&').replaceAll(MINUS, '\u200e$&') : text
