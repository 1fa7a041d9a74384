/*
 * Decides where the columns of an import go at first, above all which one fills the field that
 * names a row. `startingMapping` begins with the store's matches and asks `chooseTitleColumn` only
 * when that field is still free. The choice takes an exact header match at once, and otherwise
 * weighs columns by type, contents and header words. `begunMapping` guesses nothing: it restores
 * the mapping kept with an import that goes on.
 */
import { textOr } from '@quendal/data/stored-values'
import type { RecordTable, TableField } from '@quendal/records'
import type { KeptImport } from '../import-runs'
import { guessColumnType } from '../table-candidates'
import { fieldLabel } from '../typed-values'
import {
  type ImportRow,
  type Mapping,
  matchedMapping,
  NAME_HEADER,
  type Plan,
  type PlanColumn,
  titleKeyOf,
} from './plan'

const MONTH = '(?:jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec)[a-z]*'
/**
 * Tests the whole cell: "Mar 5, 2024", "5th March" and "2024-03-05" match. The last branch takes
 * any digit groups joined by slash, dot or hyphen, so "1.5" matches too.
 */
const DATE = new RegExp(
  String.raw`^(?:${MONTH}\.? \d{1,2}(?:st|nd|rd|th)?(?:,? \d{4})?|\d{1,2}(?:st|nd|rd|th)? ${MONTH}\.?(?:,? \d{4})?|\d+(?:[/.-]\d+)+)$`,
  'i',
)
/**
 * The lookahead demands a digit, so "--" is no number, while "$1,200.50", "45%" and "10:30" are.
 */
const NUMBER = /^(?=.*\d)[\d\s.,:$%-]+$/
/**
 * Most of these words must begin the header, as in "Customer ref". Only "name" and "title" may
 * also end it, as in "Full name"; "Nickname" fails for want of a word boundary.
 */
const USUAL_NAME =
  /^(?:title|name|record|customer|client|company|job|item|subject|label|description|room|patient|product|task|project)\b|\b(?:name|title)$/i
const TEXTS = ['text', 'long_text']
const NAMING_TYPES = [...TEXTS, 'select', 'relation']
/** Columns of these types never name a row. */
const NO_NAMES = ['email', 'url', 'phone', 'checkbox']
const UUID = /^[\da-f]{8}-(?:[\da-f]{4}-){3}[\da-f]{12}$/i

const plainWords = (text: string): string =>
  text
    .toLowerCase()
    .replace(/[^a-z\d]+/g, ' ')
    .trim()

/**
 * The plural "s" goes first, so "names" and "ids" are dropped as well. "Customer Names" and
 * "customers" both leave just "customer".
 */
const nameWords = (text: string) =>
  plainWords(text)
    .split(' ')
    .map((word) => word.replace(/s$/, ''))
    .filter((word) => word.length > 1 && word !== 'name' && word !== 'id')

export const valuesIn = (rows: readonly ImportRow[], header: string): string[] =>
  rows.map((row) => (row[header] ?? '').trim()).filter(Boolean)

/** Addresses, phone numbers and ids are never what a row is called. */
export const isNoName = (values: readonly string[]): boolean =>
  values.length > 0 && (NO_NAMES.includes(guessColumnType(values).type) || values.every((value) => UUID.test(value)))

/**
 * At least half of the rows need a value: of 10 rows, 5 values are enough and 4 are not. Numbers
 * or dates rule a column out above 40 percent, so 4 of 10 values pass and 5 do not.
 */
function mayNameRows(values: readonly string[], rowCount: number): boolean {
  const isMostly = (pattern: RegExp) => values.filter((value) => pattern.test(value)).length > 0.4 * values.length
  return values.length > 0 && 2 * values.length >= rowCount && !isMostly(NUMBER) && !isMostly(DATE) && !isNoName(values)
}

export interface Names {
  /** The name of the field that names a row. */
  readonly title: string
  readonly table: string
  readonly row: string
}

/** The column that says what each row is called. */
export function chooseTitleColumn(
  columns: readonly PlanColumn[],
  rows: readonly ImportRow[],
  names: Names,
): PlanColumn | undefined {
  // An empty result skips the exact match; otherwise a header made only of signs, which also
  // becomes empty, would win.
  const wanted = plainWords(names.title)
  const exact = wanted && columns.find(({ header }) => plainWords(header) === wanted)
  if (exact) return exact

  const facts = columns
    .filter(({ type }) => NAMING_TYPES.includes(type))
    .map((column) => ({ column, values: valuesIn(rows, column.header) }))
    .filter(({ values }) => mayNameRows(values, rows.length))
    .map(({ column, values }) => ({
      column,
      count: values.length,
      distinct: new Set(values.map((value) => value.toLowerCase())).size,
      isText: TEXTS.includes(column.type),
    }))
  // The sort is stable, so the earlier column wins a tie. An empty list gives undefined, which
  // lets the next choice have its turn.
  const most = (some: typeof facts, score: (one: (typeof facts)[number]) => number) =>
    some.toSorted((one, other) => score(other) - score(one))[0]?.column

  const words = new Set([names.title, names.table, names.row].flatMap(nameWords))
  const shared = ({ column }: (typeof facts)[number]) =>
    new Set(nameWords(column.header).filter((word) => words.has(word))).size
  const texts = facts.filter(({ isText }) => isText)
  // Shared header words count first, and one more of them outweighs the distinct values: two words
  // with 3 values score 200,003, one word with 5,000 scores 105,000. Next come a text column
  // without repeats, a usual header, the text column with the most distinct values, and the first
  // candidate.
  return (
    most(
      facts.filter((one) => shared(one) > 0),
      (one) => 100_000 * shared(one) + one.distinct,
    ) ??
    texts.find(({ count, distinct }) => count === distinct)?.column ??
    facts.find(({ column }) => USUAL_NAME.test(column.header.trim()))?.column ??
    most(texts, ({ distinct }) => distinct) ??
    facts[0]?.column
  )
}

interface StartingMapping {
  readonly mapping: Mapping
  /** The linked column whose names fill the field that names a row. */
  readonly titleFromLink?: string
}

/** Where the columns went when an import began that now goes on; a half of its rows must not go elsewhere. */
export function begunMapping({ columns, fields }: Plan, { mapping, arrangement }: KeptImport) {
  if (!mapping) return undefined
  // A field that the plan no longer has loses its entry, and its column then counts as left out
  // below.
  const kept = Object.fromEntries(
    Object.entries(mapping).filter(([, key]) => fields.some((field) => field.key === key)),
  )
  return {
    mapping: kept,
    leftOut: new Set(columns.flatMap(({ header }) => (Object.hasOwn(kept, header) ? [] : [header]))),
    titleFromLink: arrangement.titleFromLink,
  }
}

/** Where the columns go at first: as the store matched them, and one of the others into the field that names a row. */
export function startingMapping(
  plan: Plan,
  table: RecordTable | null | undefined,
  fields: readonly TableField[],
  rows: readonly ImportRow[],
): StartingMapping {
  const mapping = matchedMapping(plan)
  const titleKey = titleKeyOf(plan, table)
  if (!titleKey || Object.values(mapping).includes(titleKey)) return { mapping }
  const field = fields.find(({ key }) => key === titleKey)
  // Only columns without a match are offered, so a guess cannot displace what the store matched.
  const column = chooseTitleColumn(
    plan.columns.filter(({ matched }) => !matched),
    rows,
    { title: field ? fieldLabel(field) : titleKey, table: table?.name ?? '', row: textOr(table?.label_singular, '') },
  )
  if (!column) return { mapping }
  // Linked names go in under `NAME_HEADER`, which leaves the column's own header free to be mapped
  // to a relation field.
  return column.type === 'relation' && column.relationTarget
    ? { mapping: { ...mapping, [NAME_HEADER]: titleKey }, titleFromLink: column.header }
    : { mapping: { ...mapping, [column.header]: titleKey } }
}
