import { patternInAnyCase } from '@quendal/kit/any-case'
import { useState } from 'react'
import type { TranscriptSegment } from './transcript-segment'

/** The places of the segments that hold the term, in whichever case. */
export function matchesOf(segments: readonly TranscriptSegment[], term: string): number[] {
  if (!term.trim()) return []
  const pattern = new RegExp(patternInAnyCase(term), 'i')
  return segments.flatMap(({ text }, place) => (pattern.test(text) ? place : []))
}

interface TextPart {
  readonly text: string
  readonly isFound: boolean
}

/** The text, cut at what was found in it. */
export function foundParts(text: string, term: string): TextPart[] {
  if (!term.trim()) return [{ text, isFound: false }]
  const parts = text.split(new RegExp(`(${patternInAnyCase(term)})`, 'gi'))
  return parts.flatMap((part, place) => (part ? { text: part, isFound: place % 2 === 1 } : []))
}

export interface TranscriptSearch {
  readonly term: string
  readonly matches: readonly number[]
  /** The place among the matches; -1 without one. */
  readonly current: number
  setTerm(term: string): void
  go(step: 1 | -1): void
}

/** When the segments change, the search begins again at the first match. */
export function useSearch(segments: readonly TranscriptSegment[]): TranscriptSearch {
  const [term, setTerm] = useState('')
  const [found, setFound] = useState({ segments, term, matches: [] as readonly number[], current: -1 })
  let now = found
  if (found.segments !== segments || found.term !== term) {
    const matches = matchesOf(segments, term)
    now = { segments, term, matches, current: matches.length > 0 ? 0 : -1 }
    setFound(now)
  }
  const { matches, current } = now
  return {
    ...{ term, matches, current, setTerm },
    go: (step) => setFound({ ...now, current: (current + step + matches.length) % matches.length }),
  }
}
