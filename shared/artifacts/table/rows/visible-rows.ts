import { withDecimalPoints } from '@quendal/kit/decimal-sign'
import { foldAccents } from '@quendal/kit/fold-accents'
import { caselessNumericCollator } from '@quendal/kit/format/collators'
import { parseCellNumber } from '@quendal/rich-content/figures/table-chart'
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

const EMPTY: PlainCell = { text: '', searched: '', number: null }

const cellAt = (row: readonly string[] | undefined, column: number): PlainCell =>
  (row && plainCellsOf(row)[column]) ?? EMPTY

/** The cells of a column, which together decide which sign is the decimal one. */
function cellsIn(rows: Rows, column: number): readonly PlainCell[] {
  const cells = rows.map((row) => cellAt(row, column))
  const texts = cells.map(({ text }) => text)
  const read = withDecimalPoints(texts)
  return read === texts ? cells : cells.map((cell, row) => ({ ...cell, number: parseCellNumber(read[row]) }))
}

export const isFilterActive = (filter: ColumnFilter | undefined): boolean =>
  filter?.values !== undefined || (filter?.text ?? '').trim() !== ''

/** Numbers come first, then texts as the language sorts them. */
function compareCells(one: PlainCell, other: PlainCell): number {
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
  const cells = cellsIn(rows, sort.column)
  const keyed = shown.map((index) => ({ index, cell: cells[index] ?? EMPTY }))
  keyed.sort(({ cell: one }, { cell: other }) => {
    if (one.text === '' || other.text === '') return Number(one.text === '') - Number(other.text === '')
    return sign * compareCells(one, other)
  })
  return keyed.map(({ index }) => index)
}

/** The different plain texts of a column, in the order of a sort. */
export function columnValues(rows: Rows, column: number): string[] {
  const cells = new Map(cellsIn(rows, column).map((cell) => [cell.text, cell]))
  return [...cells.values()].sort(compareCells).map(({ text }) => text)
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
