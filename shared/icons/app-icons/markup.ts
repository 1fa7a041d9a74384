import type { MarkSize } from './drawing'

export const SVG_NAMESPACE = 'http://www.w3.org/2000/svg'

/** In the order in which they are written. One whose value is undefined is left out. */
export type Attributes = Readonly<Record<string, string | number | undefined>>

/** Rounds the exact value, as `toFixed` does: 1.75 × 1.3 lies just under 2.275, and multiplying by 100 hides that. */
export function rounded(value: number, decimals: number): number {
  return Number(value.toFixed(decimals))
}

/** Every number in markup: the shortest decimal that reads back the same, without an exponent. */
export function numberText(value: number, decimals?: number): string {
  const written = decimals === undefined ? value : rounded(value, decimals)
  const text = String(written)
  if (!text.includes('e')) return text
  return written.toLocaleString('en-US', { useGrouping: false, maximumSignificantDigits: 21 })
}

/** The text without what would make an XML document invalid: half surrogate pairs and most control characters. */
export function xmlText(text: string): string {
  return text.toWellFormed().replace(/[^\t\n\r\u0020-\uFFFD\u{10000}-\u{10FFFF}]/gu, '')
}

export function esc(text: string): string {
  return xmlText(text).replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('"', '&quot;')
}

/** Values and content are written as they are: whatever comes from outside goes through `esc` first. */
export function element(name: string, attributes: Attributes, content?: string): string {
  const written = Object.entries(attributes)
    .map(([key, value]) =>
      value === undefined ? '' : ` ${key}="${typeof value === 'number' ? numberText(value) : value}"`,
    )
    .join('')
  return content === undefined ? `<${name}${written}/>` : `<${name}${written}>${content}</${name}>`
}

/** A mark without a name is decoration. */
export function nameAttributes(name: string | undefined): Attributes {
  return name ? { role: 'img', 'aria-label': esc(name) } : { 'aria-hidden': 'true' }
}

/** The attributes with which every mark's `svg` element begins. */
export function svgHead(size: MarkSize | undefined, name: string | undefined): Attributes {
  const side = typeof size === 'string' ? esc(size) || '1em' : size || '1em'
  return { xmlns: SVG_NAMESPACE, viewBox: '0 0 100 100', width: side, height: side, ...nameAttributes(name) }
}

export const SVG_ADDRESS_START = 'data:image/svg+xml;charset=utf-8,'

/** An address of the document that any image element takes. */
export function svgAddress(svg: string): string {
  return SVG_ADDRESS_START + encodeURIComponent(svg)
}
