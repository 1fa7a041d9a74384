import { type MarkdownNode, rewriteChildren, textNode } from '../markdown-tree'

/** A person who goes on in a new line means it so. */
export function lineBreaks() {
  return (tree: MarkdownNode): void =>
    rewriteChildren(tree, ({ type, value = '' }) => {
      if (type !== 'text' || !/[\r\n]/.test(value)) return undefined
      const lines = value.split(/\r\n|\n|\r/)
      return lines.flatMap((line, index) => [
        ...(index === 0 ? [] : [{ type: 'break' }]),
        ...(line === '' ? [] : [textNode(line)]),
      ])
    })
}
