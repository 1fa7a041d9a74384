/*
 * Turns a text into a label in which kinds stand as words. Whole and broken objects are replaced
 * first, then the first one left unfinished, and last those whose kind can't be read. Every step
 * searches the text that the one before it returned, because replacing shifts all later positions.
 */
import { parseJson } from '@quendal/kit/parse-json'
import { scanJsonValue } from '@quendal/rich-content/json-text/reader/json-values'
import { hasKindKey, mentionsKindKey } from '@quendal/rich-content/kind-json/key-forms'
import { kindCodeRanges } from '@quendal/rich-content/kind-json/kind-signals'
import { decodeKindSpan, findKindJsonSpans, normalizeKindJsonText } from '@quendal/rich-content/kind-json/kind-spans'
import { readKindFromText } from '@quendal/rich-content/kind-json/read-kind'
import { findBrokenKindJson, findKindObjects } from '../kind-text/find-kinds'
import { rangeFinder, replaceRanges } from '../kind-text/ranges'
import { UNREADABLE_KIND_NOTE } from '../kind-text/unreadable-kinds'
import { hasUnreadableKind, kindLine, kindWords } from './kind-line'
import type { MaybeText } from './last-answers'

/** A text of one line with each value of a kind in it as words. */
export function inlineKindLabels<Text extends MaybeText>(
  text: Text,
  options: { readonly plain?: boolean } = {},
): Text | string {
  if (!text) return text
  const normalized = normalizeKindJsonText(text)
  if (!hasKindKey(normalized)) return normalized

  const codeEnd = rangeFinder(kindCodeRanges(normalized))
  const labelled = replaceRanges(normalized, [
    ...findKindObjects(normalized, { excludeQuotedSource: true }).map(({ start, end, content }) => ({
      start,
      end,
      text: kindLine(parseJson(content), options),
    })),
    ...findBrokenKindJson(normalized)
      .filter(({ start }) => codeEnd(start) === -1)
      .map(({ start, end, content }) => ({ start, end, text: kindWords(readKindFromText(content)) })),
  ])
  return markUnreadable(hasKindKey(labelled) ? labelUnfinished(labelled) : labelled)
}

/**
 * The key counts also with its first underscore escaped. The lookbehind passes over a quote that
 * has a backslash before it, as in JSON held within a string.
 */
const FIRST_KEY = /"(?<!\\")(?:_|\\u005[fF])_kind"\s*:/

/** The first kind that is left, which the finders know nothing of, as words. */
function labelUnfinished(text: string): string {
  const key = FIRST_KEY.exec(text)
  const brace = key ? text.lastIndexOf('{', key.index) : -1
  if (!key || brace === -1 || rangeFinder(kindCodeRanges(text))(brace) !== -1) return text
  const scan = scanJsonValue(text, 'json', brace)
  // An unfinished value runs to the end of the text, a broken one to where reading failed. Any
  // other result gives -1, and the text then stays.
  const cut = scan.status === 'prefix' ? text.length : scan.status === 'broken' ? scan.cut : -1
  if (cut <= key.index) return text
  // In 'a {"__kind":"study_plan","ti' everything from the brace on gives way, which leaves "a
  // Study Plan".
  return text.slice(0, brace) + kindWords(readKindFromText(text.slice(key.index, cut))) + text.slice(cut)
}

function markUnreadable(text: string): string {
  if (!mentionsKindKey(text)) return text
  const unreadable = findKindJsonSpans(text).filter(
    (span) => span.status === 'complete' && hasUnreadableKind(decodeKindSpan(span)),
  )
  return replaceRanges(
    text,
    unreadable.map(({ start, end }) => ({ start, end, text: UNREADABLE_KIND_NOTE })),
  )
}
