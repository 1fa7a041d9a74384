/*
 * Wraps settings rows in a section with an optional heading, and turns its state into data
 * attributes for the style sheet.
 */
import { flag } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import type { ComponentProps, ReactNode } from 'react'

/**
 * The native title is a tooltip string; here it is the heading and may be any node.
 */
export interface RowGroupProps extends Omit<ComponentProps<'section'>, 'title'> {
  title?: ReactNode
  danger?: boolean
  busy?: boolean
  /** The title is a whole sentence, and is set like one. */
  sentenceTitle?: boolean
}

export function RowGroup({ title, danger, busy, sentenceTitle, className, children, ...props }: RowGroupProps) {
  // The other props come last, so a caller can override the attributes set before them.
  return (
    <section
      data-orvek-row-group=""
      data-danger={flag(danger)}
      data-busy={flag(busy)}
      data-sentence-title={flag(sentenceTitle)}
      aria-busy={busy || undefined}
      className={cn('orvek-control-group', className)}
      {...props}
    >
      {isGiven(title) && <h2 className="orvek-control-group-title">{title}</h2>}
      <div className="orvek-control-group-body">{children}</div>
    </section>
  )
}

/**
 * Takes so few props that a typed caller can't switch the danger look off.
 */
export function DangerZone({
  title = 'Danger zone',
  ...props
}: Pick<RowGroupProps, 'title' | 'className' | 'children'>) {
  return <RowGroup title={title} danger {...props} />
}
