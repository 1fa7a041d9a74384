import { isTocMarker } from '@quendal/rich-content/page-breaks'
import type { Element, ElementContent } from 'hast'
import { elementNode, type MarkdownNode } from '../markdown-tree'
import { replaceMarkerLines } from './marker-lines'

/** A heading as the contents list it. */
export interface TocEntry {
  readonly id: string
  readonly depth: number
  readonly text: string
}

/** Deeper headings are no part of the contents. */
export const DEEPEST_TOC_HEADING = 4

/** Filled once all headings are known. */
export const tocElement = (): MarkdownNode => elementNode('orvekToc', 'orvek-toc', {})

/** `[toc]`, `\tableofcontents` and their like. */
export const tocMarkers = (tree: MarkdownNode, source: string): void =>
  replaceMarkerLines(tree, source, isTocMarker, tocElement)

const element = (tagName: string, properties: Element['properties'], children: ElementContent[]): Element => ({
  type: 'element',
  tagName,
  properties,
  children,
})

/** The contents as lists in lists, by the depth of their headings. */
export function tocList(entries: readonly TocEntry[]): Element {
  const outer = element('ol', { className: ['orvek-toc-list'] }, [])
  const levels = [{ list: outer, depth: Math.min(...entries.map(({ depth }) => depth)) }]
  for (const { id, depth, text } of entries) {
    while (levels.length > 1 && (levels.at(-1)?.depth ?? 0) > depth) levels.pop()
    let level = levels.at(-1) ?? { list: outer, depth }
    if (depth > level.depth) {
      const list = element('ol', {}, [])
      const lastItem = level.list.children.at(-1)
      const place = lastItem?.type === 'element' ? lastItem : level.list
      place.children.push(list)
      level = { list, depth }
      levels.push(level)
    }
    const link = element('a', { href: `#${id}` }, [{ type: 'text', value: text }])
    level.list.children.push(element('li', {}, [link]))
  }
  return outer
}
