import { NextPlaces } from '@quendal/rich-content/next-places'
import { isBasicTag, isHeavyTag, isKnownHtmlTag, REASONING_TAGS } from '@quendal/rich-content/tag-names'

const TAG_NAME = /<\/?([A-Za-z\d_][\w-]*)/y
const ADDRESS = /^<(?:[A-Za-z][\w+.-]{1,31}:[^\s<>]*|[\w.!#$%&'*+/=?^`{|}~-]+@[\w.-]+)>$/
const THOUGHT = new RegExp(`<(${[...REASONING_TAGS].join('|')})>([^<>\\n]*)</\\1>`, 'g')

const LAYOUT_TAG = /(^[ \t]*)?<(\/?)([A-Za-z][\w-]*)(?:\s[^<>]*)?>/gm
/** Their content isn't shown, so they are rather shown as text. */
const WITHOUT_CONTENT = new Set(['object', 'embed', 'select', 'template', 'head', 'title'])

const isLayoutTag = (name: string) =>
  !isBasicTag(name) && isKnownHtmlTag(name) && !isHeavyTag(name) && !WITHOUT_CONTENT.has(name.toLowerCase())

const OPENED_LINE = /^[ \t]*<([A-Za-z][\w-]*)(?:\s[^<>]*)?>(?!.*<\/\1\s*>)/i

/** Whether the line begins with a layout tag that it doesn't close. */
export function opensLayout(line: string): boolean {
  const name = OPENED_LINE.exec(line)?.[1]
  return name !== undefined && isLayoutTag(name)
}

interface OpenedTag {
  readonly at: number
  readonly beginsLine: boolean
  /** Where a picture's sources stand, which have no closing tags. */
  readonly sources: number[]
}

/**
 * Where the tags stand that begin a line and are closed in a later one, such as a `<div align="center">` around pictures:
 * that is HTML, whose reader shows what it holds. In a text that is still arriving each may yet be closed.
 */
function layoutTags(text: string, isArriving: boolean): ReadonlySet<number> {
  const found = new Set<number>()
  const open = new Map<string, OpenedTag[]>()
  for (const { 0: tag, 1: indent = '', 2: slash, 3: name = '', index } of text.matchAll(LAYOUT_TAG)) {
    const at = index + indent.length
    const key = name.toLowerCase()
    if (!isLayoutTag(key) || tag.endsWith('/>')) continue
    const picture = key === 'source' ? open.get('picture')?.at(-1) : undefined
    if (picture) {
      picture.sources.push(at)
      continue
    }
    const openers = open.get(key) ?? []
    open.set(key, openers)
    if (slash === '') openers.push({ at, beginsLine: index === 0 || text[index - 1] === '\n', sources: [] })
    else {
      const opener = openers.pop()
      if (!opener?.beginsLine || !text.slice(opener.at, at).includes('\n')) continue
      for (const tag of [opener.at, ...opener.sources, at]) found.add(tag)
    }
  }
  const unclosed = isArriving ? [...open.values()].flat().filter(({ beginsLine }) => beginsLine) : []
  for (const { at, sources } of unclosed) for (const tag of [at, ...sources]) found.add(tag)
  return found
}

/** Shows all tags as text that no prose needs, and a short thought in italics. */
export function repairTags(text: string, isArriving = false): string {
  if (!text.includes('<')) return text
  const thoughts = text.replace(THOUGHT, (_, _name, thought: string) =>
    thought.trim() === '' ? '' : `<i>${thought.trim()}</i>`,
  )
  const places = new NextPlaces(thoughts)
  const layout = layoutTags(thoughts, isArriving)
  const parts: string[] = []
  let copied = 0
  for (let at = places.of('<', 0); at < thoughts.length; at = places.of('<', at)) {
    TAG_NAME.lastIndex = at
    const name = TAG_NAME.exec(thoughts)?.[1]
    const close = places.of('>', at + 1)
    if (name === undefined || close === thoughts.length || thoughts[at - 1] === '\\') {
      at++
      continue
    }
    const tag = thoughts.slice(at, close + 1)
    if (!isBasicTag(name) && !layout.has(at) && !ADDRESS.test(tag)) {
      parts.push(thoughts.slice(copied, at), `&lt;${tag.slice(1, -1)}&gt;`)
      copied = close + 1
    }
    at = close + 1
  }
  return parts.join('') + thoughts.slice(copied)
}

const BRACKETED_ADDRESS = /(?<![\]!\\])\[(https?:\/\/[^\s\]]+)\](?![([:])/g

/** An address in brackets becomes a link to itself. */
export const repairBracketedAddresses = (text: string): string => text.replace(BRACKETED_ADDRESS, '[$1]($1)')
