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

/**
 * A formula can place its parts anywhere, also over other words and buttons of an answer. Some parts stand a little beside their
 * place in honest ones, such as what is crossed out.
 */
const KEPT_IN_PLACE = `
  .katex .base { clip-path: inset(-0.5em -1em) }
  .katex .orvek-scrolled { max-width: 100%; overflow: auto hidden; vertical-align: middle; clip-path: none }
  .katex-display { overflow: auto hidden; margin-block: 0.5em; padding-block: 0.5em }
  .katex-display .base { clip-path: none }
  .katex-display .tag { bottom: 0 }
`

/** Whoever copies or drags a line would take each formula of it along twice, and words that it only leaves room for. */
const COPIED_ONCE = `
  .katex .katex-mathml, .katex [style*="transparent"] { -webkit-user-select: none; user-select: none }
`

/** In any colour that a formula names, words can be told from the page, and from a box behind or before them. */
const COLORS_IN_SIGHT = `
  .katex [style*="--ink"] {
    color: light-dark(oklch(from var(--ink) min(l, 0.55) c h / 1), oklch(from var(--ink) max(l, 0.75) c h / 1));
  }
  .katex [style*="--ground"] {
    background: light-dark(oklch(from var(--ground) max(l, 0.9) c h / 0.5), oklch(from var(--ground) min(l, 0.4) c h / 0.5));
  }
`

/** A formula takes no line from the link around it, and can give its words any colour, or the look of a button. */
const SEEN_TO_BE_LINKED = `
  a .katex { border-bottom: 1px solid }
  a .katex * { background: none !important; border-color: currentColor !important; color: inherit !important }
`

export function addMathStyles(): void {
  if (typeof document === 'undefined') return
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(formulaStyles(FONTS) + KEPT_IN_PLACE + COPIED_ONCE + COLORS_IN_SIGHT + SEEN_TO_BE_LINKED)
  document.adoptedStyleSheets.push(sheet)
}
