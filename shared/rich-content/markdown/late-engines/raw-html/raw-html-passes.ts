// Loaded by itself, once a text holds HTML.

import { ownValue } from '@quendal/kit/own-value'
import { BASIC_HTML_TAGS } from '@quendal/rich-content/tag-names'
import type { Element, ElementContent, Nodes, Root, RootContent } from 'hast'
import { fromHtml } from 'hast-util-from-html'
import { sanitize } from 'hast-util-sanitize'
import type { Position } from 'unist'
import { KEY_LOOK, MARK_LOOK } from '../../syntax/looks'
import { beginsWithPlaceholder, readWithPlaceholders } from './placeholders'
import { RAW_HTML_SCHEMA } from './raw-html-schema'

interface Reading {
  /** Within a drawing or formula each name has a meaning of its own. */
  read(html: string, isForeign?: boolean): Root
  /** Whether markdown between two tags of this name becomes the content of their element. */
  mayFold(name: string): boolean
  /** Whether what stands between two tags of this name goes with them. */
  drops(name: string): boolean
}

const VOID_TAGS = new Set(['br', 'hr', 'img', 'col'])
const OPENING_TAG = /^<([A-Za-z][\w-]*)(?:\s[^<>]*)?>/
const CLOSING_TAG = /^<\/([A-Za-z][\w-]*)\s*>$/

const readFragment = (html: string) => fromHtml(html, { fragment: true })

/** Its places count in the HTML alone. In the text, all of it stands where that does. */
function moveTo(position: Position | undefined, node: Nodes): void {
  node.position = position
  if ('children' in node) for (const child of node.children) moveTo(position, child)
}

const SAFE: Reading = {
  read(html, isForeign = false) {
    const safe = sanitize(isForeign ? readFragment(html) : readWithPlaceholders(html), RAW_HTML_SCHEMA)
    return safe.type === 'root' ? safe : { type: 'root', children: safe.type === 'doctype' ? [] : [safe] }
  },
  mayFold: (name) => BASIC_HTML_TAGS.has(name) && !VOID_TAGS.has(name),
  drops: (name) => RAW_HTML_SCHEMA.strip.includes(name),
}

const WHOLE: Reading = { read: readFragment, mayFold: (name) => !VOID_TAGS.has(name), drops: () => false }

/** These elements of HTML look like those of our own syntax that mean the same. */
const LOOKS: Readonly<Record<string, readonly string[]>> = { kbd: KEY_LOOK, mark: MARK_LOOK }

/** Also marks a table as one that is drawn plainly, since no markdown stands behind it. */
function addLooks(node: Nodes): void {
  if (node.type === 'element') {
    if (node.tagName === 'table') {
      node.data = Object.assign(node.data ?? { position: {} }, { orvekRawHtmlTable: true })
    }
    const look = ownValue(LOOKS, node.tagName)
    if (look) node.properties.className ??= [...look]
  }
  if ('children' in node) node.children.forEach(addLooks)
}

const trimmed = (node: RootContent) => (node.type === 'raw' ? node.value.trim() : '')

/** The element that the HTML opens and leaves open, with what it may hold already, as in `<details><summary>More</summary>`. */
function openedBy(html: string): string | undefined {
  const [tag, name] = OPENING_TAG.exec(html) ?? []
  if (tag === undefined || name === undefined || tag.length === html.length) return name?.toLowerCase()
  const count = (start: string) => html.toLowerCase().split(start + name.toLowerCase()).length - 1
  return count('<') - count('</') === 1 ? name.toLowerCase() : undefined
}

/** For each opening tag that stands alone, where its closing one does. */
function findPairs(nodes: readonly RootContent[], { mayFold, drops }: Reading): Map<number, number> {
  const pairs = new Map<number, number>()
  const open = new Map<string, number[]>()
  for (const [index, node] of nodes.entries()) {
    const tag = trimmed(node)
    if (tag === '') continue
    const opened = openedBy(tag)
    if (opened !== undefined && (mayFold(opened) || drops(opened))) {
      const openers = open.get(opened)
      if (openers) openers.push(index)
      else open.set(opened, [index])
    }
    const opener = open.get(CLOSING_TAG.exec(tag)?.[1]?.toLowerCase() ?? '')?.pop()
    if (opener !== undefined) pairs.set(opener, index)
  }
  return pairs
}

/** Where drawings and formulas stand, whose elements have names of their own. */
function findForeign(nodes: readonly RootContent[]): ReadonlySet<number> {
  const found = new Set<number>()
  let open: string | undefined
  for (const [index, node] of nodes.entries()) {
    const tag = trimmed(node)
    open ??= /^<(svg|math)[\s>]/i.exec(tag)?.[1]?.toLowerCase()
    if (open !== undefined) found.add(index)
    if (CLOSING_TAG.exec(tag)?.[1]?.toLowerCase() === open) open = undefined
  }
  return found
}

/** The element that two tags make, still empty; nothing when they don't make exactly one. */
function elementOf(openingTag: string, name: string, { read }: Reading): Element | undefined {
  const [element, ...others] = read(`${openingTag}</${name}>`).children
  return element?.type === 'element' && element.tagName === name && others.length === 0 ? element : undefined
}

/** Reads all HTML below the node. Markdown between an opening and a closing tag becomes the content of their element. */
function readBelow(parent: Root | Element, reading: Reading): void {
  const { children } = parent
  if (!children.some((child) => child.type === 'raw')) {
    for (const child of children) if (child.type === 'element') readBelow(child, reading)
    return
  }
  const pairs = findPairs(children, reading)
  const foreign = findForeign(children)

  function readRange(start: number, end: number): RootContent[] {
    const result: RootContent[] = []
    for (let index = start; index < end; index++) {
      const child = children[index]
      if (!child) continue
      const closer = pairs.get(index) ?? end
      const name = closer < end ? (openedBy(trimmed(child)) ?? '') : ''
      if (closer < end && reading.drops(name)) {
        index = closer
        continue
      }
      const element = closer < end ? elementOf(trimmed(child), name, reading) : undefined
      if (element) {
        moveTo(child.position, element)
        addLooks(element)
        element.children = [...element.children, ...(readRange(index + 1, closer) as ElementContent[])]
        result.push(element)
        index = closer
      } else if (child.type === 'raw') {
        const fragment = reading.read(child.value, foreign.has(index))
        moveTo(child.position, fragment)
        addLooks(fragment)
        if (parent.type === 'root' && beginsWithPlaceholder(child.value)) {
          const words = fragment.children as ElementContent[]
          result.push({ type: 'element', tagName: 'p', properties: {}, children: words })
          // One by one: a long list can't be handed over as arguments.
        } else for (const node of fragment.children) result.push(node)
      } else {
        if (child.type === 'element') readBelow(child, reading)
        result.push(child)
      }
    }
    return result
  }
  parent.children = readRange(0, children.length) as ElementContent[]
}

const passes = {
  safe: (tree: Root) => readBelow(tree, SAFE),
  whole: (tree: Root) => readBelow(tree, WHOLE),
}

export default passes
