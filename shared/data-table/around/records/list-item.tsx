import { useRowLink } from '@quendal/data-table/table/core/live/row-link'
import { flag } from '@quendal/design-system/attributes'
import type { ReactNode } from 'react'

export interface TableListItemProps {
  title: ReactNode
  subtitle?: ReactNode
  href?: string | null
  active?: boolean
  onOpen?(): unknown
  leading?: ReactNode
}

/** A row of a table that is drawn as a list. */
export function TableListItem({ title, subtitle, href, active = false, onOpen, leading }: TableListItemProps) {
  const linkOf = useRowLink()
  const content = (
    <>
      <span className="truncate font-medium">{title}</span>
      {subtitle && <span className="truncate text-muted-foreground">{subtitle}</span>}
    </>
  )
  return (
    <div data-orvek-table-list-item="" data-active={flag(active)} aria-current={active ? 'page' : undefined}>
      {leading}
      {href ? (
        <a href={linkOf(href)} className="flex min-w-0 flex-col">
          {content}
        </a>
      ) : (
        <button type="button" onClick={onOpen} className="flex min-w-0 flex-col text-start">
          {content}
        </button>
      )}
    </div>
  )
}
