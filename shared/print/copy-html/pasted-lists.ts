// Lists in the shapes that survive a paste.
import type { Element, ElementContent } from 'hast'
import { elementsIn } from './table-widths'

const LISTS = ['ul', 'ol']

const isElement = (node: ElementContent | undefined): node is Element => node?.type === 'element'
const hasClass = ({ properties }: Element, name: string) =>
  Array.isArray(properties.className) && properties.className.includes(name)

/** The kinds of the lists within an item, each with how deep it stands. */
const innerKinds = (item: ElementContent, depth = 0): [number, string][] =>
  elementsIn(item, LISTS).flatMap((list) => [
    [depth, list.tagName],
    ...list.children.flatMap((inner) => innerKinds(inner, depth + 1)),
  ])

/**
 * LibreOffice has one kind of marker for all that stands equally deep in a list, so numbers would follow bullets as bullets. A
 * list that has both goes on as a new one, with the next number.
 */
function withOneKindAtEachDepth(list: Element): Element[] {
  const first = Number(list.properties.start ?? 1)
  const parts: Element[] = []
  let kinds = new Map<number, string>()
  for (const [index, item] of list.children.filter(isElement).entries()) {
    const own = innerKinds(item)
    const last = parts.at(-1)
    const goesOn = last && own.every(([depth, kind]) => (kinds.get(depth) ?? kind) === kind)
    if (goesOn) last.children.push(item)
    else {
      const start = list.tagName === 'ol' && index > 0 && { start: first + index }
      parts.push({ ...list, properties: { ...list.properties, ...start }, children: [item] })
      kinds = new Map()
    }
    for (const [depth, kind] of own) kinds.set(depth, kind)
  }
  return parts
}

const BLOCKS = ['p', 'ul', 'ol', 'pre', 'blockquote', 'div', 'hr']
const isBlock = (node: ElementContent) => isElement(node) && BLOCKS.includes(node.tagName)

/** A task has its box, and would get a bullet or a number before it. So each becomes a paragraph. */
function taskLines({ children }: Element): ElementContent[] {
  return children.filter(isElement).flatMap(({ properties, children: parts }) => {
    const end = parts.findIndex(isBlock)
    const words = end < 0 ? parts : parts.slice(0, end)
    const { dir } = properties
    return [
      { type: 'element', tagName: 'p', properties: { ...(dir && { dir }) }, children: words },
      ...parts.slice(words.length),
    ]
  })
}

const isTaskList = (list: Element) => list.children.filter(isElement).every((item) => hasClass(item, 'doc-task'))

/** The contents of a text, or of a part of it, with their lists as other programs take them. */
export function pastedLists(nodes: readonly ElementContent[], isInList = false): ElementContent[] {
  return nodes.flatMap((node): ElementContent[] => {
    if (!isElement(node)) return [node]
    const isList = LISTS.includes(node.tagName)
    const written = { ...node, children: pastedLists(node.children, isInList || isList) }
    if (!isList) return [written]
    if (isTaskList(node)) return taskLines(written)
    return isInList ? [written] : withOneKindAtEachDepth(written)
  })
}
