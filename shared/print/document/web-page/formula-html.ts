import { escapeHtml } from '@quendal/kit/escape-html'
import { mathKey } from '../../math/formulas'
import type { RenderContext } from './render-context'

/** The typesetter keeps the TeX in them, and may leave a bare `<` there, which no XML file may hold. */
const DATA_ATTRIBUTES = /\sdata-[\w-]+="[^"]*"/g

/** A formula as MathML. One that couldn't be typeset shows its TeX. */
export function formulaHtml(
  tex: string,
  { display, isInline }: { readonly display: boolean; readonly isInline: boolean },
  { tree, xhtml, formulas }: RenderContext,
): string {
  const { mathml = '', error } = tree.math.get(mathKey(tex, display)) ?? {}
  if (mathml === '' || error !== undefined) {
    const sign = display ? '$$' : '$'
    return `<code class="doc-math-tex">${escapeHtml(sign + tex + sign)}</code>`
  }
  const written = formulas?.get(mathKey(tex, display)) ?? (xhtml ? mathml.replace(DATA_ATTRIBUTES, '') : mathml)
  const element = display && !isInline ? 'div' : 'span'
  return `<${element} class="${display ? 'doc-math-display' : 'doc-math'}">${written}</${element}>`
}
