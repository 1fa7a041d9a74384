import { textOf } from '@quendal/kit/unknown-value'

export type ChartType = 'bar' | 'line' | 'area' | 'pie' | 'scatter' | 'combo'

export type ChartRow = Readonly<Record<string, unknown>>

/** An end of the value axis: a number, or the one that the chart library works out. */
export type AxisBound = number | 'auto'

export interface ChartSeries {
  /** The key of its values in each row. */
  readonly key: string
  readonly label: string
  readonly color: string
  /** Measured against a second value axis on the right. */
  readonly rightAxis?: boolean
  readonly kind?: 'bar' | 'line' | 'area'
}

interface PieKeys {
  readonly labelKey: string
  readonly valueKey: string
  /** The values are percents of a whole, of which the pie may lack a part. */
  readonly isPercent?: boolean
}

/** A chart as all drawings take it, whatever its source looked like. */
export interface ChartSpec {
  readonly type: ChartType
  readonly title?: string
  /** What else is said of it. */
  readonly caption?: string
  /** The key of the category in each row. */
  readonly xKey: string
  /** The key of what each dot is called, where the dots have names. */
  readonly dotKey?: string
  /** Empty for a pie. */
  readonly series: readonly ChartSeries[]
  readonly data: readonly ChartRow[]
  readonly stacked: boolean
  readonly pie?: PieKeys
  readonly donut?: boolean
  readonly yMin?: AxisBound | null
  readonly yMax?: AxisBound | null
  readonly compact?: boolean
  readonly xTitle?: string
  readonly yTitle?: string
  readonly horizontal?: boolean
}

/** The series' colours in their order; after the last comes the first again. */
export const CHART_COLORS = [
  '#6366F1',
  '#059669',
  '#D97706',
  '#E11D48',
  '#0EA5E9',
  '#7C3AED',
  '#0D9488',
  '#DB2777',
  '#65A30D',
  '#F59E0B',
] as const

export const chartColor = (position: number): string => CHART_COLORS[position % CHART_COLORS.length] ?? CHART_COLORS[0]

/** The value as a number, as JavaScript reads it, but without ever throwing. */
export const readNumber = (value: unknown): number =>
  Number(typeof value === 'object' && value !== null ? textOf(value) : value)

export const isNumeric = (value: unknown): boolean =>
  typeof value === 'number' || (typeof value === 'string' && value.trim() !== '' && !Number.isNaN(Number(value)))
