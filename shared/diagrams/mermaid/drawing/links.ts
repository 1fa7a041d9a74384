import { isOwnHost, isWebAddress, openOutbound } from '@quendal/kit/outbound'
import { entityRefFromHref, webAddressOf } from '@quendal/records/entity-refs'
import { askToOpen } from '@quendal/rich-content/html/ask-to-open'

const MENU_BUTTON = 2

/** To be given each press in a drawing, with any button: its links open outside, and never lead the page itself away. */
export function drawingLinkOpener() {
  const agreed = new Set<string>()
  return (event: MouseEvent): void => {
    if (event.button === MENU_BUTTON) return
    const link = event.target instanceof Element ? event.target.closest('svg a') : null
    if (!link) return
    const address = link.getAttribute('href') ?? link.getAttribute('xlink:href')
    const isPrevented = event.defaultPrevented
    event.preventDefault()
    if (!address || address.startsWith('#') || isPrevented) return
    const record = entityRefFromHref(address, isOwnHost)
    const target = webAddressOf(record?.href ?? address)
    // A box with a link looks like any other, and a double press fits the drawing to its frame. On the platform's own sites too,
    // anybody can publish pages that tell by which address one came. A browser reads "https:away.example" as one of the web.
    if (!record && isWebAddress(URL.parse(target)?.href ?? '')) void askToOpen(target, agreed)
    else openOutbound(target)
  }
}
