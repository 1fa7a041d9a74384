import type { ChartPoint, SeriesConfig } from './points'

export interface DrawnSeries {
  readonly key: string
  readonly label: string
  readonly color: string
  readonly form: 'column' | 'line' | 'area'
  /** Measured against an axis of its own on the right. */
  readonly right: boolean
  /** A target rather than something measured. */
  readonly dashed: boolean
}

export interface ChartGoal {
  readonly value: number
  readonly label?: string
}

export interface DrawnChart {
  readonly width: number
  readonly height: number
  /** For screen readers. */
  readonly name: string
  readonly points: readonly ChartPoint[]
  readonly series: readonly DrawnSeries[]
  readonly hidden: ReadonlySet<string>
  readonly config: SeriesConfig
  readonly dataLabels: string
  readonly compact: boolean
  readonly onDrill: ((point: ChartPoint, seriesKey?: string) => unknown) | null
}
