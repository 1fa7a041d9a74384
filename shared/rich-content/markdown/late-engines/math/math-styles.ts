import { formulaStyles } from './formula-styles'

/** As addresses: a page that imported the library's style sheet itself would carry each font three times. */
const FONTS: Readonly<Record<string, string>> = import.meta.glob(
  '../../../../../node_modules/katex/dist/fonts/*.woff2',
  {
    query: '?url',
    import: 'default',
    eager: true,
  },
)

export function addMathStyles(): void {
  if (typeof document === 'undefined') return
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(formulaStyles(FONTS))
  document.adoptedStyleSheets.push(sheet)
}
