import { isPlainRecord } from '@quendal/kit/unknown-value'
import { isFreeAttribute, isPrototypeName } from './reserved-names'
import { isSafeAddress, storedImageAddressOk, storedImageSetOk } from './safe-address'

export const REFUSED_ELEMENT_TAGS: readonly string[] = [
  'script',
  'iframe',
  'object',
  'embed',
  'base',
  'style',
  'link',
  'meta',
  'frame',
  'frameset',
  'form',
  'head',
  'body',
  'html',
  'noscript',
  'template',
  'slot',
  'portal',
]

const PROP_NAMES = `className style id title role alt src href target rel width height tabIndex htmlFor type disabled
  colSpan rowSpan loading decoding dateTime viewBox fill stroke strokeWidth d xmlns cx cy r x y x1 x2 y1 y2 points
  strokeLinecap strokeLinejoin open lang dir start reversed value name key cite abbr scope hidden download hrefLang
  sizes srcSet`

export const SAFE_ELEMENT_PROP_NAMES: ReadonlySet<string> = new Set(PROP_NAMES.split(/\s+/))

const ADDRESS_RULES: ReadonlyMap<string, (address: unknown) => boolean> = new Map([
  ['href', isSafeAddress],
  ['cite', isSafeAddress],
  ['src', storedImageAddressOk],
  ['srcSet', storedImageSetOk],
])

/** Whether the element leads to its `href` when it is pressed. Those of drawings load it at once. */
export const isLinkTag = (tag: string): boolean => /^(?:a|area)$/i.test(tag)

const isDrawingAddress = (address: unknown) =>
  storedImageAddressOk(address) || (typeof address === 'string' && address.startsWith('#'))

/** The document lists these among its members by their name and id, before its own functions. */
const NAMED_IN_DOCUMENT = ['img', 'form', 'embed', 'object', 'iframe']

/** Whether it would take the place of something that the page around calls, such as `createElement`. */
function hidesDocumentMember(tag: string, name: string, value: unknown): boolean {
  if (!NAMED_IN_DOCUMENT.includes(tag.toLowerCase())) return false
  return name === 'name' || (name === 'id' && typeof document !== 'undefined' && String(value) in document)
}

/** What an element of a stored page may have. Throws for a tag that no company page draws. */
export function safeStoredElementProps(tag: string, props: Readonly<Record<string, unknown>>): Record<string, unknown> {
  // The browser reads tags in any letter case.
  if (!/^[a-z][a-zA-Z0-9-]*$/.test(tag) || REFUSED_ELEMENT_TAGS.includes(tag.toLowerCase())) {
    throw new Error(`<${tag}> cannot be drawn on a company page`)
  }
  const safe: Record<string, unknown> = {}
  for (const [name, value] of Object.entries(props)) {
    if (name === 'style') {
      if (isPlainRecord(value)) safe.style = safeStyle(value)
    } else if (isSafeProp(tag, name, value) && !hidesDocumentMember(tag, name, value)) safe[name] = value
  }
  return safe
}

function isSafeProp(tag: string, name: string, value: unknown): boolean {
  if (!SAFE_ELEMENT_PROP_NAMES.has(name) && !isFreeAttribute(name)) return false
  if (typeof value === 'function' || (typeof value === 'object' && value !== null)) return false
  const rule = name === 'href' && !isLinkTag(tag) ? isDrawingAddress : ADDRESS_RULES.get(name)
  return !rule || value === null || value === false || rule(value)
}

function safeStyle(style: Readonly<Record<string, unknown>>): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(style).filter(([name, value]) => !isPrototypeName(name) && isSafeStyleValue(value)),
  )
}

/** What ends a declaration, loads something or runs. A backslash could spell each of them in another way. */
const UNSAFE_STYLE = /[;{}<>\\]|\b(?:url|src|image|image-set|cross-fade)\(|@import|\bexpression\s*\(|javascript:/i

function isSafeStyleValue(value: unknown): boolean {
  return typeof value === 'string' ? !UNSAFE_STYLE.test(value) : Number.isFinite(value)
}
