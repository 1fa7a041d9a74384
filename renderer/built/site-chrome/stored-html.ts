import { isLinkTag, isSafeAddress } from '@quendal/code-runtime/stored-page'
import { isSiteAttribute } from '@quendal/code-runtime/stored-page/reserved-names'
import { isWebAddress } from '@quendal/kit/outbound'
import createPurifier, { type Config } from 'dompurify'
import { pictureAddress, pictureSet } from './addresses'
import { holdBack, isHeldBack, type Lets } from './css-loads'
import { loadsAnywhere } from './foreign-loads'

const CONFIG: Config = {
  // Its rules would hold for the whole page, and a frame would bring a page of its own.
  FORBID_TAGS: ['style', 'iframe', 'frame', 'frameset', 'object', 'embed', 'base', 'link', 'meta'],
  // What these open lies above everything, and so outside the page's own box.
  // Nor does another website learn what is in view.
  FORBID_ATTR: ['loading', 'popover', 'popovertarget', 'popovertargetaction', 'command', 'commandfor'],
  ADD_ATTR: ['target'],
}

const LINKS = ['href', 'xlink:href', 'cite', 'action', 'formaction']
const PICTURES = ['src', 'poster', 'background']
/** Attributes of drawings that are styles. */
const STYLES = ['clip-path', 'fill', 'filter', 'marker-end', 'marker-mid', 'marker-start', 'mask', 'stroke']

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

interface Loads {
  readonly assetOrigin?: string | undefined
  readonly lets?: Lets
  /** Is asked of what loads only where it is drawn. */
  readonly letsWhereDrawn?: Lets | undefined
}

/** What an attribute may hold here; null for nothing. */
function keptValue(tag: string, name: string, value: string, { assetOrigin, lets, letsWhereDrawn }: Loads) {
  if (isSiteAttribute(name)) return null
  const letsHere = loadsAnywhere(tag) ? lets : letsWhereDrawn
  if (LINKS.includes(name)) {
    // Drawings load what it names.
    if (letsWhereDrawn && name.endsWith('href') && !isLinkTag(tag) && !letsWhereDrawn(value)) return null
    return isSafeAddress(value) || isFromHere(value) ? value : null
  }
  if (PICTURES.includes(name)) return pictureAddress(value, assetOrigin, letsHere)
  if (name === 'srcset') return pictureSet(value, assetOrigin, lets)
  return letsWhereDrawn && STYLES.includes(name) && isHeldBack(value, letsWhereDrawn) ? null : value
}

/** The markup of a stored HTML page without anything that runs, and with the pictures of the web site. */
export function safeStoredHtml(html: string, loads: Loads = {}): string {
  const { letsWhereDrawn } = loads
  const purifier = createPurifier(window)
  purifier.addHook('uponSanitizeAttribute', ({ localName }, attribute) => {
    const kept = keptValue(localName, attribute.attrName, attribute.attrValue, loads)
    if (kept === null) attribute.keepAttr = false
    else attribute.attrValue = kept
  })
  purifier.addHook('afterSanitizeAttributes', (element) => {
    if (letsWhereDrawn && (element instanceof HTMLElement || element instanceof SVGElement))
      holdBack(element.style, letsWhereDrawn)
    makePlainLink(element)
    if (!element.hasAttribute('href')) return
    // Another target could name a window of the platform.
    if (element.getAttribute('target') !== '_blank') element.removeAttribute('target')
    if (isWebAddress(element.getAttribute('href') ?? '')) element.setAttribute('rel', 'noopener noreferrer')
  })
  return purifier.sanitize(html, CONFIG)
}
