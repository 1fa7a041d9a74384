import type { HeaderMenuItem } from '@quendal/data-table/rules/columns/column'

/** From the finest to the coarsest. */
export const TIME_GRAINS = ['hour', 'day', 'week', 'month', 'quarter', 'year'] as const
export type TimeGrain = (typeof TIME_GRAINS)[number]

/** `key`, `key:grain` or `source:ref`. */
export type DimensionRef = string

/** Null is the group without a value. */
export type GroupValue = string | null

export type GroupValues = Readonly<Record<DimensionRef, GroupValue>>

export interface DrillFilter {
  readonly dim: DimensionRef
  readonly value: GroupValue
}

export interface DrillSort {
  /** "label", a measure's key, `delta:<measure>` or `across:<measure>:<column value>`. */
  readonly key: string
  readonly direction: 'asc' | 'desc'
}

export type DrillComparison = 'previous_period' | 'same_period_last_year'

/** What a person asks of a table's groups. */
export interface DrillQuestion {
  /** The levels, the outermost first. At most three count. */
  readonly by: readonly DimensionRef[]
  /** The dimension whose values become columns. */
  readonly across?: DimensionRef | null
  /** Keys of measures. */
  readonly show: readonly string[]
  /** In the order in which they were added. */
  readonly where: readonly DrillFilter[]
  readonly window?: string | null
  readonly sort?: DrillSort | null
  readonly share?: boolean
  readonly compare?: DrillComparison | null
  readonly path?: readonly DimensionRef[]
  /** Groups of each level, before the rest is added together. */
  readonly limit?: number
}

/** What a dimension says of the level that it groups. */
export interface DrillLevel {
  readonly show?: readonly string[]
  readonly breakouts?: readonly DimensionRef[]
  readonly attributes?: readonly string[]
}

interface DrillDoor {
  readonly entity?: string
  readonly id?: string
  readonly href?: string
}

export interface DrillDimension {
  readonly key: string
  readonly label: string
  /** Any other kind is the same as "choice". */
  readonly kind: 'time' | 'boolean' | 'choice' | (string & {})
  readonly grains?: readonly TimeGrain[]
  readonly cardinality?: 'low' | 'medium' | 'high'
  readonly level?: DrillLevel
  /** The field whose text names each value. */
  readonly labelFrom?: string
  labelFor?(value: GroupValue): string
  readonly description?: string
  /** The name of a custom property that holds a chart's colour. */
  colorFor?(value: GroupValue): string | undefined
  doorFor?(value: GroupValue): DrillDoor | null | undefined
  readonly entity?: string
  groupActions?(groups: GroupValues): readonly HeaderMenuItem[]
}

export interface DrillMeasure {
  readonly key: string
  readonly label: string
  readonly description?: string
  /** When absent, "count" for the key "count", else "sum". */
  readonly op?: 'count' | 'count_distinct' | 'sum' | 'avg' | 'min' | 'max' | 'span'
  /** The field that is measured. The key when absent. */
  readonly of?: string
  /** The values of groups add up. */
  readonly additive?: boolean
  /** The value belongs to one point in time. */
  readonly moment?: boolean
  /** What rows without a value do to their group. */
  readonly nulls?: 'unknown' | 'count'
  readonly lowerIsBetter?: boolean
  format?(value: number | null): string
  /** For copies and titles. */
  formatFull?(value: number | null): string
  /** For an axis. */
  formatShort?(value: number): string
}
