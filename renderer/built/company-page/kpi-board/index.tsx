import { EmptyState } from '@quendal/design-system/empty-state'
import { KpiGrid, KpiTile } from '@quendal/design-system/kpi'
import { formatCount, formatMoney } from '@quendal/kit/format'
import { isIsoDay, kitDateText, parseInstant } from '@quendal/kit/format-time'
import type { ComponentProps, ComponentType } from 'react'
import type { KpiBoardData, KpiTable, OwedTotal } from '../../site-data/kpi-board'
import { kpiValueWords } from '../../site-data/kpi-words'
import { SITE_ORIGIN } from '../../site-model/site-path'
import { KpiCharts } from './charts'
import { isWeekly } from './weeks'

interface KpiBoardViewProps {
  kpis: KpiBoardData
  /** Stands before the paths of the site. */
  linkBase: string
  /** The person administers the company. */
  admin: boolean
  mainOrigin?: string
  hubDoor?: ComponentType<ComponentProps<'a'>>
}

const PlainLink = (props: ComponentProps<'a'>) => <a {...props} />

/** The numbers of a company, for those who work there: a tile for each table, and what came in week by week. */
export function KpiBoardView({
  kpis: { weekStart, tables, owedTables, owed },
  linkBase,
  admin,
  mainOrigin = SITE_ORIGIN,
  hubDoor: HubDoor = PlainLink,
}: KpiBoardViewProps) {
  if (tables.length === 0) {
    return (
      <div data-org-variant="kpis" data-org-kpis-empty="">
        <EmptyState row title="Numbers" action={admin && <HubDoor href={`${mainOrigin}/hub`}>Open the Hub</HubDoor>} />
      </div>
    )
  }

  const linkOf = ({ path, appPath }: KpiTable) => (path ? linkBase + path : appPath ? mainOrigin + appPath : undefined)
  const owedTable = tables.find(({ tableId, path }) => path && tableId !== null && owedTables.includes(tableId))
  const thisWeek = tables.reduce((sum, table) => sum + table.thisWeek, 0)
  return (
    <div data-org-variant="kpis" className="flex flex-col gap-4">
      <div data-org-kpis-week="" className="flex flex-wrap justify-between gap-x-4 text-callout">
        <span className="text-muted-foreground">{weekLabel(weekStart)}</span>
        <span>
          <strong>{formatCount(thisWeek)}</strong> new this week
        </span>
      </div>
      <KpiGrid fill>
        {tables.map((table) => (
          <TableKpiTile key={table.id} t={table} href={linkOf(table)} />
        ))}
        {owed && <KpiTile label="Owed" value={moneyWords(owed)} href={owedTable && linkOf(owedTable)} />}
      </KpiGrid>
      <KpiCharts tables={tables} linkBase={linkBase} />
    </div>
  )
}

/** Amounts of different currencies stand beside each other; with nothing owed it is a zero of the usual one. */
const moneyWords = (owed: OwedTotal) =>
  (owed.length > 0 ? owed : [{ currency: 'USD', amount: 0 }])
    .map(({ currency, amount }) => formatMoney(amount, { currency, unit: 'minor', digits: 'whole' }))
    .join(' + ')

/** "Week of Mar 2". A plain day is that day everywhere. */
function weekLabel(weekStart: string | null): string | null {
  const start = weekStart ? parseInstant(weekStart) : null
  if (!weekStart || !start) return null
  const zone = isIsoDay(weekStart) ? { timeZone: 'UTC' } : {}
  return `Week of ${kitDateText(start, 'date', 'en-US', { month: 'short', day: 'numeric', ...zone })}`
}

function TableKpiTile({ t, href }: { t: KpiTable; href?: string }) {
  if (t.label) return <KpiTile label={t.label} value={kpiValueWords(t)} hint={t.hint} href={href} />

  const total = formatCount(t.total)
  if (!isWeekly(t)) {
    return <KpiTile label={t.title} value={total} hint={`${formatCount(t.thisWeek)} new this week`} href={href} />
  }
  const change = t.thisWeek - t.lastWeek
  return (
    <KpiTile
      label={t.title}
      value={total}
      hint={`${change < 0 ? '' : '+'}${formatCount(change)} vs last week`}
      tone={change > 0 ? 'good' : change < 0 ? 'warn' : 'neutral'}
      href={href}
      trend={{ values: t.weeks, period: '8 weeks', label: 'New per week' }}
    />
  )
}
