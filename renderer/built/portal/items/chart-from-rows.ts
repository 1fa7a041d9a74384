/*
 * Works out a chart's groups and numbers from rows already in memory. `chartFromRows` filters the
 * rows first, then groups them by the words shown for the grouping field, and measures each group.
 * Two stored values with the same words therefore fall into one group.
 */
import type { AggregateRow, Measure } from '@quendal/data/types'
import { readNumber } from '@quendal/design-system/value-formats'
import { ownValue } from '@quendal/kit/own-value'
import { measureName } from '@quendal/records/aggregates'
import { stageLabel } from '../record-words/record-line'
import { valueText } from '../record-words/value-text'
import type { ItemContext } from './item-context'
import { measureValue } from './measure-value'
import type { PortalItem } from './portal-item'
import { passesFilter } from './row-filter'

/** What a number or a chart is drawn from. */
export interface PortalChart {
  readonly title: string
  readonly kind: string
  readonly table_id: string | null
  /** One field key at most. */
  readonly group_by: readonly string[]
  readonly measures: readonly [Measure]
  readonly rows: readonly AggregateRow[]
}

const MOST_GROUPS = 200

/**
 * Null is the group of rows without words: an empty text, or a key that is neither the stage nor a
 * shown field.
 */
function groupLabel(value: unknown, key: string, { shown, stage }: ItemContext): string | null {
  const field = shown.find((one) => one.key === key)
  const text = stage?.field === key ? stageLabel(value, stage.stages) : field ? valueText(value, field) : ''
  return text || null
}

/** The chart over the rows that the page has. */
export function chartFromRows(item: PortalItem, context: ItemContext): PortalChart {
  const { title, kind, table_id, measure_op: op, measure_key, group_by, filter } = item
  const measure: Measure = op === 'count' ? { op } : { op, key: measure_key ?? '' }
  const rows = context.rows.filter((row) => passesFilter(row, filter, context.shown))
  // Without `group_by` the rows share the key null and form one group. When no row passes the
  // filter there is no group, so the chart has no rows at all and not one row with zero. A `Map`
  // keeps the order of insertion, so the cut below keeps the groups met first.
  const groups = Map.groupBy(rows, ({ document }) =>
    group_by === null ? null : groupLabel(ownValue(document, group_by), group_by, context),
  )
  return {
    title,
    kind,
    table_id,
    group_by: group_by === null ? [] : [group_by],
    measures: [measure],
    rows: [...groups].slice(0, MOST_GROUPS).map(([group, members]) => {
      // A value that is no number is left out of `numbers`, but its row still counts: hours of 2
      // and 'many' sum to 2 with a `row_count` of 2.
      const numbers = members.flatMap(({ document }) => readNumber(ownValue(document, measure_key)) ?? [])
      return {
        groups: group_by === null ? {} : { [group_by]: group },
        measures: { [measureName(measure)]: measureValue(op, numbers, members.length, members, measure_key) },
        row_count: members.length,
      }
    }),
  }
}
