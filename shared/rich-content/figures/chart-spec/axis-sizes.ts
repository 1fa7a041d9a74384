import { type AxisBound, type ChartSpec, readNumber } from './chart-spec'

const CHAR_WIDTH_PX = 7.4
const LABEL_EXTRA_PX = 12
const AXIS_WIDTH_PX = { min: 44, max: 120 }

const roundedText = (value: number): string => {
  const rounded = Math.round(value * 1000) / 1000
  return String(Number.isFinite(rounded) ? rounded : value)
}

/** Both ends of the value axis. Bars and areas stand on zero, or on their least value when that is below it. */
export function chartYDomain({ type, series, data, yMin, yMax }: ChartSpec): [AxisBound, AxisBound] {
  const upper = yMax ?? 'auto'
  if (yMin != null) return [yMin, upper]
  if (type !== 'bar' && type !== 'area') return ['auto', upper]
  let least = 0
  for (const row of data) {
    for (const { key } of series) {
      const value = row[key]
      if (typeof value === 'number' && Number.isFinite(value)) least = Math.min(least, value)
    }
  }
  return [least, upper]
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
