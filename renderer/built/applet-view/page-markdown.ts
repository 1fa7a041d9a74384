import { honestWords } from '@quendal/kit/outbound/honest-words'
import { markdownToHtml } from '@quendal/print/markdown'
import { mayLoadImage } from '@quendal/rich-content/media/shown-images'
import type { Element, ElementContent, Root } from 'hast'

/** A `srcset` holds several addresses, each with its size. In a single one, engines pass over line ends. */
const addressesOf = ({ properties: { src, srcSet } }: Element): string[] => [
  String(src ?? ''),
  ...String(srcSet ?? '').split(/[\s,]+/),
]

function linkTo({ properties: { src, alt } }: Element): ElementContent {
  const words = typeof alt === 'string' && alt.trim() ? alt : 'Picture'
  const value = honestWords(words, String(src)) ?? words
  return { type: 'element', tagName: 'a', properties: { href: src }, children: [{ type: 'text', value }] }
}

const NAMES = ['id', 'name', 'htmlFor']
const OWN_DATA = ['dataLabel', 'dataLanguage', 'dataArtifactType']
const OWN_CLASS = /^(?:orvek-|print-footnote|is-checked$)/

/**
 * Marks links to the page's own places. They show those, but give them no keyboard: whoever reads on by the space bar would press
 * the button that the text has named.
 */
const LEAVES_TEXT = 'dataOrvekLeavesText'

/** What links within the text lead to. */
const placesIn = (parent: Root | Element): unknown[] =>
  parent.children.flatMap((child) =>
    child.type === 'element' ? [child.properties.id, child.properties.name, ...placesIn(child)] : [],
  )

/**
 * A page finds its buttons by their names and classes, and many learn from an element's data what a press on it does. Whoever
 * wrote the text could write all of that, and a press on its words would be one on "Delete". Its links still find its places.
 */
function keepApart({ properties }: Element, places: ReadonlySet<unknown>): void {
  for (const [name, value] of Object.entries(properties)) {
    if (NAMES.includes(name)) properties[name] = `text-${value}`
    else if (name.startsWith('data') && !OWN_DATA.includes(name)) delete properties[name]
  }
  const { className, href } = properties
  if (Array.isArray(className)) properties.className = className.filter((one) => OWN_CLASS.test(String(one)))
  if (typeof href !== 'string' || !href.trim().startsWith('#')) return
  const place = href.trim().slice(1)
  if (places.has(place)) properties.href = `#text-${place}`
  else properties[LEAVES_TEXT] = ''
}

/**
 * Puts a link in the place of each picture of another site. Whoever wrote the text has also written the address, and a planted
 * text makes an answer write into it what the applet knows.
 */
function makeHarmless(parent: Root | Element, places: ReadonlySet<unknown> = new Set(placesIn(parent))): void {
  parent.children = (parent.children as ElementContent[]).flatMap((child) => {
    if (child.type !== 'element') return child
    if (!addressesOf(child).every(mayLoadImage)) return child.tagName === 'img' ? linkTo(child) : []
    keepApart(child, places)
    makeHarmless(child, places)
    return child
  })
}

/** Markdown as framed pages get it. */
export const pageMarkdown = (text: string): string => markdownToHtml(text, { lastStep: (page) => makeHarmless(page) })
