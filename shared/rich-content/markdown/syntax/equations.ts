import { elementNode, type MarkdownNode } from '../markdown-tree'

const LABEL = /\\label\s*\{([^{}]*)\}/g
const TAG = /\\tag\*?\s*\{([^{}]*)\}/

/** Writes other TeX into a formula. What becomes of it in the page stands beside its text, so both change. */
export function setTex(node: MarkdownNode, tex: string): void {
  node.value = tex
  const text = { type: 'text', value: tex }
  const classes = { className: ['language-math', 'math-display'] }
  const hChildren =
    node.type === 'math' ? [{ type: 'element', tagName: 'code', properties: classes, children: [text] }] : [text]
  node.data = { ...node.data, hChildren }
}

interface NumberedEquation {
  readonly label: string
  readonly number: string
  /** Stands before the formula, for links to find. */
  readonly anchor: MarkdownNode
}

/** Gives a labelled formula its number, unless it brings one. Nothing for one whose labels are empty. */
export function numberEquation(
  node: MarkdownNode,
  nextNumber: (label: string) => string,
): NumberedEquation | undefined {
  const tex = node.value ?? ''
  const labels = [...tex.matchAll(LABEL)].map(([, label = '']) => label.trim())
  if (labels.length === 0) return undefined
  const [label = ''] = labels
  const own = TAG.exec(tex)?.[1]
  const number = own ?? nextNumber(label)
  let isFirst = own === undefined
  const numbered = tex.replace(LABEL, () => {
    const tag = isFirst ? `\\tag{${number}}` : ''
    isFirst = false
    return tag
  })
  setTex(node, numbered)
  if (label === '') return undefined
  const className = ['orvek-eq-anchor', 'block', 'h-0']
  const anchor = elementNode('orvekEquationAnchor', 'span', {
    id: label,
    className,
    dataXrefLabel: `Equation (${number})`,
  })
  return { label, number, anchor }
}
