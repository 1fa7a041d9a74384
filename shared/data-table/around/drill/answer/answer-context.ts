/*
 * Holds what the parts of one rendered answer share: the caller's props, the view worked out from
 * them, and the collapsed and ticked keys with the functions that change them.
 */
import type { DrillNode } from '@quendal/data-table/rules/drill/answer-tree'
import type { AnswerView } from '@quendal/data-table/rules/drill/answer-view'
import type { CopiedAnswer } from '@quendal/data-table/rules/drill/group-copies'
import type { DrillDoors } from '../menus/use-drill-doors'
import type { DrillAnswerTableProps } from './answer-props'

export interface AnswerContext {
  readonly props: DrillAnswerTableProps
  readonly view: AnswerView
  readonly rowNoun: string
  readonly isPivoting: boolean
  /**
   * Keys of closed groups; a key that is absent means open.
   */
  readonly collapsed: ReadonlySet<string>
  toggle(key: string): void
  readonly selected: ReadonlySet<string>
  select(node: DrillNode, isSelected: boolean): void
  readonly doors: DrillDoors
  readonly copied: CopiedAnswer
}
