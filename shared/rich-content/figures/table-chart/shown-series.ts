import type { ChartSeries, ChartSpec } from '../chart-spec/chart-spec'
import { sumsUpOthers } from './totals'

/** Beside values that are larger by more than this, bars and lines lie flat on the axis. */
const MOST_TIMES_LARGER = 20

function sizeOf({ data }: ChartSpec, key: string): number {
  return data.reduce((largest, row) => {
    const value = row[key]
    return typeof value === 'number' ? Math.max(largest, Math.abs(value)) : largest
  }, 0)
}

function fitOneAxis(spec: ChartSpec, one: string, other: string): boolean {
  const [small = 0, large = 0] = [sizeOf(spec, one), sizeOf(spec, other)].toSorted((a, b) => a - b)
  return small === 0 || large <= small * MOST_TIMES_LARGER
}

/** Whether the column only numbers the rows, as ranks do. */
const countsRows = ({ data }: ChartSpec, { key }: ChartSeries): boolean =>
  data.length > 1 && data.every((row, index) => row[key] === index + 1)

/**
 * The keys of the series that are drawn: those that were chosen, else the first that says more than a rank or a sum of the
 * others, with all that can be read beside it.
 */
export function shownSeries(spec: ChartSpec, chosen: readonly string[] = []): readonly string[] {
  const known = spec.series.filter(({ key }) => chosen.includes(key))
  if (known.length > 0) return known.map(({ key }) => key)
  const measured = spec.series.filter((one) => !countsRows(spec, one) && !sumsUpOthers(spec, one))
  const drawn = measured.length > 0 ? measured : spec.series
  return drawn.map(({ key }) => key).filter((key) => fitOneAxis(spec, drawn[0]?.key ?? key, key))
}

/** Hides the series, unless it is the last one, or shows it in the place of those that can't be read beside it. */
export function withSeriesToggled(spec: ChartSpec, shown: readonly string[], key: string): readonly string[] {
  if (!shown.includes(key)) return [...shown.filter((other) => fitOneAxis(spec, key, other)), key]
  return shown.length > 1 ? shown.filter((other) => other !== key) : shown
}
