import { displayLocale, formatNumber } from '@quendal/kit/format-time'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { type AxisBound, type ChartSpec, readNumber } from './chart-spec'

const CHAR_WIDTH_PX = 7.4
const LABEL_EXTRA_PX = 12
const AXIS_WIDTH_PX = { min: 44, max: 120 }

const LEAST_GROUPED = 1000
const MOST_GROUPED = 1e15

/** A number as an axis shows it. */
export const groupedNumber = (value: number): string =>
  Math.abs(value) >= LEAST_GROUPED && Math.abs(value) < MOST_GROUPED
    ? formatNumber(value, displayLocale(), { maximumFractionDigits: 3 })
    : String(value)

const roundedText = (value: number): string => {
  const rounded = Math.round(value * 1000) / 1000
  return groupedNumber(Number.isFinite(rounded) ? rounded : value)
}

/** From where on the axis would begin at zero anyway, as a share of what the values span. */
const NEAR_ZERO = 0.3

/** Where an axis of points begins. The chart library may begin below zero, though no value does. */
export function lowerEnd(values: readonly number[]): AxisBound {
  const [least, most] = values.reduce(([low, high], value) => [Math.min(low, value), Math.max(high, value)], [
    Number.POSITIVE_INFINITY,
    Number.NEGATIVE_INFINITY,
  ] as readonly [number, number])
  return least >= 0 && least < (most - least) * NEAR_ZERO ? 0 : 'auto'
}

/** Both ends of the value axis. Bars and areas stand on zero, or on their least value when that is below it. */
export function chartYDomain({ type, series, data, yMin, yMax }: ChartSpec): [AxisBound, AxisBound] {
  const upper = yMax ?? 'auto'
  if (yMin != null) return [yMin, upper]
  const values = data.flatMap((row) => series.map(({ key }) => row[key])).filter(isFiniteNumber)
  if (type !== 'bar' && type !== 'area') return [lowerEnd(values), upper]
  return [values.reduce((least, value) => Math.min(least, value), 0), upper]
}

export function labelColumnWidth(labels: Iterable<unknown>, min: number, max: number): number {
  let longest = 0
  for (const label of labels) longest = Math.max(longest, String(label ?? '').length)
  return Math.min(max, Math.max(min, Math.ceil(longest * CHAR_WIDTH_PX + LABEL_EXTRA_PX)))
}

function* tickTexts(spec: ChartSpec, right: boolean): Generator<string> {
  for (const end of chartYDomain(spec)) if (typeof end === 'number') yield String(end)
  const series = spec.series.filter(({ rightAxis = false }) => rightAxis === right)
  for (const row of spec.data) {
    let sum = 0
    for (const { key } of series) {
      const value = readNumber(row[key])
      if (Number.isFinite(value)) yield roundedText(value)
      sum += value || 0
    }
    if (spec.stacked) yield roundedText(sum)
  }
}

/** The width of the value axis on the left, or of the one on the right. */
export const chartAxisWidth = (spec: ChartSpec, right = false): number =>
  labelColumnWidth(tickTexts(spec, right), AXIS_WIDTH_PX.min, AXIS_WIDTH_PX.max)
