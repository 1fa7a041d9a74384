/*
 * Builds the phrases that the import panel shows about rows, line numbers and new choices, with
 * singular and plural kept apart. The functions are pure and hold no state; newChoicesText relies
 * on `quoted` for its list of words.
 */
import { formatCount } from '@quendal/kit/format'
import { inQuotes } from '@quendal/kit/text-direction'

export const WHERE = 'in the rows you are saving'

export const rowsText = (count: number): string => `${formatCount(count)} row${count === 1 ? '' : 's'}`

export const refusedRowsText = (count: number): string =>
  count === 1 ? 'the refused row' : `the ${formatCount(count)} refused rows`

const MOST_NUMBERS = 5

/** "Row 3", or "Rows 3, 5 and 2 more". */
export function linesText(lines: readonly number[]): string {
  if (lines.length === 1) return `Row ${lines[0]}`
  const named = lines.slice(0, MOST_NUMBERS).join(', ')
  return `Rows ${named}${lines.length > MOST_NUMBERS ? ` and ${lines.length - MOST_NUMBERS} more` : ''}`
}

export const quoted = (words: readonly string[]): string => words.map(inQuotes).join(', ')

/** What becomes of words that are not among a field's choices. */
export function newChoicesText(
  label: string,
  words: readonly string[],
  { isAdmin, policy }: { readonly isAdmin: boolean; readonly policy?: string | undefined },
): string {
  const isOne = words.length === 1
  const them = isOne ? 'it' : 'them'
  const begin = `${quoted(words)} ${isOne ? 'is not one of' : 'are not among'} ${label}'s choices.`
  if (isAdmin && policy === 'always_add') {
    return `${begin} Your organization adds new choices without asking, so ${isOne ? 'it is' : 'they are'} added when you import.`
  }
  // An unset policy lands here too, since only the two named policies are handled apart.
  if (isAdmin && policy !== 'never_add') return `${begin} Add ${them}, or the rows that use ${them} are refused.`
  // Reached by admins under never_add, and by everybody else whatever the policy is.
  const why = isAdmin
    ? ' (your organization does not add new choices from an import)'
    : ' — only someone who manages this table can add choices'
  return `${begin} The rows that use ${them} are refused${why}.`
}
