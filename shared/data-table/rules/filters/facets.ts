import { errorSentenceOf } from '@quendal/kit/error-sentences'
import { caselessNumericCollator, formatCount, pluralNoun } from '@quendal/kit/format'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { choiceTexts } from './cell-texts'

/** The counted values of one column. */
export interface FacetSummary {
  readonly columnId: string
  /** Rows that were looked at. */
  readonly totalRows: number
  readonly filled: number
  readonly blank: number
  /** Values that are too long to be listed included. */
  readonly distinctCount: number
  readonly maxLength: number
  readonly unlistable: number
  readonly limit: number
  readonly truncated: boolean
  /** The most frequent first. */
  readonly values: readonly { readonly value: string; readonly count: number }[]
  readonly answeredBy: 'local' | 'source'
  /** The rows that were looked at are all there are. */
  readonly complete: boolean
}

interface FacetCountOptions {
  readonly limit?: number
  readonly complete?: boolean
}

const DEFAULT_LIMIT = 200
const MOST_LISTED = 500
const LONGEST_LISTED = 300

/** Counts by the same texts by which a choice filter finds rows, so that a chosen value finds what was counted. */
export function countFacets<Row>(
  columnId: string,
  rows: readonly Row[],
  readValue: (row: Row, columnId: string) => unknown,
  options: FacetCountOptions = {},
): FacetSummary {
  const limit = Math.min(Math.max(Math.trunc(options.limit ?? DEFAULT_LIMIT) || 1, 1), MOST_LISTED)
  const counts = new Map<string, number>()
  let [blank, maxLength] = [0, 0]
  for (const row of rows) {
    const texts = choiceTexts(nullIfThrown(() => readValue(row, columnId)))
    if (texts.length === 0) blank++
    for (const text of texts) {
      maxLength = Math.max(maxLength, text.length)
      counts.set(text, (counts.get(text) ?? 0) + 1)
    }
  }
  const listable = [...counts].filter(([value]) => value.length <= LONGEST_LISTED)
  const values = listable
    .map(([value, count]) => ({ value, count }))
    .sort((one, other) => other.count - one.count || caselessNumericCollator.compare(one.value, other.value))
    .slice(0, limit)
  return {
    columnId,
    totalRows: rows.length,
    filled: rows.length - blank,
    blank,
    distinctCount: counts.size,
    maxLength,
    unlistable: counts.size - listable.length,
    limit,
    truncated: listable.length > limit,
    values,
    answeredBy: 'local',
    complete: options.complete ?? true,
  }
}

/** What the list of values doesn't show, in a sentence; the empty text when it shows all. */
export function facetNotice(summary: FacetSummary, rowNoun = 'row'): string {
  const { complete, totalRows, truncated, values, distinctCount, unlistable } = summary
  if (!complete) {
    return `These counts cover the ${formatCount(totalRows)} ${pluralNoun(rowNoun)} loaded here, not the whole table.`
  }
  if (truncated) {
    return `Showing the ${formatCount(values.length)} most common of ${formatCount(distinctCount)} values.`
  }
  if (unlistable === 0) return ''
  const [are, them] = unlistable === 1 ? ['value is', 'it'] : ['values are', 'them']
  return `${formatCount(unlistable)} ${are} too long to list. Match text instead to reach ${them}.`
}

export function facetErrorSentence(error: unknown): string {
  const message = errorSentenceOf(error)
  if (!message) return 'The values in this column could not be counted. Match text instead.'
  const sentence = /[.!?…]$/.test(message) ? message : `${message}.`
  return `The values in this column could not be counted: ${sentence} Match text instead.`
}

/** Whether the rows at hand are all that a known total names. */
export const coversAllRows = (loaded: number, total: number | null | undefined): boolean =>
  Number.isFinite(total) && Number(total) >= 0 && loaded >= Number(total)
