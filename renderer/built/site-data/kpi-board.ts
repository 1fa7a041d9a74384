import { listOf, oneOf, recordsOf, type Stored } from '@quendal/data/stored-values'
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { textOrNull } from '../site-model/texts'
import { sitePathOrNull, wholeCountOr } from './stored-facts'

const KPI_MEANINGS = ['scheduled', 'money', 'clients', 'rate', 'billed', 'open', 'new'] as const

const WEEKS_SHOWN = 8

/** The numbers of one of the company's tables, or of its appointments. */
export interface KpiTable {
  readonly id: string
  readonly tableId: string | null
  readonly source: 'table' | 'appointments'
  readonly title: string
  readonly total: number
  readonly thisWeek: number
  readonly lastWeek: number
  readonly today: number | null
  readonly restOfWeek: number | null
  /** New ones in each week, the oldest first. */
  readonly weeks: readonly number[]
  readonly statuses: readonly { readonly label: string; readonly count: number }[]
  /** Of a table: its page of the site. */
  readonly path: string | null
  /** Of anything else: its page on the platform's web site. */
  readonly appPath: string | null
  readonly meaning: (typeof KPI_MEANINGS)[number] | null
  readonly label: string | null
  readonly hint: string | null
  readonly value: number | null
  readonly unit: 'money' | 'percent' | 'count'
  readonly empty: boolean
}

export interface KpiBoardData {
  readonly weekStart: string | null
  readonly tables: readonly KpiTable[]
  /** The tables whose open amounts make up the total that is owed. */
  readonly owedTables: readonly string[]
  readonly owed: OwedTotal | null
}

/** What clients owe the company, by currency, in the currency's smallest unit. */
export type OwedTotal = readonly { readonly currency: string; readonly amount: number }[]

function readKpiTable(entry: Stored): KpiTable[] {
  const tableId = textOrNull(entry.table_id)
  const source = tableId ? 'table' : oneOf(['appointments'] as const, entry.source)
  if (!source) return []
  const path = sitePathOrNull(entry.path)
  return [
    {
      id: tableId ?? source,
      tableId,
      source,
      title: textOrNull(entry.title) ?? 'Records',
      total: wholeCountOr(entry.total, 0),
      thisWeek: wholeCountOr(entry.this_week, 0),
      lastWeek: wholeCountOr(entry.last_week, 0),
      today: wholeCountOr(entry.today, null),
      restOfWeek: wholeCountOr(entry.rest_of_week, null),
      weeks: listOf(entry.weeks)
        .slice(-WEEKS_SHOWN)
        .map((count) => wholeCountOr(count, 0)),
      statuses: recordsOf(entry.statuses).flatMap((status) => {
        const label = textOrNull(status.label)
        return label ? [{ label, count: wholeCountOr(status.count, 0) }] : []
      }),
      path: tableId ? path : null,
      appPath: tableId ? null : path,
      meaning: oneOf(KPI_MEANINGS, entry.meaning) ?? null,
      label: textOrNull(entry.label),
      hint: textOrNull(entry.hint),
      value: isFiniteNumber(entry.value) ? entry.value : null,
      unit: oneOf(['money', 'percent'] as const, entry.unit) ?? 'count',
      empty: entry.empty === true,
    },
  ]
}

export function parseKpiBoard(answer: unknown): KpiBoardData | null {
  if (!isRecord(answer)) return null
  return {
    weekStart: textOrNull(answer.week_start),
    tables: recordsOf(answer.tables).flatMap(readKpiTable),
    owedTables: listOf(answer.owed_tables).flatMap((id) => textOrNull(id) ?? []),
    owed: null,
  }
}
