import { flag } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { ControlRow } from '@quendal/design-system/control-button'
import type { ReactNode } from 'react'

export interface EmptyStateProps {
  icon?: ReactNode
  title: ReactNode
  line?: ReactNode
  action?: ReactNode
  className?: string
  /** Only the mark and the title. */
  compact?: boolean
  align?: 'center' | 'start'
  /** The icon without its disc. */
  iconBare?: boolean
  /** The one-line form. */
  row?: boolean
  /** Beside the title of the one-line form. */
  value?: ReactNode
}

export function EmptyState({
  icon,
  title,
  line,
  action,
  className,
  compact,
  align,
  iconBare,
  row,
  value,
}: EmptyStateProps) {
  const root = { 'data-orvek-empty-state': '', className: cn('orvek-control-empty', className) }
  const heading = <div className="orvek-control-empty-title">{title}</div>
  if (row) {
    return (
      <div {...root} data-row="">
        {isGiven(icon) && (
          <span className="orvek-control-empty-row-icon" aria-hidden>
            {icon}
          </span>
        )}
        {heading}
        {isGiven(value) && (
          <span data-orvek-empty-state-value="" className="min-w-0 text-footnote text-muted-foreground">
            {value}
          </span>
        )}
        {isGiven(action) && <div className="orvek-control-empty-row-action">{action}</div>}
      </div>
    )
  }
  return (
    <div {...root} data-compact={flag(compact)} data-align={compact && align === 'start' ? align : undefined}>
      <span className={iconBare ? 'orvek-control-empty-mark' : 'orvek-control-empty-disc'} aria-hidden>
        {icon}
      </span>
      {heading}
      {!compact && isGiven(line) && <div className="orvek-control-empty-line">{line}</div>}
      {!compact && isGiven(action) && <ControlRow className="mt-3 justify-center">{action}</ControlRow>}
    </div>
  )
}
