// What somebody else has written and a person is to agree to, as lines that can be read before they do.
import { fieldChanges } from '@quendal/agents-ui/directives/field-changes'

const BLANK = String.raw`[\s\u2800\p{Default_Ignorable_Code_Point}]`
const GAP = new RegExp(String.raw`\n${BLANK}*\n${BLANK}*|${BLANK}{9,}`, 'gu')
const FURTHER_LINE = /(?:\r\n?|[\n\v\f\u0085\u2028\u2029])(?=.)/g

/** Whoever sees nothing but a gap below a text takes that for its end. */
export const withoutGaps = (text: string): string => text.replace(GAP, '\n\n')

/** Further lines of a value stand further in. Else one could pass for another value, such as who gets a message. */
const withLinesInside = (text: string): string => text.replace(FURTHER_LINE, '\n    ')

const LONGEST_LINE = 120

const heightOf = (words: string): number =>
  words.split('\n').reduce((height, { length }) => height + Math.max(1, Math.ceil(length / LONGEST_LINE)), 0)

/** Each value with its name, but for the record's own id. The higher ones come last, since they would push the others out of sight. */
export const givenInWords = (values: Readonly<Record<string, unknown>>): string[] =>
  lowestFirst(fieldChanges(values).map(({ label, full }) => withLinesInside(withoutGaps(`${label}: ${full}`))))

export const lowestFirst = (values: readonly string[]): string[] =>
  values.toSorted((one, other) => heightOf(one) - heightOf(other))
