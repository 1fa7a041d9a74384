import type { ColumnChoice, TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnMarker } from '@quendal/data-table/rules/columns/markers'
import { columnLabel, filterValueOf } from '@quendal/data-table/rules/columns/read-column'
import { caselessNumericCollator, type ValueFormatId } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { choiceTexts, searchWords } from './cell-texts'
import { type ColumnFilterKind, EMPTY_CHOICE, NOT_EMPTY_CHOICE, NULL_CHOICE } from './column-filter'

/** Words that columns also use, for formats that are written in other words here. */
type FormatWord =
  | ValueFormatId
  | 'created_time'
  | 'modified_time'
  | 'relative_time'
  | 'decimal'
  | 'progress'
  | 'duration'
  | 'file_size'
  | 'autonumber'
  | 'choice'
  | 'multi_choice'
  | 'tags'
  | 'person'
  | 'long_text'
  | 'markdown'
  | 'address'

/** Null leaves it to the values. Nothing else says which formats are dates or numbers. */
const KIND_OF_FORMAT: Readonly<Record<FormatWord, ColumnFilterKind | null>> = {
  date: 'date',
  datetime: 'date',
  created_time: 'date',
  modified_time: 'date',
  relative_time: 'date',
  number: 'number',
  decimal: 'number',
  currency: 'number',
  percent: 'number',
  progress: 'number',
  duration: 'number',
  integer: 'number',
  rating: 'number',
  file_size: 'number',
  autonumber: 'number',
  boolean: 'boolean',
  choice: 'select',
  multi_choice: 'select',
  tags: 'select',
  person: 'select',
  long_text: 'text',
  markdown: 'text',
  email: 'text',
  url: 'text',
  address: 'text',
  phone: 'text',
  json: 'text',
  text: null,
  time: null,
  array: null,
  color_pair: null,
  type_style: null,
  shadow: null,
  opacity: null,
  motion: null,
  measure: null,
}

export const filterKindForFormat = (formatId: string | undefined): ColumnFilterKind | undefined =>
  ownValue(KIND_OF_FORMAT, formatId) ?? undefined

/** The first rows tell what a column holds. */
export const SAMPLED_ROWS = 200

/** So many different values are few, if each comes up twice on the average. */
const FEW_CHOICES = 12
const MOST_DISTINCT_SHARE = 0.5
/** A column that names choices may have more of them, as long as they are short. */
const MOST_NAMED_CHOICES = 30
const LONGEST_NAMED_CHOICE = 40

const CHOICE_WORDS = ['status', 'state', 'stage', 'type', 'kind', 'category', 'priority', 'role']
const DATE_WORDS = ['date', 'day', 'time', 'due', 'created', 'updated', 'modified']
const ISO_DATE = /^\d{4}-\d{2}-\d{2}(?:[T ]\d{2}:\d{2}|$)/

function labelHolds<Row>(column: TableColumn<Row>, words: readonly string[]): boolean {
  const label = columnLabel(column).replace(/(\p{Ll})(\p{Lu})/gu, '$1 $2')
  return searchWords(label).some((word) => words.includes(word))
}

const isDate = (value: unknown) => value instanceof Date
/** A date, or a text that begins as one in the ISO form. */
export const isDated = (value: unknown): boolean =>
  isDate(value) || (typeof value === 'string' && ISO_DATE.test(value.trim()))

function namesChoices<Row>(column: TableColumn<Row>, texts: readonly string[]): boolean {
  const distinct = new Set(texts)
  if (distinct.size === 0) return false
  if (distinct.size <= FEW_CHOICES && distinct.size <= texts.length * MOST_DISTINCT_SHARE) return true
  return (
    distinct.size <= MOST_NAMED_CHOICES &&
    labelHolds(column, CHOICE_WORDS) &&
    texts.every((text) => text.length <= LONGEST_NAMED_CHOICE)
  )
}

function declaredKind<Row>(column: TableColumn<Row>): ColumnFilterKind | undefined {
  const { filter, format } = column
  if (filter && filter !== 'auto' && filter !== 'text') return filter
  return columnMarker(column) ? 'boolean' : filterKindForFormat(format?.id)
}

/** The kind of filter that suits the column and its first rows; nothing for a column without one. */
export function inferFilterKind<Row>(column: TableColumn<Row>, rows: readonly Row[]): ColumnFilterKind | undefined {
  if (column.filter === false) return undefined
  const declared = declaredKind(column)
  if (declared) return declared
  const sample = rows
    .slice(0, SAMPLED_ROWS)
    .map((row) => filterValueOf(row, column))
    .filter((value) => value !== null && value !== undefined && value !== '')
  const isAll = (test: (value: unknown) => boolean) => sample.length > 0 && sample.every(test)
  if (isAll(isDate) || (isAll(isDated) && labelHolds(column, DATE_WORDS))) return 'date'
  if (column.filter === 'text' || sample.length === 0) return 'text'
  if (isAll((value) => typeof value === 'boolean')) return 'boolean'
  if (isAll(isFiniteNumber)) return 'number'
  return namesChoices(column, sample.flatMap(choiceTexts)) ? 'select' : 'text'
}

function labelledChoice({ value, label }: ColumnChoice): ColumnChoice {
  if (label.trim()) return { value, label }
  return { value, label: value === '' ? '(empty string)' : value.trim() ? value : '(whitespace)' }
}

/** What a choice filter offers: the column's own options, else the values of the rows. */
export function selectFilterChoices<Row>(column: TableColumn<Row>, rows: readonly Row[]): readonly ColumnChoice[] {
  const found = new Set<string>()
  let [hasEmpty, hasEmptyList] = [false, false]
  for (const row of rows) {
    const value = filterValueOf(row, column)
    const texts = choiceTexts(value)
    for (const text of texts) found.add(text)
    hasEmpty ||= texts.length === 0
    hasEmptyList ||= Array.isArray(value) && value.length === 0
  }
  const choices =
    column.filterOptions?.map(labelledChoice) ??
    [...found].sort(caselessNumericCollator.compare).map((text) => ({ value: text, label: text }))
  if (!hasEmpty) return choices
  const offers = (wanted: string) => choices.some(({ value }) => value === wanted)
  const states = [
    !hasEmptyList && offers('') ? { value: NULL_CHOICE, label: '(null)' } : { value: EMPTY_CHOICE, label: '(empty)' },
    { value: NOT_EMPTY_CHOICE, label: '(not empty)' },
  ]
  return [...states.filter(({ value }) => !offers(value)), ...choices]
}

interface ColumnFilterSetup {
  readonly kind?: ColumnFilterKind
  readonly options?: readonly ColumnChoice[]
}

/** The kind where the rows at hand are not all of the source's, and so say nothing. */
function kindByDefinition<Row>(column: TableColumn<Row>): ColumnFilterKind | undefined {
  const { filter, filterOptions } = column
  if (filter === false) return undefined
  const declared = declaredKind(column)
  const lacksChoices = declared === 'select' && filter !== 'select' && !filterOptions
  if (declared && !lacksChoices) return declared
  return filterOptions && filter !== 'text' ? 'select' : 'text'
}

export function columnFilterSetup<Row>(
  column: TableColumn<Row>,
  rows: readonly Row[],
  { definitionOnly = false } = {},
): ColumnFilterSetup {
  if (definitionOnly) return { kind: kindByDefinition(column), options: column.filterOptions }
  const kind = inferFilterKind(column, rows)
  return { kind, options: kind === 'select' ? selectFilterChoices(column, rows) : undefined }
}
