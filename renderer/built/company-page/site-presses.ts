import { openOutbound } from '@quendal/kit/outbound'
import type { MouseEvent } from 'react'
import { pagePlace } from '../page-history'
import { pressedAddress } from '../pressed-link'
import { linkTarget } from '../site-model/link-target'
import { SITE_ORIGIN } from '../site-model/site-path'

const HAS_ITS_START = /^(?:[/?#]|[\w+.-]*:)/

/**
 * The address from the top of the site, also where it is written from the page's own. The engine would count that from the
 * application's files: one press could put any app, in any organization of the person, in the place of the site.
 */
function fromTheTop(written: string): string {
  const url = HAS_ITS_START.test(written) ? null : URL.parse(written, SITE_ORIGIN + pagePlace())
  return url ? url.pathname + url.search + url.hash : written
}

/** Whether a link of the site leads out of the application. `onWebsite` are the pages that only the web site can show. */
export function opensBrowser(written: string, onWebsite: ReadonlySet<string>): boolean {
  const target = linkTarget(written)
  if (target?.to === 'page') return onWebsite.has(target.path)
  return target !== null || /^https?:/i.test(written)
}

/** Follows a link of the site. False leaves it to the browser. */
export function followSiteLink(written: string, go: (path: string) => void): boolean {
  const target = linkTarget(written)
  if (target?.to === 'page') go(target.path)
  if (target?.to === 'web-site') openOutbound(target.address)
  return target !== null
}

/** To be given every press in the site. Its pages take each other's place without a load. */
export function followSitePress(event: MouseEvent, go: (path: string) => void): void {
  const written = pressedAddress(event)
  if (written !== null && followSiteLink(fromTheTop(written), go)) event.preventDefault()
}
