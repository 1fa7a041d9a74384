// Changes to the pages of one list. Each function returns the very same list when it changes nothing.
import type { RowPage, RowPages } from './source'

export const rowsOf = <Row>(list: RowPages<Row> | undefined) => list?.pages.flatMap(({ rows }) => rows) ?? []

export const isComplete = <Row>(list: RowPages<Row> | undefined) => list !== undefined && !list.pages.at(-1)?.cursor

const counted = <Row>(page: RowPage<Row>, by: number): RowPage<Row> => ({
  ...page,
  total: page.total === null ? null : Math.max(0, page.total + by),
})

/** Replaces each row by what `change` returns. For null the row is taken out, but no total changes. */
export function mapRows<Row>(list: RowPages<Row>, change: (row: Row) => Row | null): RowPages<Row> {
  const pages = list.pages.map((page) => {
    const rows = page.rows.map(change)
    return rows.every((row, index) => row === page.rows[index])
      ? page
      : { ...page, rows: rows.filter((row) => row !== null) }
  })
  return pages.every((page, index) => page === list.pages[index]) ? list : { ...list, pages }
}

/** A page counts the rows that it lost. The first counts them all, since its total is the one that is shown. */
export function withoutRows<Row>(list: RowPages<Row>, leaves: (row: Row) => boolean): RowPages<Row> {
  const rest = mapRows(list, (row) => (leaves(row) ? null : row))
  if (rest === list) return list
  const lostBy = (index: number) =>
    index === 0
      ? rowsOf(list).length - rowsOf(rest).length
      : (list.pages[index]?.rows.length ?? 0) - (rest.pages[index]?.rows.length ?? 0)
  return { ...rest, pages: rest.pages.map((page, index) => counted(page, -lostBy(index))) }
}

/** The end of a list that has further pages is not in the cache, so nothing is put there. */
export function withRowsAt<Row>(list: RowPages<Row>, place: 'top' | 'end', added: readonly Row[]): RowPages<Row> {
  if (place === 'end' && !isComplete(list)) return list
  const target = place === 'top' ? 0 : list.pages.length - 1
  const pages = list.pages.map((page, index) => {
    const rows = place === 'top' ? [...added, ...page.rows] : [...page.rows, ...added]
    const grown = index === target ? { ...page, rows } : page
    return index === 0 || index === target ? counted(grown, added.length) : grown
  })
  return { ...list, pages }
}
