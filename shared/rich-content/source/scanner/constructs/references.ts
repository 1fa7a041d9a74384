/*
 * Recognizes links in double brackets, media addresses and citations inside a paragraph. Each
 * detector looks at one offset on its own, and finds nothing when the closing sign lies beyond the
 * end of the paragraph.
 */
import type { IslandMeta } from '../blocks'
import type { InlineDetector } from '../paragraph'
import { island } from '../scanner'

/** `[[page]]`, `[[page|words]]`, and `![[page]]` for a page that is shown in place. */
export const wikilink: InlineDetector = (scanner, at, { to }) => {
  const embed = scanner.text[at] === '!'
  // Behind `![[` or `[[`, so that `start - 2` is where the brackets must stand in both cases.
  const start = at + (embed ? 3 : 2)
  if (!scanner.text.startsWith('[[', start - 2)) return undefined
  const close = scanner.next(']]', start)
  if (close === -1 || close + 2 > to || ['[', ']', '\n'].some((char) => scanner.holds(char, start, close)))
    return undefined
  const inside = scanner.text.slice(start, close)
  if (!/\S/.test(inside)) return undefined
  // The backslash of an escaped bar goes too, so `[[page\|words]]` also leads to `page`.
  const target = inside.replace(/\\?\|[\s\S]*/, '').trim()
  return { island: island('wikilink', at, close + 2, { target, ...(embed && { embed }) }) }
}

const MEDIA_PREFIX = /^\[(Image|Video|Audio) URL:/
/**
 * `[Image URL:` has 11 characters, as have the other two, so the slice holds the prefix whole.
 */
const LONGEST_PREFIX = 12

/** The address of something that was sent along, such as `[Image URL: …]`. */
export const mediaReference: InlineDetector = (scanner, at, { to }) => {
  const word = MEDIA_PREFIX.exec(scanner.text.slice(at, at + LONGEST_PREFIX))?.[1]
  const close = word === undefined ? -1 : scanner.next(']', at)
  if (close === -1 || close >= to || scanner.holds('\n', at, close)) return undefined
  const media = word?.toLowerCase() as IslandMeta['media']
  return { island: island('media_ref', at, close + 1, { media }) }
}

const CITATION = /^<orvekcite\s+n="(\d+)"\s*\/>/
/**
 * A longer tag is cut off before its `/>` and doesn't match.
 */
const LONGEST_CITATION = 64

export const citation: InlineDetector = ({ text }, at, { to }) => {
  const [raw, number] = CITATION.exec(text.slice(at, Math.min(at + LONGEST_CITATION, to))) ?? []
  return raw === undefined ? undefined : { island: island('cite', at, at + raw.length, { n: Number(number) }) }
}
