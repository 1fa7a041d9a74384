import type { Nodes, Root } from 'hast'
import { fromHtml } from 'hast-util-from-html'
import { toHtml } from 'hast-util-to-html'

/** The tree of a fragment, as an engine reads it that runs no scripts. */
export const parseHtml = (html: string): Root => fromHtml(html, { fragment: true })

/** All words of the node, in their order. */
export const textOfHtml = (node: Nodes): string =>
  node.type === 'text' ? node.value : 'children' in node ? node.children.map(textOfHtml).join('') : ''

/** An opening tag as the writer below leaves it: each value stands in double quotes. */
const TAG = /<[A-Za-z](?:[^">]|"[^"]*")*>/g

/**
 * The library leaves `<` in attributes as it is. An engine would read it as text too, but whoever looks for a tag in
 * the finished page would find one there.
 */
export const writeHtml = (tree: Nodes): string =>
  toHtml(tree, { characterReferences: { useNamedReferences: true } }).replaceAll(
    TAG,
    (tag) => `<${tag.slice(1).replaceAll('<', '&lt;')}`,
  )
