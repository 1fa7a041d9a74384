import { elementNode, type MarkdownNode, rewriteChildren, textNode } from '../markdown-tree'
import { splitTexts } from './split-texts'

const MARKER = /<orvekcite\s+n="(\d+)"\s*\/>/g

const cite = (n = '') => elementNode('orvekCite', 'orvek-cite', { dataN: n })

/** `<orvekcite n="3"/>`. The parser takes it for HTML, unless a repair has turned its signs into text. */
export function citationMarkers(tree: MarkdownNode): void {
  rewriteChildren(tree, ({ type, value = '' }) => {
    if (type !== 'html' || !value.startsWith('<orvekcite')) return undefined
    const isWhole = value.replace(MARKER, '').trim() === ''
    return isWhole ? [...value.matchAll(MARKER)].map(([, n]) => cite(n)) : [textNode(value)]
  })
  splitTexts(tree, '<orvekcite', (text) =>
    [...text.matchAll(MARKER)].map(({ 0: whole, 1: n, index }) => ({
      start: index,
      end: index + whole.length,
      node: cite(n),
    })),
  )
}
