import { flag, type Word } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import type { ComponentProps, ReactNode } from 'react'
import { useFullTextAttribute } from './native-title-scope'

export interface ControlBadgeProps extends ComponentProps<'span'> {
  tone?: Word<'neutral' | 'primary' | 'success' | 'warning' | 'destructive' | 'info'>
  icon?: ReactNode
  iconEnd?: ReactNode
  mono?: boolean
  tabular?: boolean
  wrap?: boolean
}

/** The badge of the control family. */
export function ControlBadge({
  tone = 'neutral',
  icon,
  iconEnd,
  mono,
  tabular,
  wrap,
  className,
  children,
  ...props
}: ControlBadgeProps) {
  return (
    <span
      data-orvek-control="badge"
      data-tone={tone}
      data-wrap={flag(wrap)}
      data-mono={flag(mono)}
      data-tabular={flag(tabular)}
      className={cn('orvek-control-badge', className)}
      {...useFullTextAttribute(typeof children === 'string' ? children : undefined)}
      {...props}
    >
      {isGiven(icon) && (
        <span className="orvek-control-badge-icon" aria-hidden>
          {icon}
        </span>
      )}
      <span>{children}</span>
      {isGiven(iconEnd) && (
        <span className="orvek-control-badge-icon" data-end="" aria-hidden>
          {iconEnd}
        </span>
      )}
    </span>
  )
}
