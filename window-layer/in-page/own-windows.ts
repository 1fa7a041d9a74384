// Runs in the pages of apps, among their scripts. A frame of any site can open a window at a press in it, and the engine does not
// say who does so. So what a page opens goes by a link.
import { OPENING_EVENT } from '../wire/in-page'
import { isLocalAddress, OWN_SCHEME } from '../wire/own-scheme'

const isOwnPage = location.protocol === `${OWN_SCHEME}:`

/**
 * A framed site would lead the page around it to any place of its app. A link to one of our addresses the engine follows for our
 * own pages alone, and what a script opens there counts for nothing.
 */
const isForLink = (href: string, target: string) =>
  // Other names may be those of frames, which the page wants to have.
  isOwnPage ? isLocalAddress(href) : target === '_blank' && /^https?:/.test(href)

const { open } = window
window.open = (address = '', target = '_blank', features) => {
  const href = URL.parse(address, document.baseURI)?.href ?? ''
  if (isOwnPage) dispatchEvent(new CustomEvent(OPENING_EVENT, { detail: href }))
  if (String(address) === '' || !isForLink(href, target)) return open(address, target, features)
  // By its name a page is told from the sites that it frames, also where it would keep that to itself. No server hears it.
  Object.assign(document.createElement('a'), { href, target, referrerPolicy: 'origin' }).click()
  return null
}
