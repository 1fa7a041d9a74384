// A long text is drawn in parts, so that what has arrived isn't read and drawn anew with each further word.
import { fenceLineRoles, mapCodeRanges } from '@quendal/rich-content/code-ranges'

/** A part goes on to the next heading, or else, when it has become very long, to the next paragraph. */
const LONG = 3000
const VERY_LONG = 8000
/** Whatever goes on for so long has no end to wait for. */
const FARTHEST = 50_000

/** Numbers and lists of contents count through the whole text. */
const IS_COUNTED = /\{#\w+:|^(?:Table|Figure): /m

const HEADING = /^#{1,6}[ \t]/
/** It begins at the margin with a word, so that it can't go on with a list or a table above it. */
const PARAGRAPH = /^(?:\*\*)?[\p{L}\p{N}"'“¿¡(](?!\d*[.)][ \t])/u

const count = (text: string, what: RegExp): number => text.match(what)?.length ?? 0

/** Whether something that may hold blank lines is still open: an element, a formula or a container. */
const isOpen = (text: string): boolean =>
  count(text, /<[a-z][\w-]*(?:\s[^<>]*)?(?<!\/)>/gi) >
    count(text, /<(?:\/[a-z][\w-]*|(?:br|hr|img|input|wbr)\b[^<>]*)>/gi) ||
  count(text, /\$\$/g) % 2 === 1 ||
  count(text, /\\[[(]|\\begin\{/g) !== count(text, /\\[\])]|\\end\{/g) ||
  /^[ \t]*:{3}/m.test(text)

/** Cuts wherever a part is long enough and can end. The last line may still grow, and counts for nothing. */
function cut(text: string): readonly string[] {
  if (text.length < LONG) return [text]
  const lines = text.split('\n')
  const roles = fenceLineRoles(text)
  // A type such as `Promise<void>` is no element.
  const withoutCode = mapCodeRanges(text, (_, raw) => ' '.repeat(raw.length))
  const parts: string[] = []
  let start = 0
  let at = 0
  for (const [index, line] of lines.slice(0, -1).entries()) {
    const length = at - start
    if (length > FARTHEST) break
    const begins = roles[index] === 'prose' && lines[index - 1]?.trim() === ''
    const canEnd =
      length >= VERY_LONG ? HEADING.test(line) || PARAGRAPH.test(line) : length >= LONG && HEADING.test(line)
    const isTerm = lines[index + 1]?.startsWith(':')
    if (begins && canEnd && !isTerm && !isOpen(withoutCode.slice(start, at))) {
      parts.push(text.slice(start, at))
      start = at
    }
    at += line.length + 1
  }
  return [...parts, text.slice(start)]
}

/** Joined again, the parts give the text. Those of an earlier text that goes on stay as they were. */
export function textParts(text: string, earlier: readonly string[] = []): readonly string[] {
  if (text.length < LONG || IS_COUNTED.test(text)) return [text]
  const parts: string[] = []
  let start = 0
  for (const part of earlier.slice(0, -1)) {
    if (!text.startsWith(part, start)) break
    parts.push(part)
    start += part.length
  }
  return [...parts, ...cut(text.slice(start))]
}
