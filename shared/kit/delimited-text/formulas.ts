// A spreadsheet runs what reads like a formula, also when the text came from a stranger. An apostrophe before it prevents
// that, and goes again when the file is read.

const FORMULA = /^(?:[\t\r]|[\t\r\n ]*[=+\-@])/
/** Also with a decimal comma. */
const SIGNED_NUMBER = /^[+-](?:\d+(?:[.,]\d+)?|[.,]\d+)(?:e[+-]?\d+)?$/i

export const looksLikeFormula = (text: string): boolean => FORMULA.test(text) && !SIGNED_NUMBER.test(text)

/** Whether the text is one that the writer has put an apostrophe before, or could be taken for one. */
export const isGuardedFormula = (text: string): boolean =>
  text.startsWith("'") && looksLikeFormula(text.replace(/^'+/, ''))

export const unguardFormula = (text: string): string => (isGuardedFormula(text) ? text.slice(1) : text)
