import { formatCount } from '@quendal/kit/format'
import { withoutUnseenText } from '@quendal/kit/unseen-text'
import { plainCellText } from './plain-cell-text'

/** A row's texts by the names of its columns. */
export type CandidateRow = Readonly<Record<string, string>>

interface Rows {
  /** No two are the same. */
  readonly headers: readonly string[]
  readonly rows: readonly CandidateRow[]
}

/** Another way to read a list: each of its items is cut at the delimiter. */
export interface ListSplit extends Rows {
  readonly delimiter: string
  readonly label: string
}

/** A stretch of content that reads as rows. */
export interface TableCandidate extends Rows {
  readonly kind: 'table' | 'list' | 'key_value' | 'csv' | 'tsv' | 'rows' | 'kind'
  /** Empty when the content names it nowhere. */
  readonly name: string
  /** Where it lies in the text. */
  readonly at?: { readonly start: number; readonly end: number }
  readonly splits: readonly ListSplit[]
  /** What it is, for people. */
  readonly said: string
}

export type Place = Pick<TableCandidate, 'name' | 'at'>

export const counted = (count: number, noun: string): string => `${formatCount(count)} ${noun}${count === 1 ? '' : 's'}`

export const rowsAndColumns = ({ headers, rows }: Rows): string =>
  `${counted(rows.length, 'row')} and ${counted(headers.length, 'column')}`

/** Repeated names get a number, and blank ones are named by their place. */
export function uniqueHeaders(names: readonly string[]): string[] {
  const taken = new Set<string>()
  const next = new Map<string, number>()
  return names.map((name, index) => {
    const wanted = withoutUnseenText(name).trim() || `Column ${index + 1}`
    let unique = wanted
    for (let number = next.get(wanted) ?? 2; taken.has(unique); number++) {
      unique = `${wanted} ${number}`
      next.set(wanted, number + 1)
    }
    taken.add(unique)
    return unique
  })
}

/** No table that somebody wrote out has more. A hostile text could ask for a billion empty ones. */
const MOST_CELLS = 2_000_000

export const isNearlyAllGaps = (columns: number, rows: number): boolean => columns * rows > MOST_CELLS

/** The rows that hold something; nothing for a table that is nearly all gaps. */
export function rowsOf<Item>(
  headers: readonly string[],
  items: readonly Item[],
  cellsOf: (item: Item) => readonly string[],
): CandidateRow[] | undefined {
  if (isNearlyAllGaps(headers.length, items.length)) return undefined
  return (
    items
      .map(cellsOf)
      .filter((row) => row.some((cell) => cell.trim() !== ''))
      // A text that was cut may end in half an emoji.
      .map((row) =>
        Object.fromEntries(
          headers.map((header, index) => [header, withoutUnseenText(row[index] ?? '').toWellFormed()]),
        ),
      )
  )
}

/** Names and values in their order. No name comes twice. */
export type Pairs = readonly (readonly [name: string, value: string])[]

const sameName = (name: string) => name.trim().toLowerCase()

/** A record ends where a name comes again. */
export function recordsOfPairs(pairs: Pairs): Pairs[] {
  const records: (readonly [string, string])[][] = []
  let names = new Set<string>()
  for (const pair of pairs) {
    const name = sameName(pair[0])
    if (records.length === 0 || names.has(name)) {
      records.push([])
      names = new Set()
    }
    names.add(name)
    records.at(-1)?.push(pair)
  }
  return records
}

export const hasDistinctNames = (record: Pairs): boolean =>
  new Set(record.map(([name]) => sameName(name))).size === record.length

/** Whether the records are rows of one table, as far as their sizes tell. */
export function areAlike(records: readonly Pairs[]): boolean {
  const size = records[0]?.length ?? 0
  return records.length === 1 || (size >= 2 && records.every((record) => record.length === size))
}

export function candidateFromRecords(
  records: readonly Pairs[],
  place: Place,
  noun: string,
): TableCandidate | undefined {
  const columns = new Map<string, number>()
  const names: string[] = []
  for (const [name] of records.flat()) {
    if (columns.has(sameName(name))) continue
    columns.set(sameName(name), names.length)
    names.push(name)
  }
  const headers = uniqueHeaders(names)
  const rows = rowsOf(headers, records, (record) => {
    const cells: string[] = new Array(headers.length).fill('')
    for (const [name, value] of record) cells[columns.get(sameName(name)) ?? 0] = value
    return cells
  })
  if (!rows || rows.length === 0) return undefined
  const [only] = records
  const said =
    records.length === 1
      ? `One record with ${counted(only?.length ?? 0, 'value')} from ${noun}`
      : `${rowsAndColumns({ headers, rows })} from ${noun}`
  return { kind: 'key_value', headers, rows, splits: [], said, ...place }
}

const withArticle = (noun: string) => `${/^[aeiou]/i.test(noun) ? 'an' : 'a'} ${noun}`

/** From rows that are cut into cells already. */
export function candidateFromGrid(
  names: readonly (string | null | undefined)[],
  cells: readonly (readonly (string | null | undefined)[])[],
  { name = '', at }: Partial<Place> = {},
  noun = 'table',
): TableCandidate | undefined {
  const headers = uniqueHeaders(names.map((header) => plainCellText(header ?? '')))
  if (headers.length === 0) return undefined
  const rows = rowsOf(headers, cells, (row) => row.map((cell) => plainCellText(cell ?? '')))
  if (!rows) return undefined
  const said =
    rows.length === 0
      ? `${counted(headers.length, 'column')} and no rows yet`
      : `${rowsAndColumns({ headers, rows })} from ${withArticle(noun)}`
  return { kind: 'table', headers, rows, name, ...(at && { at }), splits: [], said }
}
