import type { ListOptions } from '@quendal/data/entity'
import type { SummarySettings } from '@quendal/data-table/model/settings/summary-settings'
import { formatCount } from '@quendal/kit/format'
import { sameValue } from '@quendal/kit/same-value'
import { useState } from 'react'
import type { AppletColumn } from '../../contract'
import { useAggregate } from '../rows/use-sources'
import type { TableRow } from './rows-table'
import type { RowsColumn } from './table-columns'
import { valueText } from './value-text'

export const NO_TOTALS: SummarySettings<TableRow> = { metrics: [] }

interface TotalsInput {
  readonly source: string
  readonly specs: readonly (string | RowsColumn<TableRow>)[]
  readonly columns: readonly AppletColumn[]
  /** What the rows answer; absent where the source couldn't answer it. */
  readonly asked: ListOptions | undefined
  /** Every row is here, and the table adds them up itself. */
  readonly isWhole: boolean
}

/** The figures above a table of which only some rows are here: of all rows, or none, but never of a part. */
export function useColumnTotals({
  source,
  specs,
  columns,
  asked,
  isWhole,
}: TotalsInput): SummarySettings<TableRow> | undefined {
  const measures = specs.flatMap((spec) =>
    typeof spec === 'object' && spec.total ? { key: spec.field, op: spec.total, as: spec.field } : [],
  )
  // Totals have no search, and know nothing of archived rows.
  const where = asked && !asked.search && !asked.archived && !asked.lane ? (asked.where ?? []) : undefined
  const isNeeded = measures.length > 0 && !isWhole
  const question = isNeeded && where ? { measures, where } : null
  // It stays asked once all rows are here: hosts store the latest answer, for when there is no network.
  const [latest, setLatest] = useState(question)
  if (question && !sameValue(question, latest)) setLatest(question)
  const { groups, status, error } = useAggregate(source, question ?? latest)
  if (!isNeeded) return undefined
  if (!where) return NO_TOTALS
  const [all] = groups
  const textOf = ({ key, op }: (typeof measures)[number]) => {
    const value = all?.measures?.[key]
    const column = columns.find((other) => other.key === key)
    return [key, op === 'count' ? formatCount(Number(value)) : valueText(value, column)] as const
  }
  return {
    source: {
      isLoading: status === 'loading',
      error,
      isFiltered: where.length > 0,
      metrics: all && Object.fromEntries(measures.map(textOf)),
    },
  }
}
