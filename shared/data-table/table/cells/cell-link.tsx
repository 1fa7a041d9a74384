import { HostLink } from '@quendal/design-system/links'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import type { ReactNode } from 'react'

/** A link in a cell, as the application draws links. Its press isn't one on the row. */
export function CellLink({ href, children }: { href: string; children: ReactNode }) {
  const { Link = HostLink } = useOrvekDataTableHost()
  return (
    <Link
      href={href}
      className="focus-ring block min-w-0 rounded-xs hover:underline"
      onClick={(event) => event.stopPropagation()}
    >
      {children}
    </Link>
  )
}
