import type { Processor } from 'unified'
import { elementNode, type MarkdownNode, plainTextOf, rewriteChildren } from '../markdown-tree'
import { addSyntaxExtension } from '../syntax-extensions'

const SLOT = /^\s*ORVEKREGIONSLOT(\d+)X\s*$/

/** Leaves places in a text for blocks that are drawn by others. Code and tables are among those, so none is read here. */
export function regionSlots(this: Processor) {
  addSyntaxExtension(this, { disable: { null: ['codeFenced', 'table'] } })
  return (tree: MarkdownNode): void =>
    rewriteChildren(tree, (node) => {
      const isText = node.type === 'paragraph' && node.children?.length === 1 && node.children[0]?.type === 'text'
      const slot = isText ? SLOT.exec(plainTextOf(node))?.[1] : undefined
      return slot === undefined ? undefined : [elementNode('orvekRegionSlot', 'orvek-region-slot', { dataSlot: slot })]
    })
}
