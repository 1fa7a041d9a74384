import { isHighSurrogate, isLowSurrogate } from '@quendal/kit/whole-characters'

export interface Difference {
  /** Where the texts part, and where the old one's different piece ends. */
  readonly start: number
  readonly end: number
  readonly inserted: string
}

/** The one piece in which the texts differ. It never begins or ends within a character. */
export function difference(before: string, after: string): Difference {
  const shorter = Math.min(before.length, after.length)
  let start = 0
  while (start < shorter && before.charCodeAt(start) === after.charCodeAt(start)) start++
  if (start > 0 && isHighSurrogate(before.charCodeAt(start - 1))) start--
  let tail = 0
  while (
    tail < shorter - start &&
    before.charCodeAt(before.length - 1 - tail) === after.charCodeAt(after.length - 1 - tail)
  ) {
    tail++
  }
  if (tail > 0 && isLowSurrogate(before.charCodeAt(before.length - tail))) tail--
  return { start, end: before.length - tail, inserted: after.slice(start, after.length - tail) }
}

/** Where a place in the old text lies in the new one. */
export function movedPlace(place: number, { start, end, inserted }: Difference): number {
  if (place >= end) return place - (end - start) + inserted.length
  return place <= start ? place : start + inserted.length
}
