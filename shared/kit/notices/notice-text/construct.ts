/** Something that the cleanup looks for in a text. */
export interface Construct {
  /** With the flag `g`. */
  readonly pattern: RegExp
  /** Tells the real ones from what only looks so; without it every match counts. */
  readonly counts?: (match: RegExpExecArray) => boolean
}

export function matchesOf(text: string, { pattern, counts }: Construct): RegExpExecArray[] {
  const matches = [...text.matchAll(pattern)]
  return counts ? matches.filter(counts) : matches
}

/** The text with each match that counts replaced. A replacement is taken as it stands, `$&` and all. */
export function rewrite(text: string, construct: Construct, replacement: (match: RegExpExecArray) => string): string {
  let rewritten = ''
  let end = 0
  for (const match of matchesOf(text, construct)) {
    rewritten += text.slice(end, match.index) + replacement(match)
    end = match.index + match[0].length
  }
  return rewritten + text.slice(end)
}
