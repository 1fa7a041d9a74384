import type { TableStage } from '../reads/membership'
import type { PortalRow } from '../reads/portal-doors'
import type { ShownField } from '../record-words/shown-field'
import type { PortalItem } from './portal-item'

/** What an item is worked out from: one table as the portal shows it. */
export interface ItemContext {
  readonly shown: readonly ShownField[]
  readonly stage: TableStage | null
  readonly rows: readonly PortalRow[]
}

/** The charts that group rows by a field. */
export const CHART_KINDS: readonly string[] = ['bar', 'line', 'donut']

const NUMBER_KINDS: readonly string[] = ['kpi', ...CHART_KINDS]

export const isNumberItem = ({ kind }: PortalItem): boolean => NUMBER_KINDS.includes(kind)

/** Why the item cannot be worked out from what the portal shows; null when it can. */
export function chartItemRefusal(item: PortalItem, { shown }: Pick<ItemContext, 'shown'>): string | null {
  const { kind, group_by, measure_op, measure_key, filter } = item
  const isShown = (key: string) => shown.some((field) => field.key === key)
  if (CHART_KINDS.includes(kind) && group_by !== null && !isShown(group_by)) {
    return 'This chart groups by a field this portal does not show.'
  }
  if (measure_op !== 'count') {
    if (measure_key === null) return 'Pick the field to add up.'
    if (!isShown(measure_key)) return 'This item adds up a field this portal does not show.'
  }
  return Object.keys(filter).every(isShown) ? null : 'This item filters on a field this portal does not show.'
}
