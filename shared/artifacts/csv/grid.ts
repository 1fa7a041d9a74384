import { countedNoun } from '@quendal/kit/format'
import { numericCollator } from '@quendal/kit/format/collators'
import { parseDelimitedGrid } from '@quendal/rich-content/artifacts/editors'
import { sortNumbers } from '../sort-numbers'

export interface CsvGrid {
  readonly headers: readonly string[]
  readonly rows: readonly (readonly string[])[]
}

export interface CsvSort {
  readonly column: number
  readonly direction: 'asc' | 'desc'
}

export function readCsvGrid(content: string, delimiter: string): CsvGrid {
  const [headers = [], ...rows] = parseDelimitedGrid(content, delimiter)
  const width = rows.reduce((most, row) => Math.max(most, row.findLastIndex((cell) => cell !== '') + 1), 0)
  // Who copies the text and pastes it into a table has these cells there too.
  for (let column = headers.length + 1; column <= width; column++) headers.push(`Column ${column}`)
  return { headers, rows }
}

/** As in "3 rows × 2 columns". */
export const tableSize = (rows: number, columns: number): string =>
  `${countedNoun(rows, 'row')} × ${countedNoun(columns, 'column')}`

export const isNumericText = (text: string): boolean => text !== '' && !Number.isNaN(Number(text))

/** Down, up, then as it was. */
export function nextSort(sort: CsvSort | undefined, column: number): CsvSort | undefined {
  if (sort?.column !== column) return { column, direction: 'asc' }
  return sort.direction === 'asc' ? { column, direction: 'desc' } : undefined
}

/** The rows' places in the order of the sort. Numbers come before texts, and an empty cell counts as 0. */
export function sortedPlaces({ rows }: CsvGrid, sort: CsvSort | undefined): readonly number[] {
  const places = rows.map((_, place) => place)
  if (!sort) return places
  const texts = rows.map((row) => row[sort.column] ?? '')
  const numbers = sortNumbers(texts)
  const keys = texts.map((text, place) => ({
    text,
    // "1e3" is a number here too.
    number: numbers[place] ?? (text === '' || isNumericText(text) ? Number(text) : undefined),
  }))
  const compare = (first: number, second: number): number => {
    const [one, other] = [keys[first], keys[second]]
    if (!one || !other) return 0
    if (one.number !== undefined && other.number !== undefined) {
      return Number(one.number > other.number) - Number(one.number < other.number)
    }
    if (one.number !== undefined || other.number !== undefined) return one.number !== undefined ? -1 : 1
    return numericCollator.compare(one.text, other.text)
  }
  const sign = sort.direction === 'desc' ? -1 : 1
  return places.sort((first, second) => sign * compare(first, second))
}
