/*
 * Holds what the drawing of an item needs, and decides whether its number or chart can be shown.
 * contextOf reduces a table read to what the chart rules ask for, and problemOf gives the sentence
 * to show instead.
 */
import { chartItemRefusal, type ItemContext } from '../items/item-context'
import { type ChartAnswer, isChartRefusal } from '../items/portal-charts'
import type { PortalItem } from '../items/portal-item'
import type { KindRow } from '../items/rows-as-kinds'
import type { PortalTableRead } from '../reads/portal-table'
import { PART_FAILED_SENTENCE } from '../record-words/portal-heading'
import type { ItemParts } from './parts'

export const NOT_SHOWN = 'This item reads a table this portal does not show.'

/** An item with all that is known for it. */
export interface PlacedItem {
  readonly slug: string
  readonly parts: ItemParts
  readonly item: PortalItem
  readonly read: PortalTableRead | undefined
  readonly kindRows: readonly KindRow[] | undefined
  readonly answer: ChartAnswer | undefined
  readonly hasFailed: boolean
}

export const contextOf = ({ fields, table, records }: PortalTableRead): ItemContext => ({
  shown: fields,
  stage: table.stage,
  rows: records,
})

/** Why the item's number or chart cannot be shown; null when it can. */
export function problemOf({ item, read, answer, hasFailed }: PlacedItem): string | null {
  // A refusal in the answer comes first. Any other answer still needs the table's read: without
  // one the item has a problem, and hasFailed tells a failed read from a table that is not shown.
  if (answer && isChartRefusal(answer)) return answer.refused
  if (read) return chartItemRefusal(item, contextOf(read))
  return hasFailed ? PART_FAILED_SENTENCE : NOT_SHOWN
}
