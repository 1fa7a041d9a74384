import type { DataAttributes } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { formatCount } from '@quendal/kit/format'
import type { ComponentProps, ReactNode } from 'react'

function BlockHeading({ className, ...props }: ComponentProps<'h2'>) {
  return <h2 className={cn('wrap-anywhere min-w-0 text-headline', className)} {...props} />
}

interface BlockSectionProps extends ComponentProps<'section'>, DataAttributes {
  title: string
  headingId: string
}

/**
 * A block under its heading. Two portals may stand on one page: so the heading's id can lead to a block but cannot
 * label it, and a block is no landmark, which would need a name of its own.
 */
export const BlockSection = ({ title, headingId, children, ...props }: BlockSectionProps) => (
  // biome-ignore lint/a11y/useSemanticElements: A fieldset groups fields, and here are none.
  <section role="group" aria-label={title} className="flex min-w-0 flex-col gap-2" {...props}>
    <BlockHeading id={headingId}>{title}</BlockHeading>
    {children}
  </section>
)

/** A heading with the number of rows below it. */
export function CountedHeading({ title, count }: { title: string; count: number }) {
  return (
    <div className="flex items-baseline justify-between gap-3">
      <BlockHeading>{title}</BlockHeading>
      <span className="shrink-0 text-callout text-muted-foreground tabular-nums">{formatCount(count)}</span>
    </div>
  )
}

/** The raised surface on which a block's rows lie. */
export function BlockBox({ className, ...props }: ComponentProps<'div'>) {
  return <div className={cn('min-w-0 overflow-clip rounded-group bg-card shadow-raised', className)} {...props} />
}

export const EmptyLine = ({ children }: { children: ReactNode }) => (
  <p className="wrap-anywhere px-4 py-3 text-muted-foreground">{children}</p>
)

/** Words that stand where a block, or a part of one, could not be drawn. */
export function DashedNote({ className, ...props }: ComponentProps<'div'>) {
  return (
    <div
      className={cn('wrap-anywhere rounded-group border border-dashed px-4 py-3 text-muted-foreground', className)}
      {...props}
    />
  )
}

export const ProblemNote = (props: ComponentProps<'div'> & { 'data-portal-section-failed'?: string | null }) => (
  <DashedNote role="alert" {...props} />
)
