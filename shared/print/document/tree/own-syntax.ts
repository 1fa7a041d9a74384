// Callouts, columns, marks and the like are drawn on pages as frames and looks of their own. Here they become what a
// document is made of, so that each file shows them too.

import {
  type MarkdownNode,
  onlyChildOf,
  plainTextOf,
  rewriteChildren,
  textNode,
} from '@quendal/rich-content/markdown-tree'
import { admonitionsToDirectives } from '@quendal/rich-content/syntax/admonitions'
import type { CalloutType } from '@quendal/rich-content/syntax/callouts'
import { ownDirectives } from '@quendal/rich-content/syntax/directives'
import { applyInlineRules, MARK_RULES } from '@quendal/rich-content/syntax/inline-rules'
import { lengthenLayoutFences } from '@quendal/rich-content/syntax/layout-fences'
import type { PhrasingContent } from 'mdast'

interface MarkedWords {
  type: 'highlight' | 'superscript' | 'subscript'
  children: PhrasingContent[]
}

declare module 'mdast' {
  interface PhrasingContentMap {
    markedWords: MarkedWords
  }
  interface BlockquoteData {
    callout?: CalloutType
  }
}

type Rewrite = (node: MarkdownNode) => readonly MarkdownNode[]

const inner: Rewrite = ({ children = [] }) => children

const partOf = ({ children = [] }: MarkdownNode, type: string): readonly MarkdownNode[] =>
  children.find((child) => child.type === type)?.children ?? []

const titleLine = (words: readonly MarkdownNode[]): MarkdownNode => ({
  type: 'paragraph',
  children: [{ type: 'strong', children: [...words] }],
})

const marked =
  (type: MarkedWords['type']): Rewrite =>
  ({ children = [] }) => [{ type, children }]

/** By the element that a page would draw. Its words are all that is left of any other one. */
const INLINE_ELEMENTS: Readonly<Record<string, Rewrite>> = {
  mark: marked('highlight'),
  sup: marked('superscript'),
  sub: marked('subscript'),
  kbd: (node) => [{ type: 'inlineCode', value: plainTextOf(node) }],
}

/** The caption as documents write it: beside a table, and in the place of a picture's description. */
function figure(node: MarkdownNode): readonly MarkdownNode[] {
  const { children = [], data } = node
  const { kind, caption = [], id = null } = data?.figure ?? {}
  const [only, ...others] = children
  const mark = id === null ? '' : ` {#${kind}:${id.replace(`${kind}:`, '')}}`
  if (kind === 'tbl' && only?.type === 'table' && others.length === 0) {
    return [{ type: 'paragraph', children: [textNode('Table: '), ...caption, textNode(mark)] }, only]
  }
  const picture = only?.type === 'paragraph' && others.length === 0 ? onlyChildOf(only) : undefined
  if (kind === 'fig' && picture?.type === 'image') {
    const alt = caption.map(plainTextOf).join('') || picture.alt
    return [{ type: 'paragraph', children: [{ ...picture, alt }, ...(mark ? [textNode(mark)] : [])] }]
  }
  return caption.length === 0 ? children : [...children, titleLine(caption)]
}

const REWRITES: Readonly<Record<string, Rewrite>> = {
  orvekCallout(node) {
    const title = node.children?.find(({ type }) => type === 'orvekCalloutTitle')
    const words = title ? partOf(title, 'orvekCalloutWords') : []
    const callout = node.data?.hProperties?.dataCallout
    return [
      { type: 'blockquote', data: { callout }, children: [titleLine(words), ...partOf(node, 'orvekCalloutBody')] },
    ]
  },
  orvekDetails: (node) => [titleLine(partOf(node, 'orvekSummary')), ...partOf(node, 'orvekDetailsBody')],
  orvekAside: ({ children }) => [{ type: 'blockquote', children }],
  orvekColumns: inner,
  orvekColumn: inner,
  orvekTabs: inner,
  orvekTab({ children = [], data }) {
    const label = String(data?.hProperties?.dataLabel ?? '')
    return label === '' ? children : [titleLine([textNode(label)]), ...children]
  },
  orvekDirective: inner,
  orvekFigure: figure,
  orvekToc: () => [{ type: 'html', value: '<!--orvek:toc-->' }],
  orvekInline: (node) => (INLINE_ELEMENTS[node.data?.hName ?? ''] ?? inner)(node),
  orvekMark: marked('highlight'),
  orvekSup: marked('superscript'),
  orvekSub: marked('subscript'),
  defList: inner,
  defListTerm: ({ children = [] }) => [titleLine(children)],
  defListDescription: inner,
}

/** The text as the parser must read it to find all directives. */
export const withWholeDirectives = (text: string): string => lengthenLayoutFences(admonitionsToDirectives(text))

const NO_LABELS = new Map<string, never>()

/** Rewrites a tree that was parsed from this text. */
export function asDocumentSyntax(tree: MarkdownNode, source: string): void {
  ownDirectives(tree, source)
  // A document has notes and references of its own, so of the rules for words only those for looks are used.
  applyInlineRules(tree, { labels: NO_LABELS, footnotes: new Set(), rules: MARK_RULES })
  rewriteChildren(tree, (node) => REWRITES[node.type]?.(node))
}
