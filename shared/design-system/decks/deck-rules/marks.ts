// A card's words, and the stretches of them that are marked.
import { sameValue } from '@quendal/kit/same-value'
import type { DeckItem, DeckState, PartMark } from './records'

export const wordsOf = (text: string): string[] => text.split(/\s+/).filter(Boolean)

const comparable = (word: string) => word.toLowerCase().replace(/^\p{P}+|\p{P}+$/gu, '')

export const wordsOfMark = (text: string, { start, end }: Pick<PartMark, 'start' | 'end'>): string =>
  wordsOf(text)
    .slice(start, end + 1)
    .join(' ')

/** In the order of the words. Of two that overlap, the one that starts first stays. */
function normalMarks(marks: readonly PartMark[]): PartMark[] {
  const kept: PartMark[] = []
  for (const mark of marks.toSorted((one, other) => one.start - other.start)) {
    if (mark.start > (kept.at(-1)?.end ?? -1)) kept.push(mark)
  }
  return kept
}

/** Undoes the change that made `after` of `before`, in the marks as they are now. What others have marked since stays. */
export function marksUndone(now: readonly PartMark[], before: readonly PartMark[], after: readonly PartMark[]) {
  const isIn = (marks: readonly PartMark[], mark: PartMark) => marks.some((other) => sameValue(other, mark))
  const left = now.filter((mark) => isIn(before, mark) || !isIn(after, mark))
  return normalMarks([...left, ...before.filter((mark) => !isIn(after, mark))])
}

function placeOfPhrase(words: readonly string[], phrase: string): { start: number; end: number } | undefined {
  const sought = wordsOf(phrase).map(comparable)
  if (sought.length === 0) return undefined
  const start = words.findIndex((_, at) => sought.every((word, offset) => words[at + offset] === word))
  return start < 0 ? undefined : { start, end: start + sought.length - 1 }
}

/** The marks that a card comes with. */
export function partsOfItem({ text, parts = [] }: Pick<DeckItem, 'text' | 'parts'>): PartMark[] {
  if (parts.length === 0) return []
  const words = wordsOf(text).map(comparable)
  const last = words.length - 1
  return normalMarks(
    parts.flatMap(({ phrase, categories = [], suggested = null, answer = null, ...declared }) => {
      const { start, end } = phrase === undefined ? declared : (placeOfPhrase(words, phrase) ?? {})
      if (start === undefined || !(start >= 0 && start <= last)) return []
      return { start, end: Math.min(last, Math.max(start, end ?? start)), categories, suggested, answer }
    }),
  )
}

export const marksOf = (state: DeckState, item: Pick<DeckItem, 'id' | 'text' | 'parts'>): readonly PartMark[] =>
  state.parts[item.id] ?? partsOfItem(item)

export const overlaps = (one: Pick<PartMark, 'start' | 'end'>, other: Pick<PartMark, 'start' | 'end'>): boolean =>
  one.start <= other.end && other.start <= one.end

/** The marks with this one in the place of all that it overlaps. */
export const withMark = (marks: readonly PartMark[], mark: PartMark): PartMark[] =>
  normalMarks([...marks.filter((other) => !overlaps(other, mark)), mark])

/** The id of the answer that applies to a mark: its own, else that of its categories when they agree. */
export function markAnswer(mark: PartMark, { categories }: Pick<DeckState, 'categories'>): string | null {
  if (mark.answer !== null) return mark.answer
  const answers = new Set(mark.categories.map((name) => categories[name]?.answer).filter((answer) => answer != null))
  const [only] = answers
  return answers.size === 1 && only ? only : null
}
