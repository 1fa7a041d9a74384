import { formatCount } from '@quendal/kit/format'

export const PAGE_SIZES: readonly number[] = [10, 25, 50, 100]

/** Beyond so many, the page itself would become too long to be drawn. */
const MOST_ON_ONE_PAGE = 500_000

interface PageSizeChoice {
  readonly size: number
  readonly label: string
}

export interface PageSizeQuestion {
  readonly sizes?: readonly number[]
  /** The one that holds now; 0 shows all rows. */
  readonly pageSize: number
  /** Absent while nobody knows. */
  readonly total: number | undefined
  readonly offersAll?: boolean
  /** The size that stands for all rows. */
  readonly allValue?: number
  readonly allLabel?: string
}

/** How many rows a page may hold. */
export function pageSizeChoices(question: PageSizeQuestion): readonly PageSizeChoice[] {
  const { sizes = PAGE_SIZES, pageSize, total, offersAll = true, allValue = total, allLabel = 'All' } = question
  const given = new Set(sizes.filter((size) => size > 0))
  const isOwn = pageSize > 0 && !given.has(pageSize)
  const offered = isOwn ? [...given, pageSize].sort((one, other) => one - other) : [...given]
  const isAll = isOwn && total !== undefined && total > 0 && pageSize >= total
  const choices = offered.map((size) => ({ size, label: isAll && size === pageSize ? 'All' : formatCount(size) }))
  const mayAddAll = offersAll && !isAll && total !== undefined && total <= MOST_ON_ONE_PAGE
  return mayAddAll && allValue !== undefined && !offered.includes(allValue)
    ? [...choices, { size: allValue, label: allLabel }]
    : choices
}
