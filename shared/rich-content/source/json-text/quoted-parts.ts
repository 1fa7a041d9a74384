/** Right behind the quote that closes the string that begins at the offset; -1 when none does. */
export function endOfString(text: string, start: number): number {
  const quote = text.charCodeAt(start)
  for (let at = start + 1; at < text.length; at++) {
    const unit = text.charCodeAt(at)
    if (unit === quote) return at + 1
    if (unit === 0x5c) at++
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
