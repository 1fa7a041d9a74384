/*
 * Draws one entry of a list with its title, subtitle and leading part, as a link where it has a
 * usable address and as a button otherwise. The active entry is marked for styles and assistive
 * technology, and brought into view when it becomes active.
 */
import { useRowLink } from '@quendal/data-table/model/live/row-link'
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { HostLink } from '@quendal/design-system/links'
import { safeHref } from '@quendal/design-system/links/safe-href'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { type ReactNode, useEffect, useRef } from 'react'

/**
 * onOpen is called by the button alone; an entry with a usable href navigates and never calls it.
 */
interface TableListItemProps {
  title: ReactNode
  subtitle?: ReactNode
  href?: string | null
  active?: boolean
  onOpen?(): unknown
  leading?: ReactNode
}

/** A row of a table that is drawn as a list. */
export function TableListItem({ title, subtitle, href, active = false, onOpen, leading }: TableListItemProps) {
  // The host may supply its own link component, for instance that of its router; HostLink stands
  // in when it doesn't.
  const { Link = HostLink } = useOrvekDataTableHost()
  const linkOf = useRowLink()
  const item = useRef<HTMLDivElement>(null)
  useEffect(() => {
    // With "nearest" the list moves no further than needed, and not at all if the entry is in view
    // already.
    if (active) item.current?.scrollIntoView({ block: 'nearest' })
  }, [active])
  // Null and undefined both mean no address, and so does one that safeHref gives nothing for; each
  // leads to the button.
  const address = safeHref(href ?? undefined)
  const look = cn(
    'focus-ring flex min-h-10 min-w-0 flex-1 flex-col justify-center rounded-md px-2 py-1 text-start',
    active ? 'bg-accent text-accent-foreground' : 'hover:bg-accent/50',
  )
  const content = (
    <>
      <span dir="auto" className="truncate font-medium">
        {title}
      </span>
      {subtitle && (
        <span dir="auto" className="truncate text-footnote text-muted-foreground">
          {subtitle}
        </span>
      )}
    </>
  )
  return (
    <div
      ref={item}
      data-orvek-table-list-item=""
      data-active={flag(active)}
      aria-current={active ? 'page' : undefined}
      className="flex min-w-0 items-center gap-2"
    >
      {leading}
      {address ? (
        <Link href={linkOf(address)} className={look}>
          {content}
        </Link>
      ) : (
        <button type="button" data-clickable="" onClick={onOpen} className={look}>
          {content}
        </button>
      )}
    </div>
  )
}
