import { isSafeAddress } from '@quendal/code-runtime/stored-page'
import { isSiteAttribute } from '@quendal/code-runtime/stored-page/reserved-names'
import { isWebAddress } from '@quendal/kit/outbound'
import createPurifier, { type Config } from 'dompurify'
import { pictureAddress, pictureSet } from './addresses'

const CONFIG: Config = {
  // Its rules would hold for the whole page, and a frame would bring a page of its own.
  FORBID_TAGS: ['style', 'iframe', 'frame', 'frameset', 'object', 'embed', 'base', 'link', 'meta'],
  // What these open lies above everything, and so outside the page's own box.
  FORBID_ATTR: ['popover', 'popovertarget', 'popovertargetaction', 'command', 'commandfor'],
  ADD_ATTR: ['target'],
}

const LINKS = ['href', 'xlink:href', 'cite', 'action', 'formaction']
const PICTURES = ['src', 'poster', 'background']

/** An address that counts from the page's own, such as "prices". */
const isFromHere = (address: string) => /^(?![\w+.-]*:)[^/\\\s\p{Cc}][^\\\p{Cc}]*$/u.test(address)

const FORMULA = 'http://www.w3.org/1998/Math/MathML'

/** The engine would follow some links by itself, and count their addresses from the application's files. */
function makePlainLink(element: Element): void {
  if (element.namespaceURI === FORMULA) element.removeAttribute('href')
  const older = element.localName === 'a' ? element.getAttribute('xlink:href') : null
  if (older === null) return
  element.removeAttribute('xlink:href')
  if (!element.hasAttribute('href')) element.setAttribute('href', older)
}

/** What an attribute may hold here; null for nothing. */
function keptValue(name: string, value: string, assetOrigin?: string): string | null {
  if (isSiteAttribute(name)) return null
  if (LINKS.includes(name)) return isSafeAddress(value) || isFromHere(value) ? value : null
  if (PICTURES.includes(name)) return pictureAddress(value, assetOrigin)
  return name === 'srcset' ? pictureSet(value, assetOrigin) : value
}

/** The markup of a stored HTML page without anything that runs, and with the pictures of the web site. */
export function safeStoredHtml(html: string, assetOrigin?: string): string {
  const purifier = createPurifier(window)
  purifier.addHook('uponSanitizeAttribute', (_, attribute) => {
    const kept = keptValue(attribute.attrName, attribute.attrValue, assetOrigin)
    if (kept === null) attribute.keepAttr = false
    else attribute.attrValue = kept
  })
  purifier.addHook('afterSanitizeAttributes', (element) => {
    makePlainLink(element)
    if (!element.hasAttribute('href')) return
    // Another target could name a window of the platform.
    if (element.getAttribute('target') !== '_blank') element.removeAttribute('target')
    if (isWebAddress(element.getAttribute('href') ?? '')) element.setAttribute('rel', 'noopener noreferrer')
  })
  return purifier.sanitize(html, CONFIG)
}
