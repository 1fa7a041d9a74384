// Markup that a text holds as it is. The cleaner at the end decides what may stay; these steps keep the rest of the text
// whole, and tell the person what is missing.
import { escapeHtml } from '@quendal/kit/escape-html'
import { placeholderTags } from '@quendal/rich-content/tag-names'
import { printSchemaWithMath } from '../../safe-html'
import { runsScript } from './addresses'
import type { ConversionState } from './conversion-state'
import { addressLink, BRACKETED_ADDRESS } from './links'
import type { MarkdownNotice } from './markdown-notice'
import { holdsBlock, holdsPiece, type PlaceholderStore } from './placeholders'
import type { SkinClasses } from './skins'
import { TAG, withoutBlockTags } from './tags'

const QUOTES_AND_ITEM = /^(?:>|\s)*(?:(?:[-+*]|\d+[.)])\s+)?/

/** Lines that begin with markup are left as they are; from all others go the tags that would tear them apart. */
export const withoutStrayBlockTags = (text: string): string =>
  text
    .split('\n')
    .map((line) => (line.startsWith('<', QUOTES_AND_ITEM.exec(line)?.[0].length) ? line : withoutBlockTags(line)))
    .join('\n')

/** Cuts out all that stands between the two. What is never closed stays. */
function withoutBetween(text: string, opener: string, closer: string): string {
  const parts: string[] = []
  let copied = 0
  for (let start = text.indexOf(opener); start !== -1; start = text.indexOf(opener, copied)) {
    const end = text.indexOf(closer, start + opener.length)
    if (end === -1) break
    parts.push(text.slice(copied, start))
    copied = end + closer.length
  }
  return parts.join('') + text.slice(copied)
}

const DROPPED_ELEMENT = /<(script|style|head)(?=[\s/>])/gi
const MOST_ROUNDS = 8

function withoutDroppedElements(text: string): string {
  const closers = new Map(['script', 'style', 'head'].map((name) => [name, new RegExp(`</${name}\\s*>`, 'gi')]))
  const parts: string[] = []
  let copied = 0
  for (const { index, 1: written = '' } of text.matchAll(DROPPED_ELEMENT)) {
    const name = written.toLowerCase()
    const closer = closers.get(name)
    if (!closer || index < copied) continue
    closer.lastIndex = index
    if (closer.test(text)) {
      parts.push(text.slice(copied, index))
      copied = closer.lastIndex
    } else closers.delete(name)
  }
  return parts.join('') + text.slice(copied)
}

const GOES = new Set(['script', 'style', 'head', 'html', 'body'])
/** An engine takes all that follows one of these for its content, up to its closing tag. */
const SWALLOWS = new Set(
  'iframe noembed noframes noscript object plaintext select template textarea title xmp'.split(' '),
)

/** All other fields would come out as check boxes that say nothing. */
const CHECK_BOX = /\btype\s*=\s*["']?checkbox\b/i

const KEPT_ELEMENTS = new Set(printSchemaWithMath().tagNames)

const ATTRIBUTE = /([^\s"'<>/=]+)(?:\s*=\s*("[^"]*"|'[^']*'|[^\s"'=<>`]+))?/g
const ADDRESSES = new Set(['href', 'src', 'action', 'formaction', 'xlink:href', 'poster', 'background'])

/** The attributes without handlers and without addresses that run something. */
const scrubTagAttributes = (attributes: string): string =>
  attributes.replaceAll(ATTRIBUTE, (attribute, written: string, value = '') => {
    const name = written.toLowerCase()
    if (name.startsWith('on') || name === 'srcdoc') return ''
    return ADDRESSES.has(name) && runsScript(value.replaceAll(/^["']|["']$/g, '')) ? `${written}="#"` : attribute
  })

/** An address in brackets, as behind the words of a link and by itself; a tag; or a bracket that begins none. */
const MARKUP = new RegExp(String.raw`\]\(<([^\s<>]*)>|${BRACKETED_ADDRESS}|${TAG.source}|<`, 'gi')

/** Where the last closing tag of each name begins. */
function lastClosers(text: string): ReadonlyMap<string, number> {
  return new Map(
    Array.from(text.matchAll(/<\/([a-z][\w:-]*)/gi), ({ index, 1: name = '' }) => [name.toLowerCase(), index]),
  )
}

const VALUE = /"[^"]*"|'[^']*'|(?<![^\s"'=])[^\s"'=]+/g

/** An attribute holds no HTML, so finished pieces in it become texts. */
const withPlainAttributes = (attributes: string, store: PlaceholderStore) =>
  holdsPiece(attributes)
    ? attributes.replaceAll(VALUE, (value) =>
        holdsPiece(value) ? `"${escapeHtml(store.textOf(value.replaceAll(/^["']|["']$/g, '')))}"` : value,
      )
    : attributes

interface Tidied {
  readonly text: string
  /** Whether some of its markup is gone, or will be. */
  readonly isStripped: boolean
}

function tidyTags(text: string, skin: SkinClasses, store: PlaceholderStore): Tidied {
  const closers = lastClosers(text)
  const isPlaceholder = placeholderTags()
  let isStripped = false

  function tidyTag(slash: string, name: string, attributes: string, at: number): string {
    const tag = name.toLowerCase()
    const swallows = SWALLOWS.has(tag) && slash === '' && (closers.get(tag) ?? -1) < at
    const scrubbed = scrubTagAttributes(attributes)
    const isField = tag === 'input' && !CHECK_BOX.test(attributes)
    isStripped ||= !KEPT_ELEMENTS.has(tag) || scrubbed !== attributes || isField
    if (GOES.has(tag) || swallows || isField) return ''
    return `<${slash}${name}${withPlainAttributes(scrubbed, store).replaceAll('\n', ' ')}>`
  }
  type Groups = [linked?: string, address?: string, slash?: string, name?: string, attributes?: string, at?: number]
  const write = (found: string, ...groups: Groups) => {
    const [linked, address, slash = '', name = '', attributes = '', at = 0] = groups
    if (linked !== undefined) return `](${linked}`
    if (address !== undefined) return addressLink(address, skin, store)
    // A bracket between words, as in "a < b", is no tag, nor is one that a block or a blank line parts.
    const isTag = name !== '' && !isPlaceholder(found) && !holdsBlock(attributes) && !/\n\s*\n/.test(attributes)
    return isTag ? tidyTag(slash, name, attributes, at) : store.sign('<') + found.slice(1)
  }
  return { text: text.replaceAll(MARKUP, write as (found: string, ...groups: unknown[]) => string), isStripped }
}

const STRIPPED: MarkdownNotice = {
  code: 'html-stripped',
  message:
    'Markup that is not on the safe list (a <script>, <style>, <iframe>, <form>, <object>/<embed>, <meta>, <link>, an on… event handler, inline style, or a javascript: URL) was removed from the rendered copy.',
  remedy:
    'To show a full HTML page, put it in an ```html fence or an <artifact type="html"> block — it is printed as its source.',
}

/** Makes the markup of a text whole and harmless, and tells once when some of it won't be printed. */
export function tidyMarkup(text: string, skin: SkinClasses, { store, options, counters }: ConversionState): string {
  if (!text.includes('<')) return text
  const written = withoutBetween(text, '<!--', '-->').replaceAll(/<!doctype(?=[\s>])[^<>]*>/gi, '')
  let rest = written
  // What is left may make such an element anew.
  for (let round = 0; round < MOST_ROUNDS; round++) rest = withoutDroppedElements(rest)
  const tidied = tidyTags(rest, skin, store)
  if ((tidied.isStripped || rest !== written) && !counters.strippedAnnounced) {
    counters.strippedAnnounced = true
    options.onNotice?.(STRIPPED)
  }
  return tidied.text
}
