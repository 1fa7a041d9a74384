import { ownValue } from '@quendal/kit/own-value'
import { isFiniteNumber, textOf } from '@quendal/kit/unknown-value'

type Row = Readonly<Record<string, unknown>>

/** One category of a chart, with the value of each series there. */
export interface ChartPoint {
  readonly label: string
  readonly groups: Readonly<Record<string, unknown>>
  readonly values: Readonly<Record<string, number>>
  /** How many rows of the source it stands for. */
  readonly n: number
}

/** The series' value there; nothing where it has none, or none that can be drawn. */
export function valueAt(point: ChartPoint | undefined, key: string | undefined): number | undefined {
  const value = point && ownValue(point.values, key)
  return isFiniteNumber(value) ? value : undefined
}

/** The words and the colour of each series. Slices and single bars look theirs up by their point's label. */
export type SeriesConfig = Readonly<Record<string, { readonly label?: string; readonly color?: string }>>

export const labelIn = (config: SeriesConfig, key: string): string => ownValue(config, key)?.label ?? key

/** Before each series' key in the chart library's rows, so that a series can be called "label". */
export const SERIES_KEY_PREFIX = 'k_'

const numberOf = (value: unknown): number | undefined => {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value
  return isFiniteNumber(number) ? number : undefined
}

/** Plain rows as points. Values that are no numbers are left out. */
export function pointsFromRows(rows: readonly Row[], labelKey: string, valueKeys: readonly string[]): ChartPoint[] {
  return rows.map((row) => {
    const label = ownValue(row, labelKey)
    const isPlain = ['string', 'number', 'boolean'].includes(typeof label)
    const values = [...valueKeys, labelKey].flatMap((key) => {
      const value = numberOf(ownValue(row, key))
      return value === undefined ? [] : [[key, value] as const]
    })
    return {
      label: label == null ? '' : textOf(label),
      groups: Object.fromEntries([[labelKey, isPlain ? label : null]]),
      values: Object.fromEntries(values),
      n: 1,
    }
  })
}

/** What the chart library gets. A value that isn't finite leaves a gap. */
export function chartRowsOf(points: readonly ChartPoint[], series: readonly string[]): Row[] {
  return points.map((point) => ({
    label: point.label,
    ...Object.fromEntries(
      series.flatMap((key) => {
        const value = valueAt(point, key)
        return value === undefined ? [] : [[SERIES_KEY_PREFIX + key, value]]
      }),
    ),
  }))
}

interface SeriesRows {
  readonly series: readonly { readonly key: string }[]
  readonly data: readonly Row[]
}

/** The sum of each series' numbers. */
export function seriesTotals({ series, data }: SeriesRows): Record<string, number> {
  const amountIn = (row: Row, key: string) => {
    const value = ownValue(row, key)
    return isFiniteNumber(value) ? value : 0
  }
  return Object.fromEntries(series.map(({ key }) => [key, data.reduce((sum, row) => sum + amountIn(row, key), 0)]))
}

/** Whether the axis needs no fractions. */
export const allValuesWhole = (rows: readonly Row[]): boolean =>
  rows.every((row) =>
    Object.entries(row).every(
      ([key, value]) => key === 'label' || typeof value !== 'number' || Number.isInteger(value),
    ),
  )

type Bound = number | 'auto'

/** The ends of the value axis that a spec fixes; nothing when it fixes none. */
export function chartBoundsDomain(
  spec?: { readonly yMin?: Bound | null; readonly yMax?: Bound | null } | null,
): [Bound, Bound] | undefined {
  if (spec?.yMin == null && spec?.yMax == null) return undefined
  return [spec.yMin ?? 'auto', spec.yMax ?? 'auto']
}
