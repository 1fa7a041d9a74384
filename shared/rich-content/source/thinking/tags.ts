import type { CodeRange } from '../code-ranges'
import { bisect } from '../code-ranges/positions'

/** Where a model begins or ends to think aloud, within the answer's own text. */
export interface ThinkingTag {
  readonly start: number
  readonly end: number
  readonly name: string
  readonly isClosing: boolean
}

const TAG_STARTS = /<(\/?)(thinking|think|reasoning)\b/gi
const END_OF_CLOSING = /\s*>/y

export type Stretch = Pick<CodeRange, 'start' | 'end'>

/** The stretch that holds the offset. `code` is in order, and nothing in it overlaps. */
export function codeAt(code: readonly Stretch[], offset: number): Stretch | undefined {
  const after = bisect(code.length, (index) => (code[index]?.start ?? 0) <= offset)
  const last = code[after - 1]
  return last && offset < last.end ? last : undefined
}

/** All tags outside the code, in order. */
export function thinkingTags(text: string, code: readonly Stretch[]): ThinkingTag[] {
  const tags: ThinkingTag[] = []
  // Kept from tag to tag, so that many tags that never end are not each searched for their end.
  let bracket = 0
  for (const { 0: found, 1: slash, 2: name = '', index: start } of text.matchAll(TAG_STARTS)) {
    const from = start + found.length
    let end = 0
    if (slash) {
      END_OF_CLOSING.lastIndex = from
      if (END_OF_CLOSING.test(text)) end = END_OF_CLOSING.lastIndex
    } else {
      if (bracket !== -1 && bracket < from) bracket = text.indexOf('>', from)
      end = bracket + 1
    }
    if (end > 0 && !codeAt(code, start)) tags.push({ start, end, name: name.toLowerCase(), isClosing: slash !== '' })
  }
  return tags
}
