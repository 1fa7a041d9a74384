/*
 * Filters table rows by a text, in slices so that a large table needn't block the page. The hook
 * passes a search to the slicing hook, and that search pauses between rows until it returns its
 * hits together with the rows it searched.
 */
import { foldAccents } from '@quendal/kit/fold-accents'
import { ownValue } from '@quendal/kit/own-value'
import { useCallback } from 'react'
import type { Slices } from '../../source/json-text/format'
import { cellText } from './cells'
import { useSliced } from './use-sliced'

type Row = Readonly<Record<string, unknown>>

const CELLS_READ_AT_ONCE = 10_000
const ROWS_OF_A_SLICE = 512

/** The rows that hold a text, in any letter case and spelling. While many are searched, those that were found last stand. */
export function useFoundRows(rows: readonly Row[], columns: readonly string[], filter: string): readonly Row[] {
  const sought = foldAccents(filter.trim())
  const search = useCallback(() => findRows(rows, columns, sought), [rows, columns, sought])
  const found = useSliced(sought ? search : undefined, rows.length * columns.length > CELLS_READ_AT_ONCE)
  // Hits from another rows array are dropped for the full list, since their rows may no longer be
  // in the table.
  return found?.searched === rows ? found.rows : rows
}

function* findRows(
  searched: readonly Row[],
  columns: readonly string[],
  sought: string,
): Slices<{ readonly searched: readonly Row[]; readonly rows: readonly Row[] }> {
  const rows: Row[] = []
  for (const [index, row] of searched.entries()) {
    // Pauses before the 512th row, the 1,024th and so on; a list of fewer than 512 rows never
    // pauses.
    if (index % ROWS_OF_A_SLICE === ROWS_OF_A_SLICE - 1) yield
    if (columns.some((column) => foldAccents(cellText(ownValue(row, column))).includes(sought))) rows.push(row)
  }
  return { searched, rows }
}
