import { Progress, type ProgressProps } from '@quendal/design-system/progress'
import type { ReactNode } from 'react'

interface MeterProps extends Pick<ProgressProps, 'indicatorClassName'> {
  label: string
  /** In percent. */
  value: number
  children?: ReactNode
}

/** How far something has come, in words and as a bar. */
export const Meter = ({ label, value, indicatorClassName, children }: MeterProps) => (
  <div className="flex min-w-0 flex-col gap-1.5">
    <div className="flex items-baseline gap-2 text-footnote text-muted-foreground">
      <span className="min-w-0 flex-1">{label}</span>
      <span className="tabular-nums">{children}</span>
    </div>
    <Progress
      aria-label={label}
      value={value}
      track="neutral"
      indicatorClassName={indicatorClassName}
      className="h-1.5"
    />
  </div>
)
