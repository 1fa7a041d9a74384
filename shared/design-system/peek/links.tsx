import { OutboundLink } from '@quendal/design-system/links/outbound-link'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { isWebAddress } from '@quendal/kit/outbound'
import type { MouseEventHandler, ReactNode, SyntheticEvent } from 'react'
import { addressOf, hasScheme } from './address'

/** React hands a card's events on to whatever drew its trigger, a table row for instance. */
export const keepFromRow = (event: SyntheticEvent): void => event.stopPropagation()

interface LinkProps {
  href: string
  className?: string
  onClick?: MouseEventHandler<HTMLElement>
  children?: ReactNode
}

/** Through the host's link component, when it binds one and the address is the page's own. */
export function PageLink(props: LinkProps) {
  const { Link } = useOrvekDataTableHost()
  return Link && !hasScheme(props.href) ? <Link {...props} /> : <a {...props} />
}

export function PeekRowLink({ href, children }: LinkProps) {
  const Link = isWebAddress(href) ? OutboundLink : PageLink
  return (
    <Link href={href} className="orvek-peek-link" onClick={keepFromRow}>
      {children}
    </Link>
  )
}

/** A link in a new tab; the text alone when there is no address to follow. */
export function PeekOutboundLink({ href, children }: Partial<LinkProps>) {
  const address = addressOf(href)
  if (!address) return children
  return (
    <OutboundLink href={address} className="orvek-peek-link" onClick={keepFromRow}>
      {children}
    </OutboundLink>
  )
}
