import type { LabelledPart } from '../document-numbering'
import { type MarkdownNode, visitNodes } from '../markdown-tree'
import { setTex } from './equations'

const REFERENCE = /\\(eq)?ref\{([^{}]*)\}/g

/** References inside formulas, which the typesetter doesn't know. */
export const resolveRefsInMath = (tree: MarkdownNode, labels: ReadonlyMap<string, LabelledPart>): void =>
  visitNodes(tree, (node) => {
    if ((node.type !== 'math' && node.type !== 'inlineMath') || !node.value?.includes('ref{')) return
    const resolved = node.value.replace(REFERENCE, (_, eq: string | undefined, label: string) => {
      const display = labels.get(label.trim())?.display.replace(/^\((.*)\)$/, '$1') ?? '??'
      return `\\text{${eq ? `(${display})` : display}}`
    })
    if (resolved !== node.value) setTex(node, resolved)
  })
