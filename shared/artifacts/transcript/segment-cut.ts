// Where a segment can be cut in two.
import { splitsPair } from '@quendal/kit/whole-characters'

export interface Snapping {
  readonly toWord: boolean
  readonly toSentence: boolean
}

const SENTENCE_END = /[.!?](?=\s|$)/g

/** The places just after the sentences of a text. */
export const sentenceEndsOf = (text: string): number[] => [...text.matchAll(SENTENCE_END)].map(({ index }) => index + 1)

const isBlank = (character: string | undefined) => character !== undefined && /\s/.test(character)

function wordCut(text: string, place: number): number {
  if (isBlank(text[place]) || isBlank(text[place - 1])) return place
  const before = text.lastIndexOf(' ', place)
  const after = text.indexOf(' ', place)
  if (after !== -1 && (before === -1 || place - before > after - place)) return after
  return before === -1 ? place : before + 1
}

function sentenceCut(ends: readonly number[], place: number): number {
  const before = ends.findLast((end) => end <= place)
  const after = ends.find((end) => end > place)
  if (before === undefined || after === undefined) return before ?? after ?? place
  return place - before < after - place ? before : after
}

/** Moves a cut that would split a character in two. It moves on in the direction in which the cut was going. */
const wholeCut = (text: string, cut: number, from: number): number =>
  splitsPair(text, cut) ? cut + (cut > from ? 1 : -1) : cut

/** The cut for a place that somebody points at. `from` is where the cut was. */
export function cutAt(text: string, place: number, { toWord, toSentence }: Snapping, from: number): number {
  const word = toWord ? wordCut(text, place) : place
  return wholeCut(text, toSentence ? sentenceCut(sentenceEndsOf(text), word) : word, from)
}

/**
 * The next cut in a direction. A single step with snapping would go back to where it came from, so this looks for the
 * next word or sentence.
 */
export function nextCut(text: string, from: number, step: 1 | -1, { toWord, toSentence }: Snapping): number {
  const edge = step > 0 ? text.length : 0
  if (toSentence) {
    const ends = sentenceEndsOf(text)
    return (step > 0 ? ends.find((end) => end > from) : ends.findLast((end) => end < from)) ?? edge
  }
  if (toWord) {
    const blank = step > 0 ? text.indexOf(' ', from) : text.lastIndexOf(' ', from - 2)
    return blank === -1 || (step < 0 && from < 2) ? edge : blank + 1
  }
  return wholeCut(text, Math.min(text.length, Math.max(0, from + step)), from)
}
