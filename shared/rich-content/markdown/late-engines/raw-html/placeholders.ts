// In prose a name in angle brackets often stands for something: `<your-key>`, or the type in `vector<int>`. To a reader of
// HTML it is an unknown element, which would vanish.

import { isPlaceholder } from '@quendal/rich-content/tag-names'
import type { Nodes, Root, RootContent } from 'hast'
import { fromHtml } from 'hast-util-from-html'

const FIRST_TAG = /^\s*<([A-Za-z][^\s<>/]*)/
const LONE_CLOSING_TAG = /^\s*<\/([A-Za-z][^\s<>/]*)\s*>\s*$/

export const beginsWithPlaceholder = (html: string): boolean => isPlaceholder(FIRST_TAG.exec(html)?.[1] ?? 'a')

/** The HTML's elements, with the tags of placeholders as the text that they are. */
export function readWithPlaceholders(html: string): Root {
  // The reader drops a closing tag that stands alone.
  if (isPlaceholder(LONE_CLOSING_TAG.exec(html)?.[1] ?? 'a'))
    return { type: 'root', children: [{ type: 'text', value: html }] }

  const written = (place?: { start: { offset?: number }; end: { offset?: number } }): RootContent[] =>
    place ? [{ type: 'text', value: html.slice(place.start.offset, place.end.offset) }] : []
  function kept(node: Nodes): RootContent[] {
    if (node.type !== 'element') return node.type === 'root' ? node.children.flatMap(kept) : [node]
    // Inside of these the elements have names of their own.
    if (node.tagName === 'svg' || node.tagName === 'math') return [node]
    const children = node.children.flatMap(kept) as typeof node.children
    const place = isPlaceholder(node.tagName) ? node.data?.position : undefined
    return place ? [...written(place.opening), ...children, ...written(place.closing)] : [{ ...node, children }]
  }
  return { type: 'root', children: kept(fromHtml(html, { fragment: true, verbose: true })) }
}
