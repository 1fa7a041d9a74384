import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { formatCellValue } from '@quendal/data-table/rules/columns/read-column'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { foldAccents } from '@quendal/kit/fold-accents'
import { isTrimmedUuid } from '@quendal/kit/format'
import { displayLocale, displayZoneRevision, formatNumber } from '@quendal/kit/format-time'
import { ownZone } from '@quendal/kit/format-time/wall-time'
import { isFiniteNumber, isRecord, textOf } from '@quendal/kit/unknown-value'
import type { SearchMatchMode } from '../address/query-state'

function memberText(value: unknown): string {
  const text = cellText(value).trim()
  // A record that can't be written as JSON is a value all the same.
  return text === '' && isRecord(value) && !(value instanceof Date) ? textOf(value) : text
}

/** The texts by which a value is counted and chosen: one, or one for each different member of a list. */
export function choiceTexts(value: unknown): readonly string[] {
  const texts = Array.isArray(value) ? [...new Set(value.map(memberText))] : [memberText(value)]
  return texts.filter(Boolean)
}

/** Runs of letters and digits of any script, in lower case. */
export const searchWords = (text: string): string[] => text.toLowerCase().match(/[\p{L}\p{M}\p{N}]+/gu) ?? []

const LONG_RUN = /^[a-z\d_:.-]*?([a-z\d]{16,})[a-z\d_:.-]*$/i

/**
 * Whether the text is an id that a machine made: nobody remembers a part of it, so that a few letters in common are no
 * match. Such ids are long, and change more than once between digits and letters.
 */
function isIdentifierLike(text: string): boolean {
  if (text.length < LEAST_IDENTIFIER || text.length > 200) return false
  const [, run = ''] = LONG_RUN.exec(text.trim()) ?? []
  return isTrimmedUuid(text) || (run.match(/\d[a-z]/gi)?.length ?? 0) >= 3
}

const LEAST_PREFIX = 6

/** Whether the search text is the identifier, the beginning of it, or one of its pieces. */
export function identifierMatches(text: string, query: string): boolean {
  const [identifier, needle] = [text.trim().toLowerCase(), query.trim().toLowerCase()]
  if (!identifier.includes(needle)) return false
  return (
    identifier === needle ||
    (needle.length >= LEAST_PREFIX && identifier.startsWith(needle)) ||
    identifier.split(/[-_:./]+/).includes(needle)
  )
}

/** Whether the text holds the search text, or all its words. */
export function textMatches(text: string, query: string, mode: SearchMatchMode = 'contains'): boolean {
  if (mode === 'contains') return text.toLowerCase().includes(query.toLowerCase())
  const words = new Set(searchWords(text))
  return searchWords(query).every((word) => words.has(word))
}

/** The texts under which a search finds a value that has no column to say how it is shown. */
export function searchableTexts(value: unknown, locale = displayLocale()): readonly string[] {
  if (Array.isArray(value)) return value.flatMap((member) => searchableTexts(member, locale))
  const text = memberText(value)
  const shown = isFiniteNumber(value) ? formatNumber(value, locale) : text
  return [...new Set([text, shown])].filter(Boolean)
}

/** A text under which a search finds a value, readied for many searches. */
export interface SearchText {
  /** In lower case and without accents. */
  readonly folded: string
  readonly isIdentifier: boolean
}

export const readySearchText = (text: string): SearchText => ({
  folded: foldAccents(text),
  isIdentifier: isIdentifierLike(text),
})

/** Shorter texts are never taken for an id that a machine made. */
export const LEAST_IDENTIFIER = 16

/** Formatting costs far more than searching, and each further letter asks for the same texts. */
interface KeptTexts {
  readonly settings: string
  readonly ofValue: Map<unknown, readonly SearchText[]>
}
const kept = new WeakMap<object, KeptTexts>()
const MOST_KEPT = 50_000

function keptTextsOf(column: object, settings: string): KeptTexts['ofValue'] {
  const before = kept.get(column)
  if (before?.settings === settings && before.ofValue.size < MOST_KEPT) return before.ofValue
  const ofValue: KeptTexts['ofValue'] = new Map()
  kept.set(column, { settings, ofValue })
  return ofValue
}

/** Whether the column shows its texts as they are. */
export const showsPlainTexts = <Row>({ format, editOptions = [], filterOptions = [] }: TableColumn<Row>): boolean =>
  !format && editOptions.length === 0 && filterOptions.length === 0

/** The texts under which a search finds the values of one column: also by what its cells show. */
export function columnSearchTexts<Row>(column: TableColumn<Row>): (value: unknown) => readonly SearchText[] {
  const { editOptions = [], filterOptions = [] } = column
  const labels = new Map([...editOptions, ...filterOptions].map(({ value, label }) => [value, label]))
  const locale = displayLocale()
  const ofValue = keptTextsOf(column, `${locale} ${displayZoneRevision()} ${ownZone()}`)

  const isPlain = showsPlainTexts(column)
  const textsOf = (value: unknown): readonly SearchText[] => {
    // Most values are texts that are shown as they are.
    if (isPlain && typeof value === 'string') return value.trim() ? [readySearchText(value.trim())] : []
    const formatted = formatCellValue(column, value)
    const shown = formatted?.ok ? formatted.text : ''
    const chosen = labels.size > 0 ? choiceTexts(value).flatMap((text) => labels.get(text) ?? []) : []
    return [...new Set([...searchableTexts(value, locale), ...chosen, shown])].filter(Boolean).map(readySearchText)
  }
  return (value) => {
    // What an object holds may change.
    if (typeof value === 'object' && value !== null) return textsOf(value)
    const texts = ofValue.get(value) ?? textsOf(value)
    if (ofValue.size < MOST_KEPT) ofValue.set(value, texts)
    return texts
  }
}
