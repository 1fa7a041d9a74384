/*
 * Takes a site's tree, already cleaned by a schema, and changes in place what a schema can't
 * judge: style text, addresses, paints, and the types of buttons and inputs. A first walk collects
 * the fonts from the `style` elements, then a second one rewrites the elements from the top down
 * with that shared set. Whether an element stands in an `svg` is handed down, since other rules
 * hold there.
 */
import type { Element, Root } from 'hast'
import { piecesOf } from './site-css/css-text'
import {
  addressIn,
  type FontContext,
  LONGEST_DECLARATION,
  sanitizeDeclarations,
  withPrefixedFragments,
} from './site-css/declarations'
import { type CssNotice, fontFamiliesOf, SITE_SCOPE, sanitizeCss } from './site-css/sanitize-css'
import { SITE_PREFIX } from './site-schema'

interface SitePass {
  readonly scope: string
  readonly fonts: FontContext
  readonly onNotice?: CssNotice | undefined
}

const PAINTS = ['fill', 'stroke', 'clipPath', 'mask']
const TARGETS = ['_blank', '_self', '_parent', '_top']
const SENDING_INPUTS = ['submit', 'reset', 'image', 'file', 'password', 'hidden']
/**
 * Searched for anywhere in the text, not just at its start, because `srcset` can list several
 * addresses.
 */
const FOREIGN_PICTURE = /(?:java|vb)script:|data:(?!image\/)/i

/**
 * Only direct text children count; elements inside the `style` are passed over and vanish when its
 * children are replaced.
 */
const textOf = ({ children }: Element) => children.map((child) => (child.type === 'text' ? child.value : '')).join('')

/** The paint, if it leads nowhere but into the drawing itself. */
function keptPaint(paint: string): string | undefined {
  if (paint.length > LONGEST_DECLARATION) return undefined
  if (!/url\(/i.test(paint)) return paint
  // `url(#a)` becomes `url(#site-a)`, and one outer address refuses the whole paint. A piece that
  // isn't an address counts as `#`, so a broken `url(` needs the second check to be refused.
  const isInside = piecesOf(paint).every(
    (piece) => (addressIn(piece) ?? '#').startsWith('#') && !/^url\($/i.test(piece),
  )
  return isInside ? withPrefixedFragments(paint) : undefined
}

const REWRITES: Readonly<Record<string, (properties: Element['properties']) => void>> = {
  a(properties) {
    const { href, target } = properties
    // The length keeps a lone `#`, the top of the page, as it is.
    if (typeof href === 'string' && href.length > 1 && href.startsWith('#')) {
      properties.href = `#${SITE_PREFIX}${href.slice(1)}`
    }
    if (target !== undefined && !TARGETS.includes(String(target))) delete properties.target
    if (target === '_blank') properties.rel = ['noopener', 'noreferrer']
  },
  // A button without a type, or with one that the engine doesn't know, sends its form.
  button(properties) {
    if (String(properties.type).toLowerCase() !== 'button') properties.type = 'button'
  },
  input(properties) {
    if (SENDING_INPUTS.includes(String(properties.type).toLowerCase())) properties.type = 'text'
  },
}

function cleanAttributes({ tagName, properties }: Element, inDrawing: boolean, { fonts }: SitePass): void {
  const { style, src, srcSet } = properties
  if (style !== undefined) {
    const kept = sanitizeDeclarations(String(style), fonts)
    if (kept) properties.style = kept
    else delete properties.style
  }
  if (inDrawing) {
    for (const name of PAINTS) {
      const paint = properties[name]
      const kept = paint === undefined ? undefined : keptPaint(String(paint))
      if (kept === undefined) delete properties[name]
      else properties[name] = kept
    }
  }
  // A missing `src` becomes the text `undefined`, which doesn't match, so no check for it is
  // needed.
  if (tagName !== 'img' && /^data:/i.test(String(src))) delete properties.src
  if (FOREIGN_PICTURE.test(String(srcSet))) delete properties.srcSet
  REWRITES[tagName]?.(properties)
}

const isIn = (element: Element, drawing: boolean) => drawing || element.tagName === 'svg'

/**
 * In a drawing, `style` elements are removed rather than cleaned. Elsewhere their children are
 * replaced by a single cleaned text. The filtered list is put back at the end, when the children
 * have been visited.
 */
function visit(parent: Root | Element, inDrawing: boolean, pass: SitePass): void {
  const children = parent.children.filter(
    (child) => !(inDrawing && child.type === 'element' && child.tagName === 'style'),
  )
  for (const child of children) {
    if (child.type !== 'element') continue
    if (child.tagName === 'style') {
      const { scope, fonts, onNotice } = pass
      child.children = [{ type: 'text', value: sanitizeCss(textOf(child), scope, fonts.families, onNotice) }]
    }
    cleanAttributes(child, isIn(child, inDrawing), pass)
    visit(child, isIn(child, inDrawing), pass)
  }
  parent.children = children as Element['children']
}

/**
 * Skips drawings because their `style` elements are removed, so a font named there would never be
 * brought along.
 */
function collectFonts(parent: Root | Element, families: Set<string>): void {
  for (const child of parent.children) {
    if (child.type !== 'element' || child.tagName === 'svg') continue
    if (child.tagName === 'style') for (const family of fontFamiliesOf(textOf(child))) families.add(family)
    collectFonts(child, families)
  }
}

/** Goes over the cleaned HTML of a site, in place: its styles, addresses and buttons reach nothing outside it. */
export function sitePass(tree: Root, scope: string = SITE_SCOPE, onNotice?: CssNotice): void {
  // Must be complete before `visit` starts: a `style` element or attribute may use a font that
  // only a later `style` element declares, and would otherwise keep the name without the prefix.
  const families = new Set<string>()
  collectFonts(tree, families)
  visit(tree, false, { scope, fonts: { families, renaming: true }, onNotice })
}
