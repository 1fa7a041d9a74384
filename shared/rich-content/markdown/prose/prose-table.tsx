import { cn } from '@quendal/design-system/cn'
import type { ComponentProps, ReactNode } from 'react'
import type { ElementNodeProps } from '../element-components'
import { MarkdownTableScrollArea } from './table-scroll-area'

interface ProseTableProps extends ComponentProps<'table'>, ElementNodeProps {
  /** Drawn under the table. */
  after?: ReactNode
}

export function ProseTable({ node: _, after, className, ...props }: ProseTableProps) {
  return (
    <div className="my-3">
      <MarkdownTableScrollArea className="rounded-md border border-border">
        <table {...props} className={cn('wrap-break-word w-full border-collapse text-sm', className)} />
      </MarkdownTableScrollArea>
      {after}
    </div>
  )
}
