import { isOutboundUrl, isScriptAddress } from '@quendal/kit/outbound'
import { STAND_IN_UNCONFIGURED, warnStandInOnce } from '../host-fallback'
import { getTapTargetLinkComponent, type TapTargetLinkProps } from '../link-slot'
import { OutboundLink } from './outbound-link'

/** A link that leads either to another site or, through the page's own link component, to one of its addresses. */
export function HostLink({ href, prefetch, ...props }: TapTargetLinkProps) {
  if (isScriptAddress(href)) return <a {...props} />
  if (isOutboundUrl(href)) return <OutboundLink {...props} href={href} />

  const Link = getTapTargetLinkComponent()
  if (Link) return <Link {...props} href={href} {...(prefetch !== undefined && { prefetch })} />

  warnStandInOnce(
    'host-link',
    "HostLink drew a plain <a>: register the app's link component once with setTapTargetLinkComponent() from @quendal/design-system/tap-target.",
  )
  return <a href={href} data-link-host={STAND_IN_UNCONFIGURED} {...props} />
}
