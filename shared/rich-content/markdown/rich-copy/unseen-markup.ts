import { isIslandTag, isKnownHtmlTag } from '@quendal/rich-content/tag-names'
import type { Element, Nodes } from 'hast'
import { fromHtml } from 'hast-util-from-html'
import { sanitize } from 'hast-util-sanitize'
import { RAW_HTML_SCHEMA } from '../late-engines/raw-html/raw-html-schema'
import { between, type Place, placeOf } from './places'

/** Attributes that people read, or that lead somewhere. The value of any other one is a single word. */
const WITH_WORDS = new Set(['alt', 'src', 'href'])

const isSeen = (name: string, value: unknown) => name !== 'title' && (WITH_WORDS.has(name) || !/\s/.test(String(value)))

const isDropped = (name: string) => RAW_HTML_SCHEMA.strip.includes(name.toLowerCase())

/** Tags that say nothing but their name. */
const PLAIN_TAG = /<\/?([A-Za-z][\w-]*)\s*\/?>/g

/** Where the HTML says what answers don't show: in comments, attributes and elements that they leave out. */
export function unseenInMarkup(html: string): Place[] {
  const seen: Place[] = []
  const dropped: Place[] = []

  function seeTags({ tagName, data, properties }: Element, isForeign: boolean): void {
    const { opening, closing, properties: attributes = {} } = data?.position ?? {}
    const { start, end } = placeOf({ position: opening })
    // It stands for something, and shows as it is written.
    if (!isForeign && !isKnownHtmlTag(tagName) && !isIslandTag(tagName)) {
      seen.push({ start, end }, placeOf({ position: closing }))
      return
    }
    const safe = sanitize({ type: 'element', tagName, properties, children: [] }, RAW_HTML_SCHEMA)
    const kept = safe.type === 'element' ? Object.entries(safe.properties) : []
    const names = kept.flatMap(([name, value]) => (isSeen(name, value) ? [name] : []))
    seen.push({ start, end: start + 1 + tagName.length }, { start: end - 1, end })
    for (const name of names) seen.push(placeOf({ position: attributes[name] }))
  }

  function read(node: Nodes, isForeign: boolean): void {
    if (node.type === 'comment' || (node.type === 'element' && isDropped(node.tagName))) {
      dropped.push(placeOf(node))
      return
    }
    if (node.type === 'text') seen.push(placeOf(node))
    if (node.type === 'element') seeTags(node, isForeign)
    const isDrawing = node.type === 'element' && (node.tagName === 'svg' || node.tagName === 'math')
    if ('children' in node) for (const child of node.children) read(child, isForeign || isDrawing)
  }
  read(fromHtml(html, { fragment: true, verbose: true }), false)

  for (const { 0: tag, 1: name = '', index } of html.matchAll(PLAIN_TAG)) {
    if (!isDropped(name)) seen.push({ start: index, end: index + tag.length })
  }
  const attributes = between(seen, html).map(({ start, end }) => ({
    start,
    end: start + html.slice(start, end).trimEnd().length,
  }))
  return [...dropped, ...attributes]
}
