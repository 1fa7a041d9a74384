import { RTL_SCRIPT } from './document/fonts/characters'

/** A date or price alone. A long text in the next column of a table would else break it. */
export const isWholeFigure = (text: string): boolean =>
  /[- /]/.test(text) && /^(?=.{3,16}$)(?=.*\d)[\d.,:/+−€$£%-]+(?:[ -][\d.,:/+−€$£%-]+)*$/.test(text)

/** A number whose thousands stand apart. Telephone numbers have other groups. */
const GROUPED = /(?<![+\p{Nd}]|\p{Nd} )\p{Nd}{1,3}(?: \p{Nd}{3})+(?! ?\p{Nd})/gu

/**
 * Among letters that run from right to left, a number is read as two where it has a blank, and "6 750" becomes "750 6".
 * At a blank where no line ends it stays one.
 */
export const withWholeNumbers = (text: string): string =>
  RTL_SCRIPT.test(text) ? text.replaceAll(GROUPED, (number) => number.replaceAll(' ', '\u00a0')) : text
