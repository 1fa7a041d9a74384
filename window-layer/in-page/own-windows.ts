// Runs in our own pages, among their scripts. A frame of any site can open a window at a press in it, and the engine does not say
// who does so: the site would lead the page around it to any place of its app. A link to one of our addresses the engine follows
// for our own pages alone, so they open theirs by links, and what a script opens there counts for nothing.
import { isLocalAddress, OWN_SCHEME } from '../wire/own-scheme'

if (location.protocol === `${OWN_SCHEME}:`) {
  const { open } = window
  window.open = (address = '', target = '_blank', features) => {
    const href = URL.parse(address, document.baseURI)?.href ?? ''
    if (String(address) === '' || !isLocalAddress(href)) return open(address, target, features)
    Object.assign(document.createElement('a'), { href, target }).click()
    return null
  }
}
