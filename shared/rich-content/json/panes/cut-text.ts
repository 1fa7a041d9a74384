import { shortened, wholeStart } from '@quendal/kit/whole-characters'

/** What a row, a cell or a tip draws at most: the page would take seconds for a string of megabytes. */
export const LONGEST_ROW = 1_000
export const LONGEST_WRAPPED = 10_000

export const cutText = (text: string, longest = LONGEST_ROW): string => shortened(text, longest)

const WHOLE_ESCAPES = /^"(?:[^"\\]|\\(?:u[\da-f]{4}|[^u]))*/i

/** How long a character may be when it is written as an escape. */
const LONGEST_ESCAPE = 6

/** The words of a written JSON string, read only as far as they are shown. */
export function cutWords(written: string, longest = LONGEST_ROW): string {
  const start = written.slice(0, longest * LONGEST_ESCAPE + 1)
  const words = JSON.parse(`${WHOLE_ESCAPES.exec(start)?.[0] ?? '"'}"`) as string
  return start.length < written.length && words.length <= longest
    ? `${wholeStart(words, longest)}…`
    : cutText(words, longest)
}
