/*
 * Finds a short title for a text. A text that is one JSON object, bare or as the sole fenced
 * block, is named by its kind and title; anything else falls back to its first line of words, and
 * failing that to the kind named in it. Whichever way it was found, the title is shortened last.
 */
import { ownValue } from '@quendal/kit/own-value'
import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'
import { wholeStart } from '@quendal/kit/whole-characters'
import { parseSoleFence } from '@quendal/rich-content/fenced-texts'
import { hasKindKey } from '@quendal/rich-content/kind-json/key-forms'
import { readDeclaredKind } from '@quendal/rich-content/kind-json/kind-signals'
import { normalizeKindJsonText } from '@quendal/rich-content/kind-json/kind-spans'
import { readKindFromText } from '@quendal/rich-content/kind-json/read-kind'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { kindTextMarkdown } from '../kind-text/kind-text-markdown'
import { kindLabel, titleOf } from '../readable/titles'

/** A title of one line for a text, whether that is prose, a value of a kind, or both. */
export function summaryTitleOf(text: string | null | undefined, longest = 90): string {
  if (!text) return ''
  const normalized = normalizeKindJsonText(text)
  return shortened(titleOfJson(normalized) ?? titleOfProse(normalized), longest)
}

function titleOfProse(text: string): string {
  // Prose without a kind is used whole, with its line breaks turned into spaces; only a text with
  // a kind is searched line by line.
  if (!hasKindKey(text)) return onOneLine(text)
  const line = firstProseLine(kindTextMarkdown(text))
  if (line) return line
  const kind = readKindFromText(text)
  return kind ? kindLabel(kind) : 'Structured output'
}

function titleOfJson(text: string): string | undefined {
  const body = (parseSoleFence(text)?.body ?? text).trim()
  const value = body.startsWith('{') ? parseJson(body) : undefined
  if (!isRecord(value)) return undefined
  const kind = readDeclaredKind(value)
  if (kind !== null) return labelAndTitle(kind, titleOf(value))

  // The JSON Schema of a kind.
  const tag = isRecord(value.properties) ? ownValue(value.properties, KIND_KEY) : undefined
  // In a schema the kind is the constant that its kind property must equal. Without one the object
  // isn't taken for a kind's schema.
  const described = isRecord(tag) && typeof tag.const === 'string' ? tag.const.trim() : ''
  const title = typeof value.title === 'string' ? value.title.trim() : ''
  return described ? labelAndTitle(described, title) : undefined
}

const labelAndTitle = (kind: string, title: string | null) =>
  title ? `${kindLabel(kind.trim())} · ${title}` : kindLabel(kind.trim())

const LINE_MARKER = /^\s*(?:#{1,6}\s+|>\s*|[-*+]\s+|\d+[.)]\s+)/

function firstProseLine(markdown: string): string | undefined {
  for (const line of markdown.split('\n')) {
    // "## **See** <b>this</b>" loses its heading marker, then the tags, then the asterisks, and
    // leaves "See this". A line of nothing but such signs comes out empty and is passed over.
    const words = onOneLine(
      line
        .replace(LINE_MARKER, '')
        .replace(/<\/?[A-Za-z!][^<>]*>/g, '')
        .replace(/[*_`]+/g, ''),
    )
    if (words) return words
  }
  return undefined
}

const onOneLine = (text: string) => text.replace(/\s+/g, ' ').trim()

/** At most so long. No character is cut in two. */
function shortened(text: string, longest: number): string {
  if (text.length <= longest) return text
  // One place is kept for the ellipsis. With a limit of 90, 88 letters and two emoji are cut at
  // 89, inside the first emoji, so that is dropped whole.
  return `${wholeStart(text, Math.max(longest - 1, 0)).trimEnd()}…`
}
