import type { Nodes } from 'hast'

/** What an element says, without its markup. */
export const nodeText = (node: Nodes): string => {
  if (node.type === 'text') return node.value
  return 'children' in node ? node.children.map(nodeText).join('') : ''
}
