export interface WordRange {
  readonly start: number
  readonly end: number
}

/** What a press on a word makes of the selection: outside it grows, at its ends it shrinks, inside it is that word. */
export function pressWord({ start, end }: WordRange, word: number): WordRange {
  if (word < start) return { start: word, end }
  if (word > end) return { start, end: word }
  if (start === end) return { start, end }
  if (word === start) return { start: start + 1, end }
  if (word === end) return { start, end: end - 1 }
  return { start: word, end: word }
}

const OPENING = /^[“‘"'([]+/
const CLOSING = /[”’"')\].,;:!?]+$/

export const phraseOf = (words: readonly string[], { start, end }: WordRange): string =>
  words
    .slice(start, end + 1)
    .join(' ')
    .replace(OPENING, '')
    .replace(CLOSING, '')
