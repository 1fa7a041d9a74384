import type {
  SummaryContext,
  SummaryMetric,
  SummarySettings,
  SummaryValue,
} from '@quendal/data-table/model/settings/summary-settings'
import { ownValue } from '@quendal/kit/own-value'

export type CardValue =
  | { readonly at: 'pending' }
  | { readonly at: 'known'; readonly value: SummaryValue }
  /** With `echoesRead`, the rows themselves could not be read, which the page says already. */
  | { readonly at: 'unavailable'; readonly echoesRead?: boolean }

const PENDING: CardValue = { at: 'pending' }
const UNAVAILABLE: CardValue = { at: 'unavailable' }

const known = (value: SummaryValue): CardValue => (value === undefined ? UNAVAILABLE : { at: 'known', value })

export interface CardRows<Row> {
  readonly context: SummaryContext<Row> | undefined
  /** The rows that the card's filter would leave. */
  rowsForFilter?(filter: NonNullable<SummaryMetric<Row>['filter']>): readonly Row[]
  readonly canReadRows: boolean
  readonly failed: boolean
}

/** What a card shows, from its own source, the box's, or the rows. */
export function summaryCardValue<Row>(
  metric: SummaryMetric<Row>,
  source: SummarySettings<Row>['source'],
  { context, rowsForFilter, canReadRows, failed }: CardRows<Row>,
): CardValue {
  const asked = metric.source ?? source
  if (asked?.isLoading) return PENDING
  if (asked?.error) return UNAVAILABLE
  if (metric.source) return known(metric.source.value)
  if (!canReadRows) return failed ? { at: 'unavailable', echoesRead: true } : PENDING
  if (source) return known(ownValue(source.metrics ?? {}, metric.id))
  if (!metric.value || !context) return UNAVAILABLE
  const { filter } = metric
  if (filter && !rowsForFilter) return UNAVAILABLE
  try {
    const own = filter && rowsForFilter ? { ...context, rows: rowsForFilter(filter), isFiltered: true } : context
    return known(metric.value(own))
  } catch {
    // The card says that there is no value, and the table stands.
    return UNAVAILABLE
  }
}
