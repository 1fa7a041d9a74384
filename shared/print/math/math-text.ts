// Texts with formulas as HTML. The typesetter comes along, so whoever may do without it loads this module late.
import { escapeHtml } from '@quendal/kit/escape-html'
import { formulaHtml } from '@quendal/rich-content/late-engines/math/formula-html'
import { extractMath, MATH_PLACEHOLDER, onOneLine, withoutMathPlaceholders } from './formulas'

/** The formula as HTML, with MathML beside it. What can't be read is drawn as an error in its place. */
export function typesetTex(tex: string, display: boolean): string {
  try {
    return formulaHtml(tex, { display, drawsErrors: true }).replaceAll(/\r?\n/g, ' ')
  } catch {
    // Not the formula's fault by the typesetter's own rules, as when its braces are nested too deep for the stack.
    return `<span class="katex-error">${escapeHtml(tex)}</span>`
  }
}

/** The text as HTML, with its formulas typeset. */
export function mathTextHtml(text: string | null | undefined): string {
  const plain = withoutMathPlaceholders(text ?? '')
  const { text: rest, spans } = extractMath(plain)
  return escapeHtml(rest).replaceAll(MATH_PLACEHOLDER, (_, index: string) => {
    const span = spans[Number(index)]
    return span ? typesetTex(onOneLine(span.tex), span.display) : ''
  })
}
