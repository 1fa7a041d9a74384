import { cn } from '@quendal/design-system/cn'
import { ownValue } from '@quendal/kit/own-value'
import { isFiniteNumber, textOf } from '@quendal/kit/unknown-value'
import type { ReactNode } from 'react'
import { themeColorAt } from './colors'
import { formatChartNumber, formatTooltipNumber, type NumberFormat, useFullNumberFormat } from './numbers'
import { labelIn, SERIES_KEY_PREFIX, type SeriesConfig } from './points'
import { Swatch } from './swatch'

const BOX =
  'flex max-w-64 flex-col gap-1 rounded-md bg-popover px-2.5 py-1.5 text-footnote text-popover-foreground shadow-popover'

/** What the arrow keys show is also said: the keyboard stays on the chart as a whole. */
const SAID = { role: 'status' } as const

function Line({ color, label, children }: { color?: string; label: ReactNode; children: ReactNode }) {
  return (
    <>
      {color !== undefined && <Swatch color={color} />}
      <span className="wrap-anywhere line-clamp-2 min-w-0 flex-1 text-muted-foreground">{label}</span>
      <span className="font-medium tabular-nums">{children}</span>
    </>
  )
}
const LINE = 'flex items-center gap-2'
const HEADING = 'wrap-anywhere line-clamp-3 font-medium'

/** An entry of the chart library. Its key is a function where the library would take a text for a path. */
interface TooltipEntry {
  readonly dataKey?: unknown
  readonly name?: string | number
  readonly value?: unknown
  readonly color?: string
  readonly fill?: string
  readonly payload?: unknown
}

export const plainKey = (key: string): string =>
  key.startsWith(SERIES_KEY_PREFIX) ? key.slice(SERIES_KEY_PREFIX.length) : key

export function entryKey({ dataKey, name }: TooltipEntry, position: number): string {
  const key = typeof dataKey === 'string' || typeof dataKey === 'number' ? dataKey : (name ?? position)
  return plainKey(String(key))
}

interface ChartTooltipContentProps {
  active?: boolean
  payload?: readonly TooltipEntry[]
  label?: ReactNode
  config: SeriesConfig
  className?: string
}

export function ChartTooltipContent({ active, payload = [], label, config, className }: ChartTooltipContentProps) {
  const format = useFullNumberFormat(formatTooltipNumber)
  if (!active || payload.length === 0) return null
  const valueText = (value: unknown) =>
    typeof value === 'number' ? format(value) : value == null || value === '' ? 'No value' : textOf(value)
  return (
    <div {...SAID} className={cn(BOX, className)}>
      {label != null && label !== '' && <p className={HEADING}>{label}</p>}
      {payload.map((entry, position) => {
        const key = entryKey(entry, position)
        return (
          <p key={key} className={LINE}>
            <Line color={entry.color ?? entry.fill ?? themeColorAt(position)} label={labelIn(config, key)}>
              {valueText(entry.value)}
            </Line>
          </p>
        )
      })}
    </div>
  )
}

interface TooltipSeries {
  readonly key: string
  readonly label: string
  readonly color?: string
}

interface SeriesTooltipProps {
  active?: boolean
  label?: ReactNode
  /** The values by series. */
  row?: Readonly<Record<string, unknown>> | null
  series: readonly TooltipSeries[]
  hidden?: ReadonlySet<string>
  subtitle?: ReactNode
  total?: boolean
  hint?: ReactNode
}

export function SeriesTooltip({ active, label, row, series, hidden, subtitle, total, hint }: SeriesTooltipProps) {
  const format = useFullNumberFormat(formatChartNumber)
  if (!active || !row) return null
  const measured = series.map(({ key }) => ownValue(row, key)).filter(isFiniteNumber)
  const valueText = (value: unknown) => (isFiniteNumber(value) ? format(value) : 'not measured')
  return (
    <div data-chart-series-tooltip="" {...SAID} className={BOX}>
      <p className={HEADING}>{label}</p>
      {subtitle && (
        <p data-chart-tooltip-subtitle="" className="text-muted-foreground">
          {subtitle}
        </p>
      )}
      {series.map(({ key, label: name, color }, position) => (
        <p key={key} data-chart-tooltip-series={key} className={cn(LINE, hidden?.has(key) && 'text-muted-foreground')}>
          <Line color={color ?? themeColorAt(position)} label={name}>
            {valueText(ownValue(row, key))}
          </Line>
        </p>
      ))}
      {total && (
        <p data-chart-tooltip-total="" className={cn(LINE, 'border-t pt-1')}>
          <Line label="Total">
            {valueText(measured.length > 0 ? measured.reduce((sum, value) => sum + value) : null)}
          </Line>
        </p>
      )}
      {hint && (
        <p data-chart-tooltip-hint="" className="text-muted-foreground">
          {hint}
        </p>
      )}
    </div>
  )
}

interface DonutTooltipProps {
  active?: boolean
  payload?: readonly TooltipEntry[]
  /** Of all slices. */
  total: number
}

export function DonutTooltip({ active, payload, total }: DonutTooltipProps) {
  const format = useFullNumberFormat(formatChartNumber)
  const [slice] = payload ?? []
  if (!active || !slice) return null
  const value = Number(slice.value)
  const drawn = slice.payload as { fill?: string } | undefined
  return (
    <div data-records-donut-tooltip="" {...SAID} className={BOX}>
      <p className={LINE}>
        <Line color={drawn?.fill ?? slice.fill ?? slice.color ?? themeColorAt(0)} label={slice.name}>
          {format(value)}
          {total > 0 && ` ${Math.round((value / total) * 1000) / 10}%`}
        </Line>
      </p>
    </div>
  )
}

interface ScatterTooltipProps {
  active?: boolean
  label?: string
  /** What is measured along the bottom, then up the side. */
  measures: readonly { readonly label: string; readonly value: unknown }[]
  format: NumberFormat
}

export function ScatterTooltip({ active, label, measures, format }: ScatterTooltipProps) {
  if (!active) return null
  return (
    <div data-records-scatter-tooltip="" {...SAID} className={BOX}>
      {label && <p className={HEADING}>{label}</p>}
      {measures.map(({ label: name, value }) => (
        <p key={name} className={LINE}>
          <Line label={name}>{isFiniteNumber(value) ? format(value) : 'not measured'}</Line>
        </p>
      ))}
    </div>
  )
}
