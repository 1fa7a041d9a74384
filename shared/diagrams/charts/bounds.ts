// How much of its data a chart draws. The chart library takes minutes for what no screen has room for, and the whole page
// stands still meanwhile.
import { formatCount } from '@quendal/kit/format'

const MOST_SLICES = 40
export const MOST_SERIES = 40
/** All values of all series. */
const MOST_VALUES = 1000

/** The places of the slices that are drawn, in their order. The smallest of too many are one slice at the end. */
export function drawnSlices(values: readonly number[]): { readonly own: readonly number[]; readonly rest: number } {
  const places = values.map((_, place) => place)
  if (places.length <= MOST_SLICES) return { own: places, rest: 0 }
  const bySize = places.toSorted((one, other) => (values[other] ?? 0) - (values[one] ?? 0))
  const own = bySize.slice(0, MOST_SLICES - 1).toSorted((one, other) => one - other)
  return { own, rest: bySize.slice(MOST_SLICES - 1).reduce((sum, place) => sum + Math.max(0, values[place] ?? 0), 0) }
}

export const restLabel = (all: number): string => `${formatCount(all - MOST_SLICES + 1)} more`

/** Some of too many categories, at equal distances, from the first to the last. */
export function drawnCategories<Category>(all: readonly Category[], series: number): readonly Category[] {
  const most = Math.floor(MOST_VALUES / Math.max(1, Math.min(series, MOST_SERIES)))
  if (all.length <= most) return all
  const step = (all.length - 1) / (most - 1)
  return Array.from({ length: most }, (_, index) => all[Math.round(index * step)] as Category)
}
