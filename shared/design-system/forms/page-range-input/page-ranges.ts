/**
 * Turns typed page lists into sorted page numbers and back into short text. Parsing splits the
 * text into pieces, reads each as a first and last page, and gathers pages and issues side by
 * side, so one bad piece doesn't discard the others. Both directions sort and remove repeats
 * before grouping runs, which the grouping relies on.
 */
type PageSpan = readonly [first: number, last: number]

export interface PageRangeIssue {
  /** The piece as it was typed. */
  readonly token: string
  readonly kind: 'syntax' | 'zero' | 'reversed' | 'out-of-range'
  readonly hint: string
}

export interface PageRangeParse {
  /** Each once, rising. */
  readonly pages: readonly number[]
  readonly spans: readonly PageSpan[]
  readonly issues: readonly PageRangeIssue[]
  /**
   * At least one page was found and no issue raised, not even a corrected one.
   */
  readonly valid: boolean
  /** Nothing was typed. */
  readonly empty: boolean
}

const PAGE_END_WORD = /^(end|last)$/i

function readPage(text: string, pageCount: number): number | undefined {
  if (PAGE_END_WORD.test(text)) return pageCount
  return /^\d+$/.test(text) ? Number(text) : undefined
}

/**
 * Cuts at the first dash, so “1-2-3” leaves “2-3” as its end, which is no page. A missing side
 * means the file's start or end: “8-” of 10 pages is 8 to 10.
 */
function readPiece(piece: string, pageCount: number): PageSpan | undefined {
  const dash = piece.indexOf('-')
  const [before, after] = dash < 0 ? [piece, piece] : [piece.slice(0, dash).trim(), piece.slice(dash + 1).trim()]
  // Else a lone dash would mean the whole file.
  if (!before && !after) return undefined
  const first = before ? readPage(before, pageCount) : 1
  const last = after ? readPage(after, pageCount) : pageCount
  return first === undefined || last === undefined ? undefined : [first, last]
}

/** Runs of consecutive numbers, of a rising list without repeats. */
export function spansOf(pages: readonly number[]): PageSpan[] {
  const spans: [number, number][] = []
  for (const page of pages) {
    const run = spans.at(-1)
    // Widens the last run in place: 1, 2, 3, 5 becomes 1-3 and 5-5.
    if (run && page === run[1] + 1) run[1] = page
    else spans.push([page, page])
  }
  return spans
}

/** Reads a list such as "1-3, 5, 8-" of a file with so many pages. While they aren't counted, it finds none. */
export function parsePageRanges(text: string, pageCount: number): PageRangeParse {
  const empty = text.trim() === ''
  if (!Number.isFinite(pageCount)) return { pages: [], spans: [], issues: [], valid: false, empty }
  const count = Math.max(0, Math.trunc(pageCount))
  const pages = new Set<number>()
  const issues: PageRangeIssue[] = []
  // Blank pieces vanish, so doubled or trailing commas raise no issue.
  const tokens = text.split(/[,;]/).flatMap((piece) => piece.trim() || [])
  const file = `This file has ${count} ${count === 1 ? 'page' : 'pages'}`

  for (const token of tokens) {
    const refuse = (kind: PageRangeIssue['kind'], hint: string) => void issues.push({ token, kind, hint })
    const quoted = `“${token}”`
    const span = readPiece(token, count)
    if (!span) {
      refuse('syntax', `${quoted} is not a page or range. Use numbers like 1-3, 5, 8-.`)
      continue
    }
    // Tested before the ends are swapped, so “3-0” is refused as zero and not also as reversed.
    if (span.includes(0)) {
      refuse('zero', `Pages start at 1; ${quoted} was skipped.`)
      continue
    }
    // Reversed ends are swapped and read on, so “15-12” of 10 pages is reported twice: as
    // backwards, then as skipped.
    const [first, last] = span[0] > span[1] ? [span[1], span[0]] : span
    if (first !== span[0]) refuse('reversed', `${quoted} runs backwards; read as ${first}-${last}.`)
    if (first > count) {
      refuse('out-of-range', `${file}; ${quoted} was skipped.`)
      continue
    }
    if (last > count) refuse('out-of-range', `${file}; ${quoted} was cut to ${first}-${count}.`)
    // Stops at the page count, so a huge last number can't prolong the loop. The set absorbs
    // overlaps such as “2, 1-3”.
    for (let page = first; page <= Math.min(last, count); page++) pages.add(page)
  }

  const rising = [...pages].sort((one, other) => one - other)
  return {
    pages: rising,
    spans: spansOf(rising),
    issues,
    valid: rising.length > 0 && issues.length === 0,
    empty,
  }
}

export function formatPageRanges(pages: readonly number[]): string {
  // Takes pages in any order, but spansOf needs them unique and rising, hence the set and the
  // sort.
  const whole = new Set(pages.filter((page) => Number.isSafeInteger(page) && page > 0))
  return spansOf([...whole].sort((one, other) => one - other))
    .map(([first, last]) => (first === last ? first : `${first}${last === first + 1 ? ', ' : '-'}${last}`))
    .join(', ')
}
