import type { SearchMatchMode } from '@quendal/data-table/rules/address/query-state'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId } from '@quendal/data-table/rules/columns/read-column'
import { identifierMatches, type SearchText, searchWords } from '@quendal/data-table/rules/filters/cell-texts'
import { foldAccents } from '@quendal/kit/fold-accents'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { ROWS_READ_PER_STEP, runAtOnce, type Steps } from '@quendal/kit/run-in-slices'
import { stableJson } from '@quendal/kit/stable-json'
import { type FieldChoice, type SearchField, searchFields } from './search-fields'
import { type IndexedRow, indexRow, type SearchIndex } from './search-index'
import { shownValuesCanHold } from './shown-letters'
import { amountIn } from './typed-amount'
import { dayTest, typedDay } from './typed-day'

export interface RankedSearchOptions<Row> extends Omit<FieldChoice, 'shown'> {
  /** "contains" when absent. */
  readonly matchMode?: SearchMatchMode
  rowId?(row: Row): string
  readonly index?: SearchIndex
  /** A further text under which the search finds a row. */
  extraText?(row: Row): string | null | undefined
}

/** The lower, the better: the very id or name, a part of one, a part of a description, anything else. */
const RANKS = { exact: 0, named: 1, described: 2, other: 3 } as const
type Rank = (typeof RANKS)[keyof typeof RANKS]

interface Needle {
  readonly text: string
  readonly words: readonly string[]
  readonly mode: SearchMatchMode
}

function holdsNeedle(folded: string, { text, words, mode }: Needle): boolean {
  if (mode === 'contains') return folded.includes(text)
  // Most rows hold no such letters at all, and needn't be parted into words.
  if (!words.every((word) => folded.includes(word))) return false
  const own = new Set(searchWords(folded))
  return words.every((word) => own.has(word))
}

const isMatch = ({ folded, isIdentifier }: SearchText, needle: Needle) =>
  isIdentifier ? identifierMatches(folded, needle.text) : holdsNeedle(folded, needle)

function isFound<Row>(entry: IndexedRow, row: Row, needle: Needle, options: RankedSearchOptions<Row>): boolean {
  const { scope = 'all', extraText } = options
  if (entry.identifiers.some((identifier) => identifierMatches(identifier, needle.text))) return true
  if (holdsNeedle(entry.plain, needle) || isFoundById(row, needle, options)) return true
  const extra = scope === 'all' && extraText ? nullIfThrown(() => extraText(row)) : undefined
  if (!extra) return false
  // Its words may complete those of the cells, but no text goes on from one into the other.
  const text = needle.mode === 'contains' ? extra : `${entry.plain} ${extra}`
  return holdsNeedle(foldAccents(text), needle)
}

const isFoundById = <Row>(row: Row, needle: Needle, { scope = 'all', rowId }: RankedSearchOptions<Row>) =>
  (scope === 'all' || scope === 'id') && rowId !== undefined && identifierMatches(rowId(row), needle.text)

/** The same for one text, without making anything of the row that would only be thrown away. */
const isFoundInFields = <Row>(
  row: Row,
  fields: readonly SearchField<Row>[],
  needle: Needle,
  options: RankedSearchOptions<Row>,
) =>
  fields.some((field) => {
    const value = field.read(row)
    const stored = field.storedText?.(value)
    return stored === undefined
      ? field.textsOf(value).some((text) => isMatch(text, needle))
      : foldAccents(stored).includes(needle.text)
  }) || isFoundById(row, needle, options)

function rankOf<Row>(
  row: Row,
  ranked: readonly SearchField<Row>[],
  needle: Needle,
  rowId?: (row: Row) => string,
): Rank {
  if (rowId && foldAccents(rowId(row).trim()) === needle.text) return RANKS.exact
  let rank: Rank = RANKS.other
  for (const field of ranked) {
    const texts = field.textsOf(field.read(row))
    if (!texts.some((text) => isMatch(text, needle))) continue
    if (field.role === 'description') {
      if (rank === RANKS.other) rank = RANKS.described
    } else if (texts.some(({ folded }) => folded.trim() === needle.text)) return RANKS.exact
    else rank = RANKS.named
  }
  return rank
}

/** By these alone, the same row may read differently. */
const settingsKey = <Row>(columns: readonly TableColumn<Row>[], { roles, scope }: RankedSearchOptions<Row>) =>
  stableJson([
    columns.map((column) => [columnId(column), column.format, column.editOptions, column.filterOptions]),
    roles,
    scope,
  ])

/**
 * An amount in the signs in which tables show it: "1 250,50", "1'250.50" and "1.250,50 €" are "1,250.50". Where that is what was
 * searched already, it is "1,250.5", as columns without a currency have it.
 */
function asShown(query: string): string {
  const amount = amountIn(query)
  if (!amount) return query
  const whole = amount.whole.replace(/\B(?=(?:\d{3})+$)/g, ',')
  const shown = whole + amount.fraction
  return shown === query ? whole + amount.fraction.replace(/\.?0+$/, '') : shown
}

/** The same as `rankedSearch`, with pauses. */
export function* rankedSearchSteps<Row>(
  rows: readonly Row[],
  columns: readonly TableColumn<Row>[],
  query: string,
  options: RankedSearchOptions<Row> = {},
): Steps<readonly Row[]> {
  const text = foldAccents(query).trim()
  if (!text) return rows
  const needle: Needle = { text, words: searchWords(text), mode: options.matchMode ?? 'contains' }
  const { index, rowId } = options
  const wanted = new Set(columns.filter((column) => shownValuesCanHold(column, text)).map(columnId))
  const shown = index?.prepare(settingsKey(columns, options), wanted) ?? wanted
  const fields = searchFields(rows, columns, { ...options, shown })
  const ranked = fields.filter(({ role }) => role !== 'other')
  const day = typedDay(query)
  const isOnDay = day === undefined ? undefined : dayTest(day)

  const found: Row[][] = [[], [], [], []]
  let count = 0
  for (const row of rows) {
    if (++count % ROWS_READ_PER_STEP === 0) yield
    const isMatching =
      (isOnDay && fields.some((field) => isOnDay(field.read(row)))) ||
      (index || needle.mode === 'whole_words' || options.extraText
        ? isFound(index ? index.entryOf(row, fields) : indexRow(row, fields), row, needle, options)
        : isFoundInFields(row, fields, needle, options))
    if (isMatching) found[rankOf(row, ranked, needle, rowId)]?.push(row)
  }
  const inOrder = found.flat()
  const shownQuery = asShown(query)
  // Texts hold amounts as somebody has written them.
  if (inOrder.length > 0 || shownQuery === query) return inOrder
  return yield* rankedSearchSteps(rows, columns, shownQuery, options)
}

/** The rows that match, the best matches first. */
export const rankedSearch = <Row>(
  rows: readonly Row[],
  columns: readonly TableColumn<Row>[],
  query: string,
  options?: RankedSearchOptions<Row>,
): readonly Row[] => runAtOnce(rankedSearchSteps(rows, columns, query, options))
