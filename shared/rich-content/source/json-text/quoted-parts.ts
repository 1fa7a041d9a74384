const STRING_END = /["\\]/g

/** Where the string that opens there has ended; -1 when the text ends first. */
export function endOfString(text: string, opener: number): number {
  STRING_END.lastIndex = opener + 1
  for (let mark = STRING_END.exec(text); mark; mark = STRING_END.exec(text)) {
    if (mark[0] === '"') return mark.index + 1
    STRING_END.lastIndex = mark.index + 2
  }
  return -1
}

type Rewrite = (part: string) => string

const asItIs: Rewrite = (part) => part

/**
 * Rewrites the strings of a text, with their quotes, and what stands between them. One that never ends reaches to the
 * text's end. No pattern can find them, since engines fail at strings of some megabytes.
 */
export function rewriteParts(
  text: string,
  { strings = asItIs, between = asItIs }: { strings?: Rewrite; between?: Rewrite },
) {
  const parts: string[] = []
  let at = 0
  while (at < text.length) {
    const quote = text.indexOf('"', at)
    const opener = quote === -1 ? text.length : quote
    parts.push(between(text.slice(at, opener)))
    if (quote === -1) break
    const end = endOfString(text, opener)
    at = end === -1 ? text.length : end
    parts.push(strings(text.slice(opener, at)))
  }
  return parts.join('')
}
