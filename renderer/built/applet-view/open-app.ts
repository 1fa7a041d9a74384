import type { OrganizationContext } from '@quendal/auth/organization'
import { openOutbound } from '@quendal/kit/outbound'
import { settings } from '@quendal/settings'
import type { PlaceLink } from '../applets/pages/links/place-link'
import { companySiteAddress } from '../site-model/on-website'
import { appletPlaceOf } from './applet-path'
import { goToApplet } from './navigation'

/** Opens a place that a framed page leads to: another applet here, and all that this page lacks on the web site. */
export const openAppFor =
  ({ snapshot }: Pick<OrganizationContext, 'snapshot'>) =>
  ({ href, companySite }: PlaceLink): void => {
    const slug = snapshot().organization?.slug
    if (appletPlaceOf(href)) void goToApplet(href)
    else openOutbound(companySite && slug ? companySiteAddress(slug, href) : new URL(href, settings.web))
  }

/** Opens an address that a row of a table leads to. It may also name this application's own place on the web site. */
export function goToAddress(address: string): void {
  const url = new URL(address, settings.web)
  const place = url.pathname + url.search
  if (url.origin === new URL(settings.web).origin && appletPlaceOf(place)) void goToApplet(place)
  else openOutbound(url)
}
