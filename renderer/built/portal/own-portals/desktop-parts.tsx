/*
 * Supplies the links, fields, badges and other parts with which the shared portal blocks are drawn
 * inside the app. A portal view puts its slug, its page link and its way to clear a search into
 * PortalLinksContext, and the link part reads them from there. The blocks thus need to know
 * nothing of where they stand. Two sets are exported: one for the portal's general blocks, and one
 * for its items, which reuses some parts of the first.
 */
import { Badge } from '@quendal/design-system/badge'
import { Button } from '@quendal/design-system/button'
import { ErrorNoticeBoundary } from '@quendal/design-system/errors'
import { BasicInput } from '@quendal/design-system/fields'
import { Skeleton } from '@quendal/design-system/loaders/skeleton'
import { clientLazy } from '@quendal/kit/lazy'
import { type ComponentProps, createContext, type MouseEvent, type ReactNode, use, useEffect, useRef } from 'react'
import { partArrived } from '../../pages-notice'
import { linkTarget } from '../../site-model/link-target'
import { ItemTable } from '../blocks/item-table'
import { KindItemList } from '../blocks/kind-item-list'
import type { ItemParts, PortalFiles, PortalLink } from '../blocks/parts'
import { portalPath } from '../portal-paths'
import { SetPasswordOnWebsite } from './on-website'
import { PortalSignOut } from './portal-sign-out'

interface PortalLinks {
  readonly slug: string
  /** Leads to a page of the company's site. */
  readonly link: PortalLink
  readonly clearSearch: () => void
}

/**
 * Null outside a portal view. DesktopLink then falls back to a plain anchor for addresses that do
 * not belong to the web site.
 */
export const PortalLinksContext = createContext<PortalLinks | null>(null)

/** A portal's own address shows all of it again; its records are pages of the platform's web site. */
function DesktopLink({ href, ...props }: ComponentProps<PortalLink>) {
  const host = use(PortalLinksContext)
  // This test must come before the one for the web site, because the portal's own address should
  // clear the search in place and not open a window. The comparison is exact, so a record's
  // address or one with a query goes on to the next step.
  if (host && href === portalPath(host.slug)) {
    const showAll = (event: MouseEvent) => {
      event.preventDefault()
      host.clearSearch()
    }
    return <a {...props} href={href} onClick={showAll} />
  }
  const target = linkTarget(href)
  if (target?.to === 'web-site') {
    // The title stands before the spread, so a caller can replace it. The address and target come
    // after and cannot be overridden.
    return <a title="Opens on the website" {...props} href={target.address} target="_blank" rel="noreferrer" />
  }
  return host ? <host.link {...props} href={href} /> : <a {...props} href={href} />
}

const FileNames: PortalFiles = ({ files, size }) => (
  <ul className={size === 'sm' ? 'text-callout text-muted-foreground' : 'text-body'}>
    {files.map(({ file_id, name }) => (
      <li key={file_id} className="wrap-anywhere">
        {name || 'File'}
      </li>
    ))}
  </ul>
)

/** A text field that starts anew when its default value changes, and keeps the keyboard while it does. */
function TextField({ defaultValue, ...props }: ComponentProps<typeof BasicInput> & { defaultValue: string }) {
  const field = useRef<HTMLInputElement>(null)
  // A new defaultValue alone does not replace what someone has typed, so the value is written to
  // the element. Mounting the field anew would also reset it, but would lose the focus. Other
  // renders leave the typed text alone, since the effect depends on the default value.
  useEffect(() => {
    if (field.current) field.current.value = defaultValue
  }, [defaultValue])
  return <BasicInput ref={field} {...props} defaultValue={defaultValue} />
}

export const desktopPortalParts = {
  link: DesktopLink,
  badge: ({ children }: { children: ReactNode }) => (
    <Badge variant="secondary" className="rounded-full">
      {children}
    </Badge>
  ),
  input: TextField,
  // The spread comes last, so a block can choose another variant than "outline".
  button: (props: ComponentProps<typeof Button>) => <Button variant="outline" data-tap-target="" {...props} />,
  files: FileNames,
  signOut: PortalSignOut,
  passwordSetter: SetPasswordOnWebsite,
  // Failures are reported from the web site alone.
  errorMenu: () => null,
}

const ChartPlaceholder = () => <Skeleton aria-busy="true" className="h-[180px] rounded-group" />

/**
 * The chart module is loaded on demand, with the placeholder in its place meanwhile. A static
 * import here would pull the chart library into this module's own bundle.
 */
const LazyChart = clientLazy(
  async () => {
    const part = await import('./chart-part')
    // Called after the import has succeeded; a failed import throws before this line.
    partArrived()
    return part
  },
  { loading: ChartPlaceholder },
)

export const desktopItemParts: ItemParts = {
  link: desktopPortalParts.link,
  badge: desktopPortalParts.badge,
  files: FileNames,
  errorMenu: desktopPortalParts.errorMenu,
  boundary: ({ what, children }) => <ErrorNoticeBoundary what={what}>{children}</ErrorNoticeBoundary>,
  chart: LazyChart,
  placedBlock: () => (
    <p role="status" data-portal-block-app="" className="text-muted-foreground">
      This place can't show this item here yet.
    </p>
  ),
  kindItem: KindItemList,
  itemTable: ItemTable,
}
