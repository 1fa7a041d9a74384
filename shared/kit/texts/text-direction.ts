export type TextDirection = 'rtl' | 'ltr'

/** The text reads in the direction of its own first letter, and turns nothing outside it. */
const apart = (text: string) => `\u2068${text}\u2069`

/** Letters, digits and signs of scripts that run from right to left. */
export const RTL_SCRIPT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff]/

/**
 * A name within a sentence, kept apart from what stands beside it. Of "غرفة 12, 3 rows" people would else read "3" first, and two
 * names would run together.
 */
export const inOwnDirection = (name: string): string => (RTL_SCRIPT.test(name) ? apart(name) : name)

/** The same in quotation marks. */
export const inQuotes = (name: string): string => `“${inOwnDirection(name)}”`

/** Names, numbers and days in one line. Numbers are kept apart too: among Arabic names, "-5" would else be read as "5-". */
export function sideBySide(parts: readonly (string | false | null | undefined)[], between = ' · '): string {
  const filled = parts.flatMap((part) => part || [])
  return (RTL_SCRIPT.test(filled.join('')) ? filled.map(apart) : filled).join(between)
}

/** Letters alone: numbers read from the left in every script. */
const RIGHT_TO_LEFT =
  /[\u0590-\u05ff\u0600-\u065f\u066a-\u06ef\u06fa-\u06ff\u0750-\u077f\u08a0-\u08ff\ufb50-\ufdff\ufe70-\ufeff\u200f\u202e]/g
const LATIN = /[A-Za-z]/g
const LEAST_SHARE = 0.1

/** While a table arrives, it is asked for at each new row. */
const ROWS_READ = 20

/** Where the text begins to read. A few Hebrew or Arabic words in an English one don't turn it round. */
export function textDirection(text: string): TextDirection {
  const rightToLeft = text.match(RIGHT_TO_LEFT)?.length ?? 0
  if (rightToLeft === 0) return 'ltr'
  const latin = text.match(LATIN)?.length ?? 0
  return rightToLeft / (rightToLeft + latin) > LEAST_SHARE ? 'rtl' : 'ltr'
}

/** Where a table's first column stands. Its headers say so, unless they are only numbers, as in "2025 | 2026". */
export function tableDirection(headers: readonly string[], rows: readonly (readonly string[])[]): TextDirection {
  const words = headers.join(' ')
  return textDirection(/\p{L}/u.test(words) ? words : rows.slice(0, ROWS_READ).flat().join(' '))
}
