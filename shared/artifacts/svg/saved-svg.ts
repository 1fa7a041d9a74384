import { cleanDrawing } from '@quendal/diagrams/mermaid/drawing/clean'
import { withoutUnseenText } from '@quendal/kit/unseen-text'

/** By each of these a browser may run something, or ask another site for it. Nearly all pictures have none. */
const MAY_ASK = new RegExp(
  [
    '<!(?!--)',
    // In another encoding, a browser reads other words than stand here.
    String.raw`<\?(?!xml\s+version=["'][\d.]+["'](?:\s+encoding=["']utf-8["'])?(?:\s+standalone=["']\w+["'])?\s*\?>)`,
    // Any sign can be written as a number, or as a word that the file declares.
    '&(?!(?:amp|lt|gt|quot|apos);)',
    String.raw`\\`,
    String.raw`<[^\s<>]*script`,
    String.raw`\son\w+\s*=`,
    'http-equiv',
    String.raw`href(?!\s*=\s*["']#)`,
    String.raw`(?:src\w*|poster|background|action|\bdata)\s*=`,
    String.raw`url\((?!["']?#)`,
    '@import',
    String.raw`image-set\(`,
  ].join('|'),
  'i',
)

/**
 * The picture for a file. On the screen it can neither run anything nor load from other sites, but whoever opens the file in
 * a browser would let it do both.
 */
export function savedSvg(written: string): string {
  // No file keeps letters without a look, and the word around one may be "script".
  const svg = withoutUnseenText(written)
  if (!MAY_ASK.test(svg)) return svg
  const read = (text: string) => new DOMParser().parseFromString(text, 'text/html').querySelector('svg')
  const drawing = read(svg)
  if (!drawing) return ''
  // Its styles are kept by its id.
  drawing.id ||= 'drawing'
  const clean = read(cleanDrawing(drawing.outerHTML))
  return clean ? new XMLSerializer().serializeToString(clean) : ''
}
