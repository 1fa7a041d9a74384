import { FORMULA_VERSION, formulaStyles } from '@quendal/rich-content/late-engines/math/formula-styles'

/** In the sheet itself: a page in a frame, or saved as a file, has no folder to read them from. */
const FONTS: Readonly<Record<string, string>> = import.meta.glob('../../../node_modules/katex/dist/fonts/*.woff2', {
  query: '?inline',
  import: 'default',
  eager: true,
})

const MARKER = `/* KaTeX ${FORMULA_VERSION} */`

/** What typeset formulas need in a page of their own. A page that holds its first line already has it. */
export const mathStylesheet = `${MARKER}\n${formulaStyles(FONTS)}`

const FORMULA = /class="katex[" ]/

/** The page, with the sheet for formulas if it holds any. */
export function withMathStylesheet(html: string): string {
  if (!FORMULA.test(html) || html.includes(MARKER)) return html
  const style = `<style data-orvek-math>\n${mathStylesheet}\n</style>\n`
  const end = Math.max(html.search(/<\/head\s*>/i), 0)
  return html.slice(0, end) + style + html.slice(end)
}
