/** The rows of one page; 0 stands for all of them. */
const rowsPerPage = (total: number, pageSize: number) => Math.max(1, pageSize === 0 ? total : pageSize)

export const pageCount = (total: number, pageSize: number): number =>
  Math.max(1, Math.ceil(total / rowsPerPage(total, pageSize)))

/** The pages that are offered by their numbers, with the current one in their middle where there is room. */
export function pageNumbers(current: number, count: number, most: number): readonly number[] {
  const last = Math.min(count, Math.max(1, current - Math.floor(most / 2)) + most - 1)
  const first = Math.max(1, last - most + 1)
  return Array.from({ length: last - first + 1 }, (_, place) => first + place)
}

/** Which rows a page shows, counted from 1. */
export interface ShownRange {
  readonly first: number
  readonly last: number
}

/** A page beyond the last one counts as the last. */
export function shownRange(total: number, pageSize: number, page: number): ShownRange {
  if (total === 0) return { first: 0, last: 0 }
  const perPage = rowsPerPage(total, pageSize)
  const shown = Math.min(page, pageCount(total, pageSize))
  return { first: (shown - 1) * perPage + 1, last: Math.min(total, shown * perPage) }
}
