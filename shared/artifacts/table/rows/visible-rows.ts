import { getOrMake } from '@quendal/data/remember'
import { foldAccents } from '@quendal/kit/fold-accents'
import { caselessNumericCollator } from '@quendal/kit/format/collators'
import type { TableCells } from '@quendal/rich-content/artifacts/editors'
import { sortNumbers } from '../../sort-numbers'
import { type PlainCell, plainCellsOf } from './plain-cells'

type Rows = readonly (readonly string[])[]

export interface TableSort {
  readonly column: number
  readonly direction: 'asc' | 'desc'
}

/** A cell has to pass both. */
export interface ColumnFilter {
  /** The plain texts that pass. */
  readonly values?: readonly string[]
  /** What the plain text has to contain, in whatever case. */
  readonly text?: string
}

export type ColumnFilters = ReadonlyMap<number, ColumnFilter>

const EMPTY: PlainCell = { text: '', searched: '' }

/** What a cell is sorted by. */
interface SortKey {
  readonly text: string
  readonly number: number | null
}

const cellAt = (row: readonly string[] | undefined, column: number): PlainCell =>
  (row && plainCellsOf(row)[column]) ?? EMPTY

const knownKeys = new WeakMap<Rows, Map<number, readonly SortKey[]>>()

/** Kept with the rows, since it is asked for again at every letter of a search, and dates take long to read. */
function sortKeysOf(rows: Rows, column: number): readonly SortKey[] {
  const ofRows = knownKeys.get(rows) ?? new Map<number, readonly SortKey[]>()
  knownKeys.set(rows, ofRows)
  return getOrMake(ofRows, column, () => {
    const texts = rows.map((row) => cellAt(row, column).text)
    const numbers = sortNumbers(texts)
    return texts.map((text, row) => ({ text, number: numbers[row] ?? null }))
  })
}

export const isFilterActive = (filter: ColumnFilter | undefined): boolean =>
  filter?.values !== undefined || (filter?.text ?? '').trim() !== ''

/** Numbers come first, then texts as the language sorts them. */
function compareCells(one: SortKey, other: SortKey): number {
  if (one.number !== null && other.number !== null) {
    return Number(one.number > other.number) - Number(one.number < other.number)
  }
  if (one.number !== null || other.number !== null) return one.number !== null ? -1 : 1
  return caselessNumericCollator.compare(one.text, other.text)
}

/** The places of the rows that are shown, in their order. Empty cells come last in both directions. */
export function visibleRowIndexes(
  rows: Rows,
  sort: TableSort | undefined,
  query: string,
  filters: ColumnFilters,
): readonly number[] {
  const tests = [...filters]
    .filter(([, filter]) => isFilterActive(filter))
    .map(([column, { values, text = '' }]) => {
      const allowed = values && new Set(values)
      const wanted = foldAccents(text).trim()
      return (row: readonly string[]) => {
        const cell = cellAt(row, column)
        return (!allowed || allowed.has(cell.text)) && cell.searched.includes(wanted)
      }
    })
  const wanted = foldAccents(query).trim()
  if (wanted) tests.push((row) => plainCellsOf(row).some(({ searched }) => searched.includes(wanted)))
  const shown = rows.flatMap((row, index) => (tests.every((passes) => passes(row)) ? [index] : []))
  if (!sort) return shown
  const sign = sort.direction === 'desc' ? -1 : 1
  const keys = sortKeysOf(rows, sort.column)
  const keyed = shown.flatMap((index) => (keys[index] ? [{ index, key: keys[index] }] : []))
  keyed.sort(({ key: one }, { key: other }) => {
    if (one.text === '' || other.text === '') return Number(one.text === '') - Number(other.text === '')
    return sign * compareCells(one, other)
  })
  return keyed.map(({ index }) => index)
}

/** The table as it is sorted, also with the rows that a search or a filter hides. */
export function sortedTable(table: TableCells, sort: TableSort | undefined): TableCells {
  if (!sort) return table
  const { headers, rows } = table
  return { headers, rows: visibleRowIndexes(rows, sort, '', new Map()).map((index) => rows[index] ?? []) }
}

export function withoutColumns({ headers, rows }: TableCells, left: ReadonlySet<number>): TableCells {
  const kept = (cells: readonly string[]) => cells.filter((_, column) => !left.has(column))
  return { headers: kept(headers), rows: rows.map(kept) }
}

/** The different plain texts of a column, in the order of a sort. */
export function columnValues(rows: Rows, column: number): string[] {
  const keys = new Map(sortKeysOf(rows, column).map((key) => [key.text, key]))
  return [...keys.values()].sort(compareCells).map(({ text }) => text)
}

/** The filter once a value is checked or unchecked; nothing when it lets everything pass. */
export function toggledFilter(
  filter: ColumnFilter | undefined,
  values: readonly string[],
  value: string,
): ColumnFilter | undefined {
  const checked = new Set(filter?.values ?? values)
  if (!checked.delete(value)) checked.add(value)
  const isAll = values.every((one) => checked.has(one))
  const text = filter?.text
  if (isAll) return text ? { text } : undefined
  return { ...(text && { text }), values: values.filter((one) => checked.has(one)) }
}

export function filterWithText(filter: ColumnFilter | undefined, text: string): ColumnFilter | undefined {
  const values = filter?.values
  if (text === '') return values && { values }
  return { ...(values && { values }), text }
}
