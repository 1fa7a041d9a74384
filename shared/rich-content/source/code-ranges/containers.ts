// What may stand before a line's own text: the marks of the quotes and list items that hold it.

const QUOTE_MARKER = / {0,3}> ?/y

interface QuoteMarkers {
  readonly count: number
  /** How many characters they take. */
  readonly length: number
}

/** The quote markers that the line begins with, or the first so many of them. */
export function quoteMarkersOf(line: string, most = Number.POSITIVE_INFINITY): QuoteMarkers {
  QUOTE_MARKER.lastIndex = 0
  let count = 0
  let length = 0
  while (count < most && QUOTE_MARKER.test(line)) {
    count++
    length = QUOTE_MARKER.lastIndex
  }
  return { count, length }
}

const LIST_ITEM = /^( *(?:[-*+]|\d{1,9}[.)]))( +|\t|$)/
const MOST_SPACES_OF_A_MARKER = 4

/** Where the content of the list item begins that this line opens; nothing when it opens none. */
export function itemIndentOf(line: string): number | undefined {
  const [, marker, spaces = ''] = LIST_ITEM.exec(line) ?? []
  if (marker === undefined) return undefined
  const isPlain = spaces.startsWith(' ') && spaces.length <= MOST_SPACES_OF_A_MARKER
  return marker.length + (isPlain ? spaces.length : 1)
}

export const leadingSpacesOf = (line: string): number => /^ */.exec(line)?.[0].length ?? 0
