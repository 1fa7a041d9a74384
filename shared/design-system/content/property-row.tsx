import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import type { ReactNode } from 'react'

export function MissingTag({ children = 'Not provided' }: { children?: ReactNode }) {
  return (
    <span
      data-orvek-missing=""
      className="wrap-anywhere inline-block rounded-md border border-foreground/15 px-1.5 py-px text-footnote text-muted-foreground"
    >
      {children}
    </span>
  )
}

export interface PropertyRowProps {
  label: ReactNode
  value?: ReactNode
  /** The value, when `value` is not given. */
  children?: ReactNode
  className?: string
}

/** One value under its label. */
export function PropertyRow({ label, value, children, className }: PropertyRowProps) {
  const shown = value ?? children
  return (
    <dl className={cn('wrap-anywhere flex min-w-0 flex-col gap-0.5', className)}>
      <dt className="text-footnote text-muted-foreground">{label}</dt>
      <dd className="min-w-0">{isGiven(shown) ? shown : <MissingTag />}</dd>
    </dl>
  )
}
