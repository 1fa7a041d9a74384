/*
 * Shows a figure and its name within a line. The state that countReadState makes of the read picks
 * one of four forms: a pulsing placeholder, a failure, the value, or a sign that there is none.
 * The label stays in view in all of them.
 */
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { CountFailed, countReadState } from '@quendal/design-system/failed-count'
import { InfoHint } from '@quendal/design-system/hints/info-hint'
import { MOTION_PULSE } from '@quendal/design-system/layers/motion'
import type { ReadState } from '@quendal/design-system/read-state'
import { NO_VALUE } from '@quendal/kit/no-value'
import type { ReactNode } from 'react'

export interface KpiInlineProps {
  icon?: ReactNode
  value?: ReactNode
  label: string
  read?: ReadState
  /**
   * Taken from the read when it isn't passed.
   */
  onRetry?: () => unknown
  /** Why there is no value. */
  reason?: string
  className?: string
}

/** A figure and its name within a line. */
export function KpiInline({
  icon,
  value,
  label,
  read,
  onRetry = read?.onRetry,
  reason = "Couldn't be read",
  className,
}: KpiInlineProps) {
  // Loading and failed are looked at before the value, so a value passed along with either of them
  // is not shown.
  const state = countReadState({ read })
  // Used by both the failed and the missing form, of which at most one is rendered, so an unknown
  // figure comes with its reason.
  const why = <InfoHint text={reason} label={`Why ${label} is unknown`} />
  return (
    <span
      data-kpi-inline=""
      aria-busy={state === 'loading' || undefined}
      className={cn('inline-flex min-w-0 max-w-full flex-wrap items-center gap-1.5', className)}
    >
      {isGiven(icon) && <span className="shrink-0 text-muted-foreground [&_svg]:size-4">{icon}</span>}
      {state === 'loading' ? (
        <span
          role="img"
          aria-label={`${label} loading`}
          className={cn('inline-block h-3.5 w-8 rounded-sm bg-muted', MOTION_PULSE)}
        />
      ) : state === 'failed' ? (
        <>
          <CountFailed label={label} onRetry={onRetry} />
          {why}
        </>
      ) : isGiven(value) ? (
        <span className="font-semibold tabular-nums">{value}</span>
      ) : (
        <>
          <span className="text-muted-foreground">{NO_VALUE}</span>
          {why}
        </>
      )}
      <span title={label} className="min-w-0 truncate text-callout text-muted-foreground">
        {label}
      </span>
    </span>
  )
}
