type Lines = readonly string[]

/** The lines with each one that was changed in place from `before` to `after`; nothing where it can't be told which it is. */
function withLinesChanged(lines: Lines, before: Lines, after: Lines): Lines | undefined {
  const changed = [...lines]
  for (const [place, line] of before.entries()) {
    const next = after[place] ?? ''
    if (next === line) continue
    // What a line has become may read like another one, as when two rows change places.
    const at = lines.indexOf(line)
    if (at === -1 || lines.lastIndexOf(line) !== at || changed[at] !== line) return undefined
    changed[at] = next
  }
  return changed
}

/**
 * The person has made `own` of a text, which another window has changed too. Both changes are kept, line by line; where
 * they can't be, the person's own counts.
 */
export function mergedLines(before: string, own: string, others: string): string {
  if (others === before || others === own) return own
  const was = before.split('\n')
  const mine = own.split('\n')
  const theirs = others.split('\n')
  const isMineInPlace = mine.length === was.length
  const isTheirsInPlace = theirs.length === was.length
  // Equally many lines may still have moved: one was removed and another one added.
  const merged =
    (isMineInPlace && withLinesChanged(theirs, was, mine)) ||
    (isTheirsInPlace && withLinesChanged(mine, was, theirs)) ||
    (isMineInPlace && isTheirsInPlace && mine.map((line, place) => (line === was[place] ? theirs[place] : line)))
  return merged ? merged.join('\n') : own
}
