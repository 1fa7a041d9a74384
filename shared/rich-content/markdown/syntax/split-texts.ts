import { type MarkdownNode, rewriteChildren, textNode } from '../markdown-tree'

interface FoundNode {
  readonly start: number
  readonly end: number
  readonly node: MarkdownNode
}

/** Puts nodes into the texts of a tree, wherever `find` sees what they are written as. */
export function splitTexts(
  tree: MarkdownNode,
  /** Every such text holds this sign. Others are passed over without a search. */
  sign: string,
  find: (text: string) => readonly FoundNode[],
  enters?: (node: MarkdownNode) => boolean,
): void {
  rewriteChildren(
    tree,
    ({ type, value = '' }) => {
      const found = type === 'text' && value.includes(sign) ? find(value) : []
      if (found.length === 0) return undefined
      let copied = 0
      const parts = found.flatMap(({ start, end, node }) => {
        const before = value.slice(copied, start)
        copied = end
        return before === '' ? [node] : [textNode(before), node]
      })
      return copied === value.length ? parts : [...parts, textNode(value.slice(copied))]
    },
    enters,
  )
}
