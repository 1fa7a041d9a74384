/** A number to work out over records. `count` needs no field; the other plain ops name theirs in `key`. */
export interface Measure {
  readonly op: string
  readonly key?: string
  /** The name of the measure in the result. */
  readonly as?: string
  /** What a `ratio` or a `running_total` is made of. */
  readonly of?: Measure
  /** What a `ratio` divides by. */
  readonly per?: Measure
  /** For `active`: the field of the start date. */
  readonly start?: string
  /** What a `goal` compares with. */
  readonly target?: { readonly field?: string; readonly value?: number }
}

/** Groups records by the period in which a date field falls. */
export interface TimeBucket {
  readonly key: string
  readonly by: 'day' | 'week' | 'month' | 'quarter' | 'year'
}

/** Why the person is not told a measure, and what would let them see it. */
export interface WithheldMeasure {
  readonly reason: unknown
  readonly needs: unknown
  readonly or: unknown
  readonly says?: unknown
  readonly label?: unknown
  readonly field_key?: unknown
}

export interface AggregateRow {
  readonly groups: Readonly<Record<string, unknown>>
  /** By measure name. */
  readonly measures: Readonly<Record<string, unknown>>
  readonly row_count: number
  readonly withheld?: Readonly<Record<string, WithheldMeasure>>
  /** The three `prior_…` members and `delta` come with a comparison. */
  readonly prior_groups?: Readonly<Record<string, unknown>>
  readonly prior_measures?: Readonly<Record<string, unknown>>
  readonly prior_row_count?: unknown
  /** By measure name, each with its `change_pct`. */
  readonly delta?: unknown
}
