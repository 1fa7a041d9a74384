const DEFAULT_TAIL = 8

/** Splits a text into what may be cut, and an end of so many whole characters that stays. */
export function splitForMiddleTruncate(text: string, tail = DEFAULT_TAIL): { head: string; end: string } {
  const kept = Number.isFinite(tail) ? Math.max(0, Math.trunc(tail)) : DEFAULT_TAIL
  // An emoji of several parts, or a letter with its accent, is one character to a person.
  const characters = [...new Intl.Segmenter().segment(text)]
  const start = characters.at(-kept || characters.length)?.index ?? (kept > 0 ? 0 : text.length)
  return { head: text.slice(0, start), end: text.slice(start) }
}
