/*
 * Writes a chart's numbers in full or short for an axis. The owner's own formats travel through a
 * context, and the hooks fall back on the caller's format where the owner gave none.
 */
import { formatCount } from '@quendal/kit/format'
import { displayLocale, formatNumber } from '@quendal/kit/format-time'
import { sharedContext } from '@quendal/kit/shared-context'
import { isFiniteNumber, textOf } from '@quendal/kit/unknown-value'
import { useContext } from 'react'

export type NumberFormat = (value: number) => string

/** How a chart's owner writes its numbers: as they are, and short for an axis. */
export interface ChartFormat {
  readonly full?: NumberFormat
  readonly compact?: NumberFormat
}

export const ChartFormatContext = sharedContext<ChartFormat | undefined>('@quendal/diagrams/chart-format', undefined)

/**
 * Asks for the locale at each call, not once on loading, so a later change of it is followed.
 */
const decimals = (maximumFractionDigits: number) => (value: number) =>
  formatNumber(value, displayLocale(), { maximumFractionDigits })

export const formatChartNumber: NumberFormat = decimals(2)
export const formatTooltipNumber: NumberFormat = decimals(3)

export function formatAxisTick(value: unknown): string {
  if (!isFiniteNumber(value)) return value == null ? '' : textOf(value)
  // Rounded to one decimal: 12.34 gives '12.3', and 999.96 gives '1000', as the limit is tested
  // before rounding.
  const isSmall = Math.abs(value) < 1000 && !Number.isInteger(value)
  return isSmall ? String(Math.round(value * 10) / 10) : formatCount(value, { style: 'compact' })
}

export const useFullNumberFormat = (fallback: NumberFormat): NumberFormat =>
  useContext(ChartFormatContext)?.full ?? fallback

export function useCompactNumberFormat(fallback: (value: unknown) => string): (value: unknown) => string {
  const compact = useContext(ChartFormatContext)?.compact
  // The owner's format gets finite numbers only; anything else goes to the fallback.
  return compact ? (value) => (isFiniteNumber(value) ? compact(value) : fallback(value)) : fallback
}
