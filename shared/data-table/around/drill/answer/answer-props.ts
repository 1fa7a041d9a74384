import type { DrillAttribute, DrillCross, DrillState } from '@quendal/data-table/rules/drill/drill-state'
import type { DimensionRef } from '@quendal/data-table/rules/drill/question'

export interface DrillAnswerTableProps
  extends Pick<DrillState, 'dimensions' | 'measures' | 'question' | 'onQuestionChange' | 'answers'> {
  paths?: readonly (readonly DimensionRef[])[]
  /** A sentence that stands in place of the groups. */
  error?: string | null
  /** What one row is; "record" when absent. */
  rowNoun?: string
  emptyLabel?: string
  /** Tells which share of a measure this slice holds. `whole` is that of the whole window. */
  coverage?: { readonly measure: string; readonly whole: number }
  /** Offers the answer as text and as a file of this name. */
  exportTitle?: string
  note?: string
  /** Marks the groups that make most of a measure. */
  pareto?: { readonly measure: string; readonly sharePct?: number }
  /** Offers each group to be copied. */
  rowActions?: {
    readonly selectable?: boolean
    /** What one group is, such as "client". */
    readonly label: string
    readonly kind?: string
    readonly location?: string
  }
  pivotColumnCap?: number
  search?: boolean | { readonly placeholder?: string }
  /** Keeps the search in the address. */
  urlStateId?: string
  attributes?: readonly DrillAttribute[]
  cross?: DrillCross
}
