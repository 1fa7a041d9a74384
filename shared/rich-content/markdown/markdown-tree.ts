import type { Properties } from 'hast'
import type { Nodes, Root } from 'mdast'
import type { Position } from 'unist'

/**
 * A node of the markdown tree, as loose as the syntax passes need it: they turn any node into one of our own, which the
 * library's closed list of types doesn't know. What a node becomes in the page stands in its `data`.
 */
export interface MarkdownNode {
  type: string
  value?: string
  children?: MarkdownNode[]
  position?: Position
  data?: MarkdownNodeData
  /** Of a directive. */
  name?: string
  attributes?: Readonly<Record<string, string | null | undefined>> | null
  /** Of a link or picture. */
  url?: string
  title?: string | null
  alt?: string | null
  /** Of a definition or reference, as it is written and as it is compared. */
  label?: string | null
  identifier?: string
  /** Whether a reference names its definition behind its own words, which makes it `full`. */
  referenceType?: string
  /** Of a list, whose items a blank line parts. */
  spread?: boolean
  /** Of a heading. */
  depth?: number
  /** Of code. */
  lang?: string | null
  meta?: string | null
}

interface MarkdownNodeData {
  hName?: string
  hProperties?: Properties
  /** What a paragraph of a directive is marked with when it holds the words in its brackets. */
  directiveLabel?: boolean
  figure?: FigureRecord
  [further: string]: unknown
}

/** A figure or table that waits for its number. */
export interface FigureRecord {
  readonly kind: 'fig' | 'tbl'
  readonly caption: readonly MarkdownNode[]
  /** By which the text refers to it. */
  readonly id: string | null
}

export const asNode = (tree: Nodes): MarkdownNode => tree as MarkdownNode
export const asRoot = (tree: MarkdownNode): Root => tree as Root

export const textNode = (value: string): MarkdownNode => ({ type: 'text', value })

/** A node that becomes this element, whatever it was. */
export function elementNode(
  type: string,
  hName: string,
  hProperties: Properties,
  children: readonly MarkdownNode[] = [],
): MarkdownNode {
  return { type, data: { hName, hProperties }, children: [...children] }
}

/** All text in the node. */
export function plainTextOf(node: MarkdownNode): string {
  if (node.value !== undefined) return node.type === 'html' ? '' : node.value
  if (node.alt) return node.alt
  return (node.children ?? []).map(plainTextOf).join('')
}

/** What the node was written as; nothing for one that no text stands behind. */
export function sourceOf({ position }: MarkdownNode, source: string): string | undefined {
  const start = position?.start.offset
  const end = position?.end.offset
  return start === undefined || end === undefined ? undefined : source.slice(start, end)
}

export const isBlankText = ({ type, value = '' }: MarkdownNode): boolean => type === 'text' && value.trim() === ''

/** The node's only child that is more than white space; nothing when there are several. */
export function onlyChildOf(node: MarkdownNode): MarkdownNode | undefined {
  const filled = (node.children ?? []).filter((child) => !isBlankText(child))
  return filled.length === 1 ? filled[0] : undefined
}

/**
 * Puts other nodes in the place of each child, at any depth, children before their parents. What `rewrite` gives stands as
 * it is, at the child's place in the text unless it has its own; nothing leaves the child where it is.
 */
export function rewriteChildren(
  parent: MarkdownNode,
  rewrite: (node: MarkdownNode, parent: MarkdownNode) => readonly MarkdownNode[] | undefined,
  enters: (node: MarkdownNode) => boolean = () => true,
): void {
  if (!parent.children) return
  let changed: MarkdownNode[] | undefined
  for (const [index, child] of parent.children.entries()) {
    if (enters(child)) rewriteChildren(child, rewrite, enters)
    const other = rewrite(child, parent)
    if (other) changed ??= parent.children.slice(0, index)
    for (const node of other ?? []) node.position ??= child.position
    changed?.push(...(other ?? [child]))
  }
  if (changed) parent.children = changed
}

/** Each node below the given one, parents first. */
export function visitNodes(node: MarkdownNode, visit: (node: MarkdownNode, parent: MarkdownNode) => void): void {
  for (const child of node.children ?? []) {
    visit(child, node)
    visitNodes(child, visit)
  }
}

/** Neighbouring texts as one, so that rules see whole words. */
export function joinTexts(nodes: readonly MarkdownNode[]): MarkdownNode[] {
  const joined: MarkdownNode[] = []
  for (const node of nodes) {
    const last = joined.at(-1)
    if (node.type === 'text' && last?.type === 'text') {
      const position = last.position && node.position && { start: last.position.start, end: node.position.end }
      joined[joined.length - 1] = { type: 'text', value: (last.value ?? '') + (node.value ?? ''), position }
    } else joined.push(node)
  }
  return joined
}

/** A tree of its own for whoever changes it. Places in the text are shared, since nobody changes those. */
export function copyNode(node: MarkdownNode): MarkdownNode {
  const copy = { ...node }
  if (node.children) copy.children = node.children.map(copyNode)
  if (node.data) {
    copy.data = { ...node.data }
    if (node.data.hProperties) copy.data.hProperties = { ...node.data.hProperties }
  }
  return copy
}

/** Where a whole text stands. */
export function placeOf(text: string): Position {
  const lines = text.split(/\r\n|\n|\r/)
  const end = { line: lines.length, column: (lines.at(-1)?.length ?? 0) + 1, offset: text.length }
  return { start: { line: 1, column: 1, offset: 0 }, end }
}
