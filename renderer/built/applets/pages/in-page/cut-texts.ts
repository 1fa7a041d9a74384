/**
 * Pages shorten what rows say, as in `note.slice(0, 100) + '…'`. What the rest would have ended goes on there, and holds the rows
 * behind it: a press on any of those would be for this one, too. So where a page writes markup that it leaves open, the beginning of a
 * row in it is told anew, as a text of its own. What the page has cut stays as it is: many count its signs, compare it, or put it
 * together with the rest again.
 */
export function tellCutTextsAnew(tell: (text: string) => string, phrases: ReadonlySet<string>) {
  /** By shorter ones, pages find out what a text is. */
  const fewest = 12
  const mostOfPhrase = 200
  const mostKnown = 3000
  /** The latest ones. Each takes the place of the oldest. */
  const beginnings: string[] = []
  let count = 0
  const known = new Map<string, string>()
  const { slice } = String.prototype

  const isOfRow = (text: string) => phrases.has(slice.call(text.trim(), 0, mostOfPhrase).toLowerCase())
  for (const name of ['slice', 'substring', 'substr'] as const) {
    const cut = String.prototype[name]
    String.prototype[name] = function (this: string, start = 0, end?: number) {
      const part = cut.call(this, start, end)
      const isBeginning = start === 0 && part.length >= fewest && part.length < this.length
      if (
        isBeginning &&
        part.includes('<') &&
        (isOfRow(this) || beginnings[(count - 1) % mostKnown] === String(this))
      ) {
        beginnings[count % mostKnown] = part
        count += 1
      }
      return part
    }
  }

  const box = document.createElement('template')
  // The page's own writes are looked at, and this would be one.
  Object.defineProperty(box, 'innerHTML', Object.getOwnPropertyDescriptor(Element.prototype, 'innerHTML') ?? {})
  const own = `own-${Math.random().toString().slice(2)}`
  function isEnded(html: string): boolean {
    box.innerHTML = `${html}<!--${own}-->`
    return box.content.lastChild?.nodeValue === own
  }
  function toldAnew(part: string): string {
    const told = known.get(part) ?? tell(part)
    if (known.size > mostKnown) known.clear()
    known.set(part, told)
    return told
  }
  return function withEndedRows(html: string): string {
    if (count === 0 || !html.includes('<') || isEnded(html)) return html
    const byEnd = new Map<string, string[]>()
    for (const part of new Set(beginnings.map((one) => one.trim()))) {
      const end = slice.call(part, -fewest)
      byEnd.set(end, [...(byEnd.get(end) ?? []), part])
    }
    let told = ''
    let start = html.length
    // From behind, a longer beginning comes before a shorter one of the same row.
    for (let end = start; end >= fewest; end -= 1) {
      const part = byEnd.get(slice.call(html, end - fewest, end))?.find((one) => html.endsWith(one, end))
      if (part === undefined) continue
      told = toldAnew(part) + slice.call(html, end, start) + told
      start = end - part.length
      end = start + 1
    }
    return slice.call(html, 0, start) + told
  }
}
