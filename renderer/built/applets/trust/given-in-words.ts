// What somebody else has written and a person is to agree to, as lines that can be read before they do.
import { fieldChanges } from '@quendal/agents-ui/directives/field-changes'

const BLANK = String.raw`[\s\u2800\p{Default_Ignorable_Code_Point}]`
const GAP = new RegExp(String.raw`\n${BLANK}*\n${BLANK}*|${BLANK}{9,}`, 'gu')

/** Whoever sees nothing but a gap below a text takes that for its end. */
export const withoutGaps = (text: string): string => text.replace(GAP, '\n\n')

/** Of what stands above the longer texts. */
const LONGEST_LINE = 120

/** Each value with its name, but for the record's own id. A long text comes last, since it would push the others out of sight. */
export function givenInWords(values: Readonly<Record<string, unknown>>): string[] {
  const lines = fieldChanges(values).map(({ label, full }) => withoutGaps(`${label}: ${full}`))
  return [...lines.filter((line) => line.length <= LONGEST_LINE), ...lines.filter((line) => line.length > LONGEST_LINE)]
}
