import { cn } from '@quendal/design-system/cn'
import type { ComponentProps } from 'react'
import type { ElementNodeProps } from '../../element-components'
import { QuoteCopyFrame } from '../../prose/quote-copy-frame'

/** A part that opens and closes: a callout, or a frame of its own. */
export function DetailsElement({ node: _, className, ...props }: ComponentProps<'details'> & ElementNodeProps) {
  if (className?.includes('orvek-callout')) {
    return (
      <QuoteCopyFrame>
        <details className={className} {...props} />
      </QuoteCopyFrame>
    )
  }
  return (
    <details
      className={cn(
        'orvek-details my-4 rounded-lg border border-border px-4 py-3 [&[open]>summary]:mb-2',
        '[&>summary]:cursor-default [&>summary]:font-medium',
        className,
      )}
      {...props}
    />
  )
}
