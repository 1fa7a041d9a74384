import type { Element, ElementContent, Nodes, Root, RootContent } from 'hast'
import type { ParseFile } from '../late-engines/parse-data'
import type { MarkupKind } from '../markup-drawer'

const KINDS: readonly { kind: MarkupKind; opener: RegExp; closer: RegExp }[] = [
  { kind: 'svg', opener: /^\s*<svg[\s>/]/i, closer: /<\/svg\s*>/gi },
  { kind: 'html', opener: /^\s*(?:<!doctype html|<html[\s>])/i, closer: /<\/html\s*>/gi },
]

const textOf = (node: Nodes): string => {
  if ('value' in node) return node.value
  return 'children' in node ? node.children.map(textOf).join('') : ''
}

/** Where the closing tag ends; -1 when there is none. */
function closerEnd(text: string, closer: RegExp): number {
  closer.lastIndex = 0
  return closer.test(text) ? closer.lastIndex : -1
}

interface FoundRoot {
  readonly element: Element
  readonly lastIndex: number
  /** What the last node says behind the closing tag. */
  readonly rest: string
}

function rootAt(children: readonly RootContent[], start: number, source: string): FoundRoot | undefined {
  const first = children[start]
  const found = first?.type === 'raw' ? KINDS.find(({ opener }) => opener.test(first.value)) : undefined
  if (first?.type !== 'raw' || !found) return undefined
  const { kind, opener, closer } = found
  let end = closerEnd(first.value, closer)
  let lastIndex = start
  for (let index = start + 1, depth = 0; end === -1 && index < children.length; index++) {
    const node = children[index]
    lastIndex = index
    if (node?.type !== 'raw') continue
    const close = closerEnd(node.value, closer)
    if (opener.test(node.value) && close === -1) depth++
    else if (close !== -1 && depth > 0) depth--
    else if (close !== -1) end = close
  }
  const last = children[lastIndex]
  const lastText = last ? textOf(last) : ''
  const isComplete = end !== -1
  const from = first.position?.start.offset
  const lastStart = last?.position?.start.offset
  const to = isComplete && lastStart !== undefined ? lastStart + end : last?.position?.end.offset
  const joined = children.slice(start, lastIndex).map(textOf).join('') + lastText.slice(0, isComplete ? end : undefined)
  // In a quote or a list the source also holds the marks and blanks that begin each line there.
  const isInSource = children.slice(start, lastIndex + 1).every((node) => {
    const [nodeStart, nodeEnd] = [node.position?.start.offset, node.position?.end.offset]
    return node.type !== 'raw' || nodeStart === undefined || source.slice(nodeStart, nodeEnd) === node.value
  })
  const written = isInSource && from !== undefined && to !== undefined ? source.slice(from, to) : joined
  const properties = { dataRoot: kind, dataSource: written.trim(), dataComplete: String(isComplete) }
  const lastEnd = last?.position?.end
  const position = first.position &&
    lastEnd && { start: first.position.start, end: isInSource ? { ...lastEnd, offset: to } : lastEnd }
  return {
    element: { type: 'element', tagName: 'orvek-markup-root', properties, children: [], position },
    lastIndex,
    rest: isComplete ? lastText.slice(end) : '',
  }
}

/** Whether any root was found. */
function findRoots(parent: Root | Element, source: string): boolean {
  let found = false
  if (parent.children.some(({ type }) => type === 'raw')) {
    const children: RootContent[] = [...parent.children]
    const result: RootContent[] = []
    for (let index = 0; index < children.length; index++) {
      const root = rootAt(children, index, source)
      const child = children[index]
      if (!root) {
        if (child) result.push(child)
        continue
      }
      found = true
      result.push(root.element)
      index = root.lastIndex
      if (root.rest.trim() !== '') {
        children[index] = { type: 'raw', value: root.rest }
        index--
      }
    }
    parent.children = result as ElementContent[]
  }
  for (const child of parent.children) if (child.type === 'element') found = findRoots(child, source) || found
  return found
}

const isRoot = (node: RootContent) => node.type === 'element' && node.tagName === 'orvek-markup-root'

/** A paragraph can't hold a drawing, so the drawing stands between its pieces. */
function splitParagraphs(parent: Root | Element): void {
  parent.children = parent.children.flatMap((child): RootContent[] => {
    if (child.type !== 'element') return [child]
    splitParagraphs(child)
    if (child.tagName !== 'p' || !child.children.some(isRoot)) return [child]
    const pieces: RootContent[] = []
    let run: ElementContent[] = []
    const endRun = () => {
      if (run.some((node) => node.type !== 'text' || node.value.trim() !== '')) pieces.push({ ...child, children: run })
      run = []
    }
    for (const node of child.children) {
      if (isRoot(node)) {
        endRun()
        pieces.push(node)
      } else run.push(node)
    }
    endRun()
    return pieces
  }) as ElementContent[]
}

/** Whole drawings and pages that stand in a text. They are drawn by the surface, or shown as their source. */
export function markupRoots() {
  return (tree: Root, file: ParseFile & { readonly value: unknown }): void => {
    if (findRoots(tree, String(file.value))) splitParagraphs(tree)
  }
}
