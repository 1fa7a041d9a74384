import type { DataAttributes } from '@quendal/design-system/attributes'
import type { ReactNode } from 'react'
import type { DimensionRef, DrillDimension, DrillMeasure, DrillQuestion, GroupValues } from './question'

export interface DrillAnswerRow {
  /** "other" adds the groups past the limit together. */
  readonly kind: 'group' | 'other' | 'total'
  readonly groups: GroupValues
  readonly measures: Readonly<Record<string, number | null>>
  readonly row_count: number
  /** Before the limit. */
  readonly distinct_groups: number
  readonly prior_measures?: Readonly<Record<string, number | null>>
  /** How many rows of the group have no value for the measure. */
  readonly unknown?: Readonly<Record<string, number>>
}

/** By the key of a grouping set. */
export type DrillAnswers = Readonly<Record<string, readonly DrillAnswerRow[]>>

/** Shown beside the outermost groups. */
export interface DrillAttribute {
  readonly key: string
  readonly label: string
  read(groups: GroupValues): string | null | undefined
  readonly error?: unknown
  readonly description?: string
}

/** Shown in the trail, for the group that the last filter names. */
export interface FocusAttribute {
  readonly key: string
  readonly label: string
  readonly value?: string | null
  readonly error?: unknown
}

export interface DrillHeadlineFact {
  readonly key: string
  readonly title?: string
  readonly attrs?: DataAttributes
  readonly content: ReactNode
}

export interface DrillHeadlineSpec {
  readonly title: string
  /** The first shown measure when absent. */
  readonly measure?: string
  readonly windowTitle?: string
  readonly windowAttrs?: DataAttributes
  readonly facts?: readonly DrillHeadlineFact[]
  /** Keys of further measures whose totals are told. */
  readonly also?: readonly string[]
  readonly actions?: ReactNode
}

/** Breakouts into another source. */
export interface DrillCross {
  label(source: string, ref: DimensionRef): string | null | undefined
  open(source: string, ref: DimensionRef, question: DrillQuestion): unknown
}

export interface DrillChartOptions {
  readonly seriesLimit?: number
  readonly measure?: string
  readonly stack?: readonly string[]
  readonly time?: DimensionRef
  readonly height?: number
}

/** A drill as the table and its pieces receive it. A host may make one itself, with answers of its server. */
export interface DrillState<Row = unknown> {
  readonly dimensions: readonly DrillDimension[]
  readonly measures: readonly DrillMeasure[]
  readonly windowDimension?: string
  readonly question: DrillQuestion
  onQuestionChange(question: DrillQuestion, change?: { readonly view?: boolean }): void
  readonly answers: DrillAnswers
  /** All that are counted, where the question also counts some that the table doesn't show. */
  readonly rows?: readonly Row[]
  /** Answers the same question for other rows. */
  answerRows?(rows: readonly Row[]): DrillAnswers
  /** Why there are no answers. */
  readonly error?: string | null
  readonly chart?: DrillChartOptions
  readonly chartError?: string | null
  chartAnswerRows?(rows: readonly Row[]): DrillAnswers
  readonly headline?: DrillHeadlineSpec
  readonly attributes?: readonly DrillAttribute[]
  readonly focusAttributes?: readonly FocusAttribute[]
  readonly rootLabel?: string
  readonly rowNoun?: string
  readonly emptyLabel?: string
  readonly cross?: DrillCross
  readonly controls?: boolean
  /** Facts before the trail, which no one can take away. */
  readonly base?: readonly { readonly label: string; readonly value: string }[]
  readonly windowLabel?: string
  /** The records of a group can be shown. */
  readonly records?: boolean
  readonly recordsNoun?: string
  readonly paths?: readonly (readonly DimensionRef[])[]
  /** Further options of the answer table. */
  readonly answer?: Readonly<Record<string, unknown>>
}
