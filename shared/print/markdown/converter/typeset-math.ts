/*
 * Turns typeset formulas in HTML back into text. The HTML is parsed into a tree, each formula's
 * element gives way to what the caller writes for its TeX, and the changed tree is written out as
 * HTML again.
 */
import type { Element, ElementContent, Root } from 'hast'
import type { MathSpan } from '../../math/formulas'
import { parseHtml, writeHtml } from '../../safe-html'

const classesOf = ({ properties }: Element) => (Array.isArray(properties.className) ? properties.className : [])

const isTex = ({ tagName, properties }: Element) =>
  tagName === 'annotation' && properties.encoding === 'application/x-tex'

function texIn(parent: Element): string | undefined {
  for (const child of parent.children) {
    if (child.type !== 'element') continue
    const [text] = child.children
    if (isTex(child) && text?.type === 'text') return text.value
    const tex = texIn(child)
    if (tex !== undefined) return tex
  }
  return undefined
}

/** The HTML with a text in the place of each typeset formula, which carries its TeX along. */
export function replaceTypesetMath(html: string, write: (formula: MathSpan) => string): string {
  const visit = (parent: Root | Element): void => {
    parent.children = parent.children.map((child) => {
      if (child.type !== 'element') return child
      const display = classesOf(child).includes('katex-display')
      // KaTeX puts the `katex` element of a display formula inside the `katex-display` one. The
      // outer is met first and replaced whole; a visit to its children would report the formula as
      // inline. An element without TeX stays, and its children are visited.
      const tex = display || classesOf(child).includes('katex') ? texIn(child) : undefined
      if (tex !== undefined) return { type: 'text', value: write({ tex, display }) }
      visit(child)
      return child
    }) as ElementContent[]
  }
  const tree = parseHtml(html)
  visit(tree)
  return writeHtml(tree)
}
