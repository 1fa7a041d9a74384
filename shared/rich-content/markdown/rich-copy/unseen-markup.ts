import { markupTags } from '@quendal/rich-content/html-text/markup'
import { isPlaceholder } from '@quendal/rich-content/tag-names'
import type { Element, Nodes } from 'hast'
import { fromHtml } from 'hast-util-from-html'
import { sanitize } from 'hast-util-sanitize'
import { RAW_HTML_SCHEMA } from '../late-engines/raw-html/raw-html-schema'
import { allFound, between, type Place, placeOf } from './places'

/** Attributes that people read, or that lead somewhere. The value of any other one is a single word. */
const WITH_WORDS = new Set(['alt', 'src', 'href'])

const isSeen = (name: string, value: unknown) => name !== 'title' && (WITH_WORDS.has(name) || !/\s/.test(String(value)))

/** Each tag is looked at by itself, so cells stand in no table. */
const SCHEMA = { ...RAW_HTML_SCHEMA, ancestors: {} }

const isDropped = (name: string) => RAW_HTML_SCHEMA.strip.includes(name.toLowerCase())

/** A tag that says nothing but its name. */
const PLAIN_TAG = /^<\/?[A-Za-z][\w-]*\s*\/?>$/
const DOCTYPE = /<!doctype[^>]*(?:>|$)/gi

/** Where the HTML says what answers don't show: in comments, attributes and elements that they leave out. */
export function unseenInMarkup(html: string): Place[] {
  const seen: Place[] = []
  const dropped = allFound(DOCTYPE, html)
  const tagStarts = new Set<number>()

  function seeTags({ tagName, data, properties }: Element): void {
    const { opening, closing, properties: attributes = {} } = data?.position ?? {}
    const { start, end } = placeOf({ position: opening })
    // It stands for something, and shows as it is written.
    if (isPlaceholder(tagName)) {
      seen.push({ start, end }, placeOf({ position: closing }))
      return
    }
    const safe = sanitize({ type: 'element', tagName, properties, children: [] }, SCHEMA)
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
    // Of words behind a column, the reader keeps the blanks alone.
    if (node.type === 'text' && /[^ \t\r\n]/.test(node.value)) seen.push(placeOf(node))
    if (node.type === 'element') {
      const { opening, closing } = node.data?.position ?? {}
      for (const position of [opening, closing]) if (position) tagStarts.add(placeOf({ position }).start)
      // Of a drawing within other markup, only its words are drawn.
      if (!isForeign) seeTags(node)
    }
    const isDrawing = node.type === 'element' && (node.tagName === 'svg' || node.tagName === 'math')
    if ('children' in node) for (const child of node.children) read(child, isForeign || isDrawing)
  }
  read(fromHtml(html, { fragment: true, verbose: true }), false)

  const whole = html.trim()
  for (const { name, start, end } of markupTags(html)) {
    const tag = html.slice(start, end)
    if (PLAIN_TAG.test(tag) && (isPlaceholder(name) ? tag === whole : !isDropped(name))) seen.push({ start, end })
    // The reader passes over it, and takes its place for that of the text around it.
    else if (!tagStarts.has(start)) dropped.push({ start, end })
  }
  const attributes = between(seen, html).map(({ start, end }) => ({
    start,
    end: start + html.slice(start, end).trimEnd().length,
  }))
  return [...dropped, ...attributes]
}
