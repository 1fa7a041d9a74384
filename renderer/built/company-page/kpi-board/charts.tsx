import { Button } from '@quendal/design-system/control-button'
import type { DrawingProps } from '@quendal/diagrams/charts'
import { groupColors, plainColorAt } from '@quendal/diagrams/charts/colors'
import { pointsFromRows } from '@quendal/diagrams/charts/points'
import { ArrowRightGlyph } from '@quendal/icons/glyphs'
import { clientLazy } from '@quendal/kit/lazy'
import { type ReactNode, useId } from 'react'
import type { KpiTable } from '../../site-data/kpi-board'
import { isWeekly, weekRows } from './weeks'

const CHART_HEIGHT = 220

const Drawing = clientLazy<DrawingProps>(async () => (await import('@quendal/diagrams/charts')).Drawing, {
  loading: () => <div aria-busy="true" style={{ height: `${CHART_HEIGHT / 16}rem` }} />,
})

interface KpiChartsProps {
  tables: readonly KpiTable[]
  linkBase: string
}

/** Two charts: what came in, and the statuses of the first table that has several. */
export function KpiCharts({ tables, linkBase }: KpiChartsProps) {
  const byStatus = tables.find(({ statuses }) => statuses.length > 1)
  const colors = groupColors(byStatus?.statuses.map(({ label }) => label) ?? [])
  const hasWeeks = tables.some(isWeekly)
  return (
    <div className={byStatus ? 'grid gap-4 lg:grid-cols-5' : 'grid gap-4'}>
      <ChartCard
        mark={hasWeeks ? 'weeks' : 'this-week'}
        title={hasWeeks ? 'New each week' : 'New this week'}
        className={byStatus && 'lg:col-span-3'}
      >
        {(label) => (hasWeeks ? weeksChart(tables, label) : thisWeekChart(tables, label))}
      </ChartCard>
      {byStatus && (
        <ChartCard
          mark="status"
          title={`${byStatus.title} by status`}
          className="lg:col-span-2"
          foot={
            byStatus.path && (
              <Button
                asChild
                variant="link"
                data-org-kpis-open=""
                className="self-start"
                iconEnd={<ArrowRightGlyph size={14} />}
              >
                <a href={linkBase + byStatus.path}>Open {byStatus.title}</a>
              </Button>
            )
          }
        >
          {(label) => (
            <Drawing
              kind="donut"
              label={label}
              points={pointsFromRows(byStatus.statuses, 'label', ['count'])}
              series={['count']}
              config={{
                ...Object.fromEntries(
                  byStatus.statuses.map((status, place) => [status.label, { color: colors[place] }]),
                ),
                count: { label: byStatus.title },
              }}
              legend="bottom"
              center={byStatus.total}
              height={CHART_HEIGHT}
            />
          )}
        </ChartCard>
      )}
    </div>
  )
}

function weeksChart(tables: readonly KpiTable[], label: string) {
  const ids = tables.map(({ id }) => id)
  return (
    <Drawing
      kind="column"
      label={label}
      points={pointsFromRows(weekRows(tables), 'week', ids)}
      series={ids}
      config={Object.fromEntries(
        tables.map(({ id, title }, place) => [id, { label: title, color: plainColorAt(place) }]),
      )}
      legend="bottom"
      height={CHART_HEIGHT}
    />
  )
}

function thisWeekChart(tables: readonly KpiTable[], label: string) {
  const rows = tables.map(({ title, thisWeek }) => ({ table: title, count: thisWeek }))
  return (
    <Drawing
      kind="bar"
      label={label}
      points={pointsFromRows(rows, 'table', ['count'])}
      series={['count']}
      config={{ count: { label: 'New this week' } }}
      dataLabels="value"
      height={CHART_HEIGHT}
    />
  )
}

interface ChartCardProps {
  mark: string
  title: string
  className?: string
  foot?: ReactNode
  /** Draws the chart, given its name for screen readers. */
  children: (label: string) => ReactNode
}

function ChartCard({ mark, title, className = '', foot, children }: ChartCardProps) {
  const id = useId()
  return (
    <section
      aria-labelledby={id}
      data-kpi-chart={mark}
      className={`flex min-w-0 flex-col gap-3 rounded-group bg-card p-4 shadow-raised ${className}`}
    >
      <h3 id={id} className="wrap-anywhere text-headline">
        {title}
      </h3>
      {children(title)}
      {foot}
    </section>
  )
}
