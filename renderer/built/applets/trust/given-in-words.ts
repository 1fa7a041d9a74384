// What somebody else has written and a person is to agree to, as lines that can be read before they do.
import { fieldChanges } from '@quendal/agents-ui/directives/field-changes'

const FURTHER_LINE = /(?:\r\n?|[\n\v\f\u0085\u2028\u2029])(?=.)/g

/** Further lines of a value stand further in. Else one could pass for another value, such as who gets a message. */
const withLinesInside = (text: string): string => text.replace(FURTHER_LINE, '\n    ')

/** In letters, also where the window is narrow. */
const LONGEST_LINE = 40
/** So many lines can be seen without scrolling. */
const LINES_IN_SIGHT = 8

const heightOf = (words: string): number =>
  words.split('\n').reduce((height, { length }) => height + Math.max(1, Math.ceil(length / LONGEST_LINE)), 0)

const BLANK = String.raw`[\s\u2800\p{Default_Ignorable_Code_Point}]`
const GAP = new RegExp(String.raw`\n${BLANK}*\n${BLANK}*|${BLANK}{9,}`, 'gu')

/** Whoever sees nothing but a gap below a text takes that for its end. */
export const withoutGaps = (text: string): string => text.replace(GAP, '\n\n')

/** Each value with its name, but for the record's own id. */
export const valuesInWords = (values: Readonly<Record<string, unknown>>): string[] =>
  fieldChanges(values).map(({ label, full }) => withLinesInside(withoutGaps(`${label}: ${full}`)))

/**
 * The higher ones come last, since they would push the others out of sight. Where one begins there all the same, the list says how
 * many there are, and so that there is more to read.
 */
export function asList(words: readonly string[]): string[] {
  const list = words.toSorted((one, other) => heightOf(one) - heightOf(other))
  const aboveLast = list.slice(0, -1).reduce((height, one) => height + heightOf(one), 0)
  return aboveLast < LINES_IN_SIGHT ? list : [`${list.length} values:`, ...list]
}
