import { formatCount, formatMoney, formatPercent } from '@quendal/kit/format'
import type { KpiTable } from './kpi-board'

/** A figure as people read it; null when there is none. Money counts the smallest unit, and percents are whole ones. */
export function kpiValueWords({ value, unit }: Pick<KpiTable, 'value' | 'unit'>): string | null {
  if (value === null) return null
  if (unit === 'money') return formatMoney(value, { currency: 'USD', unit: 'minor', digits: 'whole' })
  return unit === 'percent' ? formatPercent(value / 100) : formatCount(value)
}
