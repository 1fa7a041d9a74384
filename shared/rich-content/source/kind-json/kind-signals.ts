import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { type CodeRange, findCodeRanges, parseFenceOpener, type SpanVeto } from '../code-ranges'
import { quoteMarkersOf } from '../code-ranges/containers'
import { endOfString } from '../json-text/quoted-parts'
import { hasKindKey, mentionsKind, mentionsKindKey } from './key-forms'
import { isKnownAbsentKind } from './known-kinds'
import { commentEnd } from './quoted'

// Whether a text or a value holds values of kinds. Asked whenever a streamed text is drawn, so the cheap tests come first.

const JSON_LANGUAGES = ['', 'json', 'jsonc', 'json5']

const plainLanguage = (language: string | null | undefined) => (language ?? '').trim().toLowerCase()
export const isJsonFenceLanguage = (language?: string | null): boolean =>
  JSON_LANGUAGES.includes(plainLanguage(language))
export const isJson5Language = (language?: string | null): boolean => plainLanguage(language) === 'json5'

/** Whether the value can be the name of a kind. */
export const isKindValueText = (value: unknown): value is string =>
  typeof value === 'string' && /^[\w.:-]+$/.test(value)

/** Whether the text is JSON, or begins to be, and has a key that names a kind. */
export const isKindJsonText = (text: string): boolean => startsJson(text) && hasKindKey(text)

export const startsJson = (text: string): boolean => /^\s*[{[]/.test(text)

/** The text behind the white space and the comments that it begins with. */
export function stripLeadingComments(text: string): string {
  let at = 0
  for (;;) {
    while (at < text.length && /\s/.test(text.charAt(at))) at++
    if (!text.startsWith('//', at) && !text.startsWith('/*', at)) return text.slice(at)
    at = commentEnd(text, at)
  }
}

/** Where the line ends that closes the front matter which the text begins with; 0 when there is none. */
export function frontMatterEnd(text: string): number {
  const [opening, mark] = /^\uFEFF?(---|\+\+\+)\r?\n/.exec(text) ?? []
  if (opening === undefined) return 0
  for (let start = opening.length; start <= text.length; ) {
    const lineFeed = text.indexOf('\n', start)
    const end = lineFeed === -1 ? text.length : lineFeed
    const line = text.slice(start, end).replace(/\r$/, '')
    if (line === mark || (line === '...' && mark === '---')) return end
    start = end + 1
  }
  return 0
}

/** The code of a text in which no kinds are looked for. What a JSON fence holds is meant. */
export function kindCodeRanges(text: string): CodeRange[] {
  return findCodeRanges(text, { vetoSpan: opensInsideString }).filter(
    ({ kind, start, end }) => kind === 'span' || !isJsonFence(text, start, end),
  )
}

/** Whether the fence shows JSON, by its first line, which may begin with the marks of quotes. */
export function isJsonFence(text: string, start: number, end: number): boolean {
  const lineFeed = text.indexOf('\n', start)
  const line = text.slice(start, lineFeed === -1 ? end : Math.min(lineFeed, end))
  const opener = parseFenceOpener(line.slice(quoteMarkersOf(line).length))
  return opener !== null && isJsonFenceLanguage(opener.lang)
}

/** A backtick inside a string of a kind's JSON begins no code. */
const opensInsideString: SpanVeto = (text, openerStart, ticks, closerStart) => {
  const inside = text.slice(openerStart + ticks, closerStart)
  if (!mentionsKind(inside)) return false
  const brace = inside.search(/\{\s*"/)
  if (brace === -1 || !hasKindKey(inside.slice(brace))) return false
  for (let at = inside.indexOf('"', brace); at !== -1; at = inside.indexOf('"', at)) {
    at = endOfString(inside, at)
    if (at === -1) return true
  }
  return false
}

/** Whether the text is an answer with kinds in it, outside of code that is only shown. */
export function looksLikeKindAnswer(text: string): boolean {
  const body = text.slice(frontMatterEnd(text))
  if (!mentionsKindKey(body)) return false
  if (isKindJsonText(body)) return true
  const parts: string[] = []
  let copied = 0
  for (const { start, end } of kindCodeRanges(body)) {
    if (start < copied) continue
    parts.push(body.slice(copied, start))
    copied = end
  }
  return copied === 0 || mentionsKindKey([...parts, body.slice(copied)].join(' '))
}

const DEEPEST_LEVEL = 64

/** Whether a kind is named anywhere in the value, also in texts that hold JSON. Kinds that are known to be gone don't count. */
export function valueHasLiveKind(value: unknown): boolean {
  const seen = new Set<object>()
  const search = (part: unknown, depth: number): boolean => {
    if (typeof part === 'string') return isKindPayloadText(part)
    if (typeof part !== 'object' || part === null || depth > DEEPEST_LEVEL || seen.has(part)) return false
    seen.add(part)
    const kind = readDeclaredKind(part)
    if (kind !== null && !isKnownAbsentKind(kind.trim())) return true
    return Object.values(part).some((member) => search(member, depth + 1))
  }
  return search(value, 0)
}

/** Whether the text is or holds a value of a kind. */
export function isKindPayloadText(text: string): boolean {
  if (isKindJsonText(text) || looksLikeKindAnswer(text)) return true
  if (!mentionsKind(text) || !startsJson(text)) return false
  const value = parseJson(text)
  return typeof value === 'object' && valueHasLiveKind(value)
}

/** The kind that the value names, as written; nothing for a blank one. */
export function readDeclaredKind(value: unknown): string | null {
  const kind = isRecord(value) && Object.hasOwn(value, KIND_KEY) ? value[KIND_KEY] : undefined
  return typeof kind === 'string' && kind.trim() !== '' ? kind : null
}

/** Whether the block holds more than the tags around an answer, which the renderer marks in the block's metadata. */
export const isNotGenericXmlContainer = ({ metadata }: { readonly metadata?: unknown }): boolean =>
  !(isRecord(metadata) && metadata.genericXmlContainer === true)
