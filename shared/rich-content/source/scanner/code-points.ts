import { splitsPair } from '@quendal/kit/whole-characters'
import { indexFrom } from '../code-ranges/positions'

/** Turns the offsets of one text into counts of code points, and back. */
export interface CodePointMap {
  toCodePoint(offset: number): number
  toUtf16(codePoint: number): number
  readonly lengthCp: number
}

export function codePointMap(text: string): CodePointMap {
  /** Where the second halves of the pairs stand, and the code points of those pairs. */
  const halves: number[] = []
  const pairs: number[] = []
  for (let at = 1; at < text.length; at++) {
    if (!splitsPair(text, at)) continue
    pairs.push(at - 1 - halves.length)
    halves.push(at)
  }
  return {
    toCodePoint: (offset) => offset - indexFrom(halves, offset),
    toUtf16: (codePoint) => codePoint + indexFrom(pairs, codePoint),
    lengthCp: text.length - halves.length,
  }
}
