// Code that prints writes a page of its own into an empty frame: `page.write('<h1>' + order.customer + '</h1>')`. As in the page
// around, the engine runs no script there that somebody has written into that order.
import type { PlainPrint } from '@quendal/kit/own-scripts'
import { safeHtmlIn } from './safe-html'

/** By these words alone a page prints itself and closes, as in `onload="window.print()"`, which the code has it do. */
const PRINTS = String.raw`(?:\b(?:addEventListener|close|focus|function|load|on(?:afterprint|load)|print|self|setTimeout|window|\d+)\b|[\s(){}.,;=>'])*`
const PRINTS_ITSELF = new RegExp(
  [
    String.raw`(?<=<script>)(?=[^<]*\bprint\b)${PRINTS}(?=<\/script>)`,
    String.raw`(?<=\bon(?:click|load)=["'])(?=[^"']*\bprint\b)${PRINTS}(?=["'])`,
  ].join('|'),
  'gi',
)

/** There are endless ways to have a page print itself, of which the engine runs the plain ones. */
function plainPrint(deeds: string, at: number, html: string): PlainPrint {
  if (html[at - 1] !== '>') return 'window.print()'
  return deeds.includes('load') ? 'onload = () => print()' : 'setTimeout(() => print(), 500)'
}

export const withPlainPrints = (html: unknown): string => String(html ?? '').replace(PRINTS_ITSELF, plainPrint)

export const safeDocument = (page: Document) => ({
  write: (...html: unknown[]) => page.write(...html.map(withPlainPrints)),
  writeln: (...html: unknown[]) => page.writeln(...html.map(withPlainPrints)),
})

export const safeRange = (range: Range) => ({
  createContextualFragment: (html: unknown) => range.createContextualFragment(safeHtmlIn('div', String(html ?? ''))),
})
