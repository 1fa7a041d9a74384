/** Replaces a stretch of a text. */
export interface Splice {
  readonly start: number
  readonly end: number
  readonly text: string
}

/** The text with all the stretches replaced. They must not overlap. */
export function applySplices(text: string, splices: readonly Splice[]): string {
  if (splices.length === 0) return text
  const parts: string[] = []
  let at = 0
  for (const { start, end, text: next } of splices.toSorted((a, b) => a.start - b.start || a.end - b.end)) {
    parts.push(text.slice(at, start), next)
    at = end
  }
  return parts.join('') + text.slice(at)
}

/** One stretch of the text, with the splices that lie in it applied. */
export function applySplicesWithin(
  text: string,
  { start, end }: { readonly start: number; readonly end: number },
  splices: readonly Splice[],
): string {
  const moved = splices.map((splice) => ({ ...splice, start: splice.start - start, end: splice.end - start }))
  return applySplices(text.slice(start, end), moved)
}
