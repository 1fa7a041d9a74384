import { editLines } from '@quendal/diff/engine/line-edits'
import { type Change, wordsOf } from './places'

/** So many pairs of words are compared at most. */
const MOST_PAIRS = 4_000_000

/** For each word that stands in both texts, where it stands in the other. */
function sameWords(text: string, written: string): ReadonlyMap<number, number> {
  const [now, before] = [wordsOf(text), wordsOf(written)]
  const texts = (words: typeof now) => words.map(({ 0: word }) => word)
  const found = new Map<number, number>()
  for (const step of editLines(texts(before), texts(now), MOST_PAIRS) ?? []) {
    if (step.type === 'unchanged') found.set(now[step.newIndex]?.index ?? 0, before[step.oldIndex]?.index ?? 0)
  }
  return found
}

/** The steps may change the white space in it, too. */
const spaced = (text: string) => text.split(/\s+/).map(RegExp.escape).join('\\s+')

function matchAt(pattern: string, text: string, place: number | undefined): RegExpExecArray | null {
  const matcher = new RegExp(pattern, 'y')
  matcher.lastIndex = place ?? text.length + 1
  return matcher.exec(text)
}

/**
 * The same changes for what the text was made of, by steps that change the signs around words. Nothing when the place of one
 * can't be told there.
 */
export function changesBefore(
  changes: readonly Change[],
  text: string,
  written: string,
): readonly Change[] | undefined {
  if (text === written) return changes
  const moved = sameWords(text, written)
  const found = changes.flatMap(({ start, end, ...change }): Change[] => {
    const words = wordsOf(text.slice(start, end))
    const first = start + (words[0]?.index ?? 0)
    const last = start + (words.at(-1)?.index ?? 0)
    const lead = matchAt(`(?<=(${spaced(text.slice(start, first))}))`, written, moved.get(first))
    const rest = matchAt(spaced(text.slice(last, end)), written, moved.get(last))
    return lead && rest
      ? [{ ...change, start: lead.index - (lead[1]?.length ?? 0), end: rest.index + rest[0].length }]
      : []
  })
  return found.length === changes.length ? found : undefined
}
