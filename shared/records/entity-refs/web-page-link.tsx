import type { TapTargetLinkComponent } from '@quendal/design-system/link-slot'
import { OutboundLink } from '@quendal/design-system/links/outbound-link'
import { webAddressOf } from './host'

/** A link to a page of the web site, such as that of a record. */
export const WebPageLink: TapTargetLinkComponent = ({ href, prefetch: _, ...props }) => (
  <OutboundLink {...props} href={webAddressOf(href)} />
)
