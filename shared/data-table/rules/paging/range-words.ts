import { formatCount } from '@quendal/kit/format'
import { type ShownRange, shownRange } from './pages'

export interface ProgressiveCounts {
  readonly shownCount: number
  /** How many the page holds, where that differs from how many match. */
  readonly loadedCount?: number
}

export interface RangeFacts {
  readonly total: number
  readonly pageSize: number
  readonly page: number
  /** Of a source that doesn't know its total: the rows of this page. */
  readonly pageRowCount?: number
  /** The page grows, in place of being turned. */
  readonly progressive?: ProgressiveCounts
}

interface RangeWords extends ShownRange {
  readonly words: string
  /** For a narrow footer. */
  readonly short: string
}

/** Which rows are shown, in words. */
export function rangeWords(facts: RangeFacts, isCompact = false): RangeWords {
  const { total, pageSize, page, pageRowCount, progressive } = facts
  if (pageRowCount !== undefined) {
    const words = `${formatCount(pageRowCount)} on page ${formatCount(page)}`
    return { first: 0, last: 0, words, short: words }
  }
  if (total === 0) return { first: 0, last: 0, words: '0 rows', short: '0 rows' }
  const all = formatCount(total)
  if (progressive) {
    const { shownCount, loadedCount = total } = progressive
    const last = Math.min(shownCount, total)
    const shown = `${formatCount(last)} of ${all}`
    if (loadedCount === total) return { first: 1, last, words: shown, short: shown }
    const matching = `${shown} matching`
    return { first: 1, last, words: `${matching} · ${formatCount(loadedCount)} loaded`, short: matching }
  }
  const range = shownRange(total, pageSize, page)
  const [first, last] = [formatCount(range.first), formatCount(range.last)]
  return {
    ...range,
    words: isCompact ? `${first}-${last} of ${all}` : `${first} to ${last} of ${all}`,
    short: `${first}–${last} of ${all}`,
  }
}
