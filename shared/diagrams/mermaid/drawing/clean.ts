import { isScriptAddress } from '@quendal/kit/outbound'
import { sanitizeCss } from '@quendal/print/safe-html'
import { SITE_PREFIX } from '@quendal/print/safe-html/site-schema'
import { foreignImageHost } from '@quendal/rich-content/media/platform-addresses'
import { readHostCapability } from '@quendal/rich-content/store'
import DOMPurify from 'dompurify'

const ADDRESSES = ['href', 'xlink:href']
const PICTURES = ['image', 'feimage']
/** Also where letters are written as escapes. */
const LEADS_ELSEWHERE = /url\(\s*(?!["']?#)|image-set\(|\\/i

/** Whether what the attribute names may be loaded or opened. */
function mayStay(element: Element, address: string): boolean {
  const tag = element.localName.toLowerCase()
  if (tag === 'a') return !isScriptAddress(address)
  if (address.startsWith('#')) return true
  return PICTURES.includes(tag) && !foreignImageHost(address, readHostCapability('ownOrigins') ?? undefined)
}

function cleanAttributes(element: Element): void {
  for (const { name, value } of [...element.attributes]) {
    const refused = ADDRESSES.includes(name) ? !mayStay(element, value) : LEADS_ELSEWHERE.test(value)
    if (refused && !isOfWords(name)) element.removeAttribute(name)
  }
}

/** They hold what people wrote, and nothing reads them as styles. */
const isOfWords = (name: string): boolean => /^(?:data-|aria-|id$|class$)/.test(name)

/** Confines the styles to their drawing, by its id. Without an id they would reach the whole page, and are dropped. */
function cleanStyle(style: Element): void {
  const { id } = style.closest('svg[id]') ?? {}
  const text = id && /^[\w-]+$/.test(id) ? sanitizeCss(style.textContent, `#${id}`) : ''
  // `sanitizeCss` puts a prefix before ids, which the drawing itself doesn't get.
  style.textContent = /url\(\s*(?!["']?#)/i.test(text) ? '' : text.replaceAll(`#${SITE_PREFIX}`, '#')
}

function createPurifier() {
  // One of our own, since its hooks hold for all that it cleans.
  const purifier = DOMPurify(window)
  purifier.addHook('uponSanitizeElement', (node) => {
    if (node.nodeName.toLowerCase() === 'style') cleanStyle(node as Element)
  })
  purifier.addHook('afterSanitizeAttributes', cleanAttributes)
  return purifier
}

let purifier: ReturnType<typeof createPurifier> | undefined

/**
 * The drawing without anything that runs, asks another site, or reaches out of it. Texts that are drawn come from
 * anywhere, and may name pictures and styles.
 */
export function cleanDrawing(svg: string): string {
  purifier ??= createPurifier()
  return purifier.sanitize(svg, {
    USE_PROFILES: { svg: true, svgFilters: true },
    ADD_TAGS: ['style'],
    ADD_ATTR: ['xml:space', 'text-rendering'],
    FORBID_ATTR: ['target'],
  })
}
