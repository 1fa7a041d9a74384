import { cn } from '@quendal/design-system/cn'
import type { ReactNode } from 'react'

export interface BlockHeaderRowProps {
  title?: ReactNode
  subtitle?: ReactNode
  /** The title takes no more room than it needs. */
  shortTitle?: boolean
  /** Further attributes of the row. */
  markers?: Readonly<Record<`data-${string}`, string>>
  /** The block's own buttons. */
  actions?: ReactNode
  /** Those of the embedding. */
  hostActions?: ReactNode
  fullScreen?: ReactNode
  className?: string
}

/** A block's title with what can be done with the block. */
export function BlockHeaderRowBase(props: BlockHeaderRowProps) {
  const { title, subtitle, shortTitle, markers, actions, hostActions, fullScreen, className } = props
  return (
    <div data-block-header="" {...markers} className={cn('flex min-w-0 items-center gap-2', className)}>
      <div className={cn('flex min-w-0 items-center gap-2', !shortTitle && 'flex-1')}>{title}</div>
      {subtitle && <span className="truncate text-footnote text-muted-foreground">{subtitle}</span>}
      <div className="ml-auto flex shrink-0 items-center gap-0.5">
        {actions}
        {hostActions}
        {fullScreen}
      </div>
    </div>
  )
}
