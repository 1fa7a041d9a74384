export interface Range {
  readonly start: number
  readonly end: number
}

/** Says of rising places in a text where the range ends that holds them; -1 outside of all ranges. */
export function rangeFinder(ranges: readonly Range[]): (at: number) => number {
  const sorted = ranges.toSorted((one, other) => one.start - other.start)
  let next = 0
  return (at) => {
    while ((sorted[next]?.end ?? Number.POSITIVE_INFINITY) <= at) next++
    const range = sorted[next]
    return range && range.start <= at ? range.end : -1
  }
}

export interface Replacement extends Range {
  readonly text: string
}

/** The text with other texts in the place of some ranges. One that begins before the end of the last one is dropped. */
export function replaceRanges(text: string, replacements: readonly Replacement[]): string {
  const pieces: string[] = []
  let copied = 0
  for (const range of replacements.toSorted((one, other) => one.start - other.start)) {
    if (range.start < copied) continue
    pieces.push(text.slice(copied, range.start), range.text)
    copied = range.end
  }
  return pieces.join('') + text.slice(copied)
}
