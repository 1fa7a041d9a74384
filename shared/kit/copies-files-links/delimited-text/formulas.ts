// A spreadsheet runs what reads like a formula, whoever wrote it. An apostrophe before it prevents
// that, and goes again when the file is read. Letters without a look are taken away only later, as the text leaves.
import { withoutUnseenText } from '../../texts/unseen-text'

/** Spreadsheets pass over null characters, and over the mark of a file's encoding where the first cell begins with it. */
const FORMULA = /^(?:[\t\r]|[\0\t\r\n \ufeff]*[=+\-@])/
/** Also with a decimal comma. */
const SIGNED_NUMBER = /^[+-](?:\d+(?:[.,]\d+)?|[.,]\d+)(?:e[+-]?\d+)?$/i

/**
 * A loss or a change with its unit, such as "-159,90 zł", "-$1,250.50" and "+5 %": as a text, no sum would have it. A plus before
 * blanks may be that of a phone number. "-R$50" is the cell of a sheet, in column R and row 50.
 */
const SIGNED_AMOUNT =
  /^(?:-(?![ \u00a0]?\p{L}+\$\d+(?![\d.,'’]))[ \u00a0]?(?:\p{L}{0,3}\p{Sc}[ \u00a0]?|[A-Z]{3}[ \u00a0])?\d[\d.,'’ \u00a0\u202f]{0,20}(?:%|\p{Sc}|\p{L}{1,3}\.?)?|\+\d+(?:[.,]\d+)?[ \u00a0]?%)$/u

/** Files may hold an apostrophe before any of these, also where this writer puts none. */
function beginsAsFormula(text: string): boolean {
  const seen = withoutUnseenText(text)
  return FORMULA.test(seen) && !SIGNED_NUMBER.test(seen)
}

export const looksLikeFormula = (text: string): boolean =>
  beginsAsFormula(text) && !SIGNED_AMOUNT.test(withoutUnseenText(text))

/** Whether the text is one that the writer has put an apostrophe before, or could be taken for one. */
export const isGuardedFormula = (text: string): boolean =>
  text.startsWith("'") && beginsAsFormula(text.replace(/^'+/, ''))

export const unguardFormula = (text: string): string => (isGuardedFormula(text) ? text.slice(1) : text)
