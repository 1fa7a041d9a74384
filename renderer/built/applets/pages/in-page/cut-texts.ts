/**
 * Pages shorten what rows say, as in `note.slice(0, 100) + '…'`. What the rest would have ended goes on there, and holds the rows
 * behind it: a press on any of those would be for this one, too. So the beginning of a row is told anew, as a text of its own.
 */
export function tellCutTextsAnew(tell: (text: string) => string, phrases: ReadonlySet<string>): void {
  /** By shorter ones, pages find out what a text is. */
  const fewest = 12
  const mostOfPhrase = 200
  const mostKnown = 10_000
  const known = new Map<string, string>()
  const { slice } = String.prototype

  const isOfRow = (text: string) => phrases.has(slice.call(text.trim(), 0, mostOfPhrase).toLowerCase())
  function toldAnew(part: string): string {
    const before = known.get(part)
    if (before !== undefined) return before
    if (known.size > mostKnown) known.clear()
    // Until it is known, whoever tells it may cut it as well.
    known.set(part, part)
    const told = tell(part)
    known.set(part, told)
    return told
  }
  for (const name of ['slice', 'substring', 'substr'] as const) {
    const cut = String.prototype[name]
    String.prototype[name] = function (this: string, start = 0, end?: number) {
      const part = cut.call(this, start, end)
      const isBeginning = start === 0 && part.length >= fewest && part.length < this.length
      return isBeginning && part.includes('<') && isOfRow(this) ? toldAnew(part) : part
    }
  }
}
