import { type MarkdownNode, plainTextOf, sourceOf } from '../markdown-tree'

const ENTITIES: Readonly<Record<string, string>> = { '&lt;': '<', '&gt;': '>', '&quot;': '"' }

function writtenText(node: MarkdownNode, source: string): string | undefined {
  const written = sourceOf(node, source)
  if (written !== undefined) return written.replace(/&(?:lt|gt|quot);/g, (entity) => ENTITIES[entity] ?? entity)
  if (node.type === 'html') return node.value
  return node.children?.every(({ type }) => type === 'text') ? plainTextOf(node) : undefined
}

/** Replaces each block on the text's top level that is nothing but such a line. */
export function replaceMarkerLines(
  tree: MarkdownNode,
  source: string,
  isMarker: (line: string) => boolean,
  replacement: () => MarkdownNode,
): void {
  tree.children = tree.children?.map((node) => {
    if (node.type !== 'html' && node.type !== 'paragraph') return node
    const text = writtenText(node, source)
    const isLine = text !== undefined && !text.trim().includes('\n') && isMarker(text)
    return isLine ? { ...replacement(), position: node.position } : node
  })
}
