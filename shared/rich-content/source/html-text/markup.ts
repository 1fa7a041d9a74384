// Reads just enough of somebody's HTML to change places in its text. It never goes back, so that its time grows with the
// text alone, whatever that holds.

interface MarkupAttribute {
  /** In lower case. */
  readonly name: string
  readonly value: string
  /** Of the value as it is written, with its quotes. */
  readonly start: number
  readonly end: number
}

export interface MarkupTag {
  /** In lower case. */
  readonly name: string
  readonly isEnd: boolean
  readonly start: number
  readonly end: number
  readonly attributes: readonly MarkupAttribute[]
  /** Where the text of a script, a style or the like ends, in which nothing is a tag; `end` for other elements. */
  readonly textEnd: number
}

const TEXT_ONLY = ['script', 'style', 'textarea', 'title', 'xmp', 'noembed', 'noframes', 'iframe']
const TEXT_ENDS = new Map(TEXT_ONLY.map((name) => [name, new RegExp(`</${name}[\\s/>]`, 'gi')]))

/** An open quote lasts to the end of the text, as it does in a browser. */
const ATTRIBUTE = /[\s/]*([^\s/>][^\s/>=]*)(?:\s*=\s*(?:"([^"]*)"?|'([^']*)'?|([^\s"'>][^\s>]*)))?/y
const ATTRIBUTES_END = /[\s/]*>/y

function readAttributes(html: string, from: number) {
  const attributes: MarkupAttribute[] = []
  let at = from
  for (;;) {
    ATTRIBUTES_END.lastIndex = at
    if (ATTRIBUTES_END.test(html)) return { attributes, end: ATTRIBUTES_END.lastIndex }
    ATTRIBUTE.lastIndex = at
    const found = ATTRIBUTE.exec(html)
    if (!found) return undefined
    const [, name = '', double, single, bare] = found
    at = ATTRIBUTE.lastIndex
    const value = double ?? single ?? bare
    const written = value === undefined ? 0 : value.length + (bare === undefined ? 2 : 0)
    attributes.push({ name: name.toLowerCase(), value: value ?? '', start: at - written, end: at })
  }
}

const TAG = /<(\/?)([a-z][^\s/>]*)/iy

/** The tags in their order, without those that only stand in comments, scripts and the like. */
export function* markupTags(html: string): Generator<MarkupTag, void> {
  let embedsStayOpen = false

  function textEndOf(name: string, from: number): number {
    const closing = TEXT_ENDS.get(name)
    if (!closing || (name === 'iframe' && embedsStayOpen)) return from
    closing.lastIndex = from
    const found = closing.exec(html)
    if (found) return found.index
    if (name !== 'iframe') return html.length
    // What follows an embed that is never closed is meant to be seen. All later ones are open too, and asking for each
    // of them would read the rest anew.
    embedsStayOpen = true
    return from
  }

  for (let start = html.indexOf('<'); start !== -1; ) {
    let next = start + 1
    TAG.lastIndex = start
    const [opening = '', slash, written] = TAG.exec(html) ?? []
    if (written) {
      const read = readAttributes(html, start + opening.length)
      if (!read) return
      const name = written.toLowerCase()
      const isEnd = slash === '/'
      const textEnd = isEnd ? read.end : textEndOf(name, read.end)
      yield { name, isEnd, start, ...read, textEnd }
      next = textEnd
    } else if (/[!?/]/.test(html.charAt(next))) {
      const closing = html.startsWith('--', start + 2) ? '-->' : '>'
      const end = html.indexOf(closing, start + 2)
      if (end === -1) return
      next = end + closing.length
    }
    start = html.indexOf('<', next)
  }
}

export interface MarkupEdit {
  readonly start: number
  readonly end: number
  readonly text: string
}

/** The text with these places changed. They come in their order. */
export function editMarkup(html: string, edits: Iterable<MarkupEdit>): string {
  let edited = ''
  let done = 0
  for (const { start, end, text } of edits) {
    edited += html.slice(done, start) + text
    done = end
  }
  return edited + html.slice(done)
}

/** Where the content of the first such element begins; nothing without one. Comments count, since authors rely on it. */
export function contentStartOf(html: string, name: 'html' | 'head'): number | undefined {
  const found = new RegExp(`<${name}(?=[\\s>])`, 'i').exec(html)
  return found ? readAttributes(html, found.index + found[0].length)?.end : undefined
}
