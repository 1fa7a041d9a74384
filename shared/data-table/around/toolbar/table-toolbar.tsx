import { flag } from '@quendal/design-system/attributes'
import { plainTextOf } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { formatCount } from '@quendal/kit/format'
import type { ReactNode } from 'react'

interface TableToolbarProps {
  title?: ReactNode
  headingLevel?: 1 | 2
  /** How many there are, and of what. */
  count?: { readonly value: number; readonly label: string }
  search?: ReactNode
  tabs?: ReactNode
  context?: ReactNode
  actions?: ReactNode
  /** Keeps everything on one line. */
  singleRow?: boolean
  className?: string
  children?: ReactNode
}

/** What stands above a table: its name, its search, its views and its tools, each in its place. */
export function TableToolbar(props: TableToolbarProps) {
  const { title, headingLevel = 2, count, search, tabs, context, actions, singleRow = false, className } = props
  const name = plainTextOf(title)
  const Heading = headingLevel === 1 ? 'h1' : 'h2'
  return (
    <div
      data-orvek-table-toolbar=""
      data-orvek-controls=""
      className={cn('flex min-w-0 items-center gap-x-2 gap-y-1.5', !singleRow && 'flex-wrap', className)}
    >
      {(name ?? title) && (
        <Heading data-orvek-table-title="" title={name} dir="auto" className="min-w-0 truncate font-semibold text-body">
          {title}
        </Heading>
      )}
      {count && (
        <span
          role="img"
          data-orvek-table-title-count=""
          aria-label={`${formatCount(count.value)} ${count.label}`}
          className="text-muted-foreground tabular-nums"
        >
          {formatCount(count.value)}
        </span>
      )}
      {search && (
        <div
          data-orvek-table-title-search=""
          className={singleRow ? 'w-56 shrink-0' : 'order-last w-full sm:order-none sm:w-56 sm:shrink-0'}
        >
          {search}
        </div>
      )}
      {tabs && (
        <div
          data-orvek-table-toolbar-tabs=""
          data-orvek-table-tabs-after-title={flag(Boolean(name ?? title ?? count))}
          className="min-w-0 overflow-x-auto [scrollbar-width:none]"
        >
          {tabs}
        </div>
      )}
      {context}
      {props.children}
      {actions && (
        <div
          data-orvek-table-actions=""
          className={cn('ms-auto flex min-w-0 items-center gap-1', !singleRow && 'flex-wrap')}
        >
          {actions}
        </div>
      )}
    </div>
  )
}
