/*
 * Draws its children in a muted span that doesn't wrap and carries the block type label attribute,
 * which marks them in the page.
 */
import { cn } from '@quendal/design-system/cn'
import type { ReactNode } from 'react'
import { BLOCK_TYPE_LABEL_ATTR } from './type-label'

export function BlockTypeLabel({ children, className }: { children?: ReactNode; className?: string }) {
  return (
    <span
      {...{ [BLOCK_TYPE_LABEL_ATTR]: '' }}
      className={cn('whitespace-nowrap text-footnote text-muted-foreground', className)}
    >
      {children}
    </span>
  )
}
