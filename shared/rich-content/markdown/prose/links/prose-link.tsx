import { OutboundLink } from '@quendal/design-system/links/outbound-link'
import { isOwnHost } from '@quendal/kit/outbound'
import { entityRefFromHref, hasEntityRefHost } from '@quendal/records/entity-refs'
import { Component, type ErrorInfo, memo, type ReactNode } from 'react'
import { HoverMenuLink } from './hover-menu-link'
import { OwnResourceLink } from './own-resource-link'
import { OwnSiteChip } from './own-site-chip'
import { ownSiteLink } from './own-site-link'

interface ProseLinkProps {
  href?: string
  children?: ReactNode
}

const LinkBody = memo(function LinkBody({ href, children }: ProseLinkProps) {
  if (!href || typeof href !== 'string') {
    return <span className="text-primary-ink">{children ?? 'Invalid Link'}</span>
  }
  const record = hasEntityRefHost() ? entityRefFromHref(href, isOwnHost) : undefined
  if (record) return <OwnResourceLink hit={record}>{children}</OwnResourceLink>
  const page = ownSiteLink(href)
  if (page) return <OwnSiteChip link={page}>{children}</OwnSiteChip>
  return <HoverMenuLink href={href}>{children}</HoverMenuLink>
})

/** A link of prose that leads to another page. One that can't be drawn in its own way is a plain link. */
export class ProseLink extends Component<ProseLinkProps, { hasFailed: boolean }> {
  override state = { hasFailed: false }

  static getDerivedStateFromError = () => ({ hasFailed: true })

  override componentDidCatch(error: unknown, info: ErrorInfo) {
    console.error('LinkComponent Error:', error, info)
  }

  override render() {
    const { href, children } = this.props
    if (!this.state.hasFailed) return <LinkBody href={href}>{children}</LinkBody>
    return (
      <OutboundLink href={href ?? '#'} className="text-primary-ink underline">
        {children ?? 'Link'}
      </OutboundLink>
    )
  }
}
