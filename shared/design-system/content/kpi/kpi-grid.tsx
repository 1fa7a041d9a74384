import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import type { CSSProperties, ReactNode } from 'react'

export interface KpiGridProps {
  children?: ReactNode
  className?: string
  /** Tiles share the width of their row. */
  fill?: boolean
  /** A set number of columns, and rows of one height. */
  fixed?: boolean
  /** The number of tiles. */
  count?: number
}

const EVEN_ROWS = { from: 4, to: 8 }

/** How many tiles there are and, when they don't fit in one row, how many a row may have, as custom properties. */
export function kpiGridCountStyle(count: number | undefined): CSSProperties {
  const isEven = count !== undefined && count >= EVEN_ROWS.from && count <= EVEN_ROWS.to
  return { '--kpi-n': isEven ? count : 0, '--kpi-k': isEven ? Math.ceil(count / 2) : 0 } as CSSProperties
}

export function kpiFixedColumns(count: number | undefined): 1 | 2 | 3 | 4 {
  if (count === 1 || count === 2) return count
  return count === 3 || count === 6 ? 3 : 4
}

/** Lays out tiles so that their labels, figures and feet line up across a row. */
export function KpiGrid({ children, className, fill = false, fixed = false, count }: KpiGridProps) {
  if (fixed) {
    return (
      <div data-kpi-row="" className={className}>
        <div
          data-kpi-grid=""
          data-kpi-grid-fixed=""
          data-kpi-grid-fill={flag(fill)}
          data-kpi-columns={kpiFixedColumns(count)}
        >
          {children}
        </div>
      </div>
    )
  }
  return (
    <div
      data-kpi-grid=""
      data-kpi-grid-fill={flag(fill)}
      className={cn(className)}
      style={fill && count !== undefined ? kpiGridCountStyle(count) : undefined}
    >
      {children}
    </div>
  )
}
